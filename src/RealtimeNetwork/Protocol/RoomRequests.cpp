/*
 * Lists, for each room request, response and `RoomInfo`, the fields that take part in its JSON.
 * The field names are shared with the servers, so renaming a member here changes what is sent and
 * understood.
 */
#include "RealtimeNetwork/Protocol/RoomRequests.h"

namespace Game
{
DESCRIBE(RoomInfo, FIELD(RoomId), FIELD(UdpPort), FIELD(SceneName), FIELD(RoomName), FIELD(LanguageCode),
         FIELD(RoomStatus), FIELD(RoomType), FIELD(CreateTime), FIELD(MaxPlayers), FIELD(MaxCatMessage));

RoomInfo RoomInfo::Default()
{
    // Members left out keep their defaults, which is how the status becomes `Close` and the type
    // `City`.
    return {.RoomId = "00000000-0000-0000-0000-000000000000",
            .CreateTime = IsoTime::Now(),
            .MaxPlayers = 100,
            .MaxCatMessage = 100};
}
}

namespace Game::Realtime
{
DESCRIBE(ConnectToRoomResponse, FIELD(RoomInfo));
DESCRIBE(RoomListResponse, FIELD(GameRooms));
// The key is given explicitly because it differs from the member's name.
DESCRIBE(PlayerInRoomResponse, FIELD_AS(Players, "players"));
DESCRIBE(PlayerInRoomsCountResponse, FIELD(PlayerInRoomCount));
DESCRIBE(RoomObjectsResponse, FIELD(CreatedObjects));

DESCRIBE(ConnectToRoom, FIELD(PlayerId), FIELD(RoomId));
DESCRIBE(CreateRoom, FIELD(SceneName), FIELD(UdpPort), FIELD(RoomName), FIELD(LanguageCode), FIELD(RoomStatus),
         FIELD(RoomType), FIELD(MaxPlayers), FIELD(MaxChatMessages));
// Without fields, the request is told by its type alone.
DESCRIBE(RoomList);
DESCRIBE(RoomPlayerList, FIELD(RoomId));
DESCRIBE(PlayerInRoomsCount);
DESCRIBE(GetRoomObjects, FIELD(RoomId));
DESCRIBE(SetPlayerInfo, FIELD(PlayerInfo));
DESCRIBE(SendChatMessage, FIELD(RoomId), FIELD(Nickname), FIELD(Message), FIELD(MessageType));
}
