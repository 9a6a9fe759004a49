/*
 * Describes the sign-in service's answers field by field under the names they have in the data,
 * and adds the validity check and log text of AuthResponse.
 */
#include "MetaNetwork/AuthResponses.h"

#include "Engine/Base/Format.h"

namespace Game
{
// The quoted names belong to the format that both sides share, so a member can be renamed but its
// quoted name cannot.
DESCRIBE(AuthResponse, FIELD_AS(ContentUrl, "contentURL"), FIELD_AS(MetaServerIP, "metaServerIP"),
         FIELD_AS(ServerKey, "serverKey"), FIELD_AS(ContentHash, "contentHash"), FIELD_AS(CheckUpdate, "checkUpdate"));
DESCRIBE(RealtimeConfigResponse::Region, FIELD_AS(OrleansServerIP, "orleansServerIP"),
         FIELD_AS(OrleansServerPort, "orleansServerPort"),
         FIELD_AS(OrleansServerPortRealtime, "orleansServerPortRealtime"),
         FIELD_AS(OrleansServerRoomId, "orleansServerRoomId"));
DESCRIBE(RealtimeConfigResponse, FIELD_AS(Regions, "regions"));
// The first four fields go by their member names, so renaming one of those changes the format.
DESCRIBE(RealtimeRoomInfoConfig, FIELD(RoomId), FIELD(RoomName), FIELD(LanguageCode), FIELD(MaxPlayers),
         FIELD_AS(PlayerInRoomCount, "playerInRoomCount"), FIELD_AS(OrleansServerIP, "orleansServerIP"),
         FIELD_AS(OrleansServerPort, "orleansServerPort"),
         FIELD_AS(OrleansServerPortRealtime, "orleansServerPortRealtime"));
DESCRIBE(RealtimeRoomsConfigResponse, FIELD_AS(RealmList, "realmList"));

bool AuthResponse::IsValid() const
{
    // CheckUpdate is left out, as false is a proper answer.
    return !ContentUrl.empty() && !MetaServerIP.empty() && !ServerKey.empty() && !ContentHash.empty();
}

std::string AuthResponse::ToString() const
{
    return Engine::Format(
        "AuthResponse contentURL: {0}, metaServerIP: {1}, serverKey: {2}, contentHash: {3}, checkUpdate: {4}",
        ContentUrl, MetaServerIP, KeyMask, ContentHash, CheckUpdate);
}
}
