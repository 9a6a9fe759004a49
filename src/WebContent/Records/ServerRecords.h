#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
struct ServerEnvironmentsRealtimeServers;

struct ClientBuilds : ContentRecord
{
    RECORD(ClientBuilds)
    int32_t Id = 0;
    int32_t Build = 0;
    ContentText Env;
    bool CheckUpdate = false;
    ContentText Notes;
    bool UpdateRequired = false;
};

struct ClientVersions : ContentRecord
{
    RECORD(ClientVersions)
    int32_t Id = 0;
    int32_t Min = 0;
    int32_t Max = 0;
    int32_t Environment = 0;
};

struct DefaultUsers : ContentRecord
{
    RECORD(DefaultUsers)
    int32_t Id = 0;
    ContentList<ContentText> Value;
};

/// A set of servers that belong together.
struct ServerEnvironments : ContentRecord
{
    RECORD(ServerEnvironments)
    int32_t Id = 0;
    ContentText Title;
    ContentText MetaServerIP;
    ContentText ContentURL;
    ContentText ServerKey;
    bool TechWorks = false;

    ChildList<ServerEnvironmentsRealtimeServers> RealtimeServers;
};

struct ServerEnvironmentsRealtimeServers : ContentRecord
{
    RECORD(ServerEnvironmentsRealtimeServers)
    int32_t Id = 0;
    int32_t ServerEnvironmentsId = 0;
    int32_t RealtimeServersId = 0;
};

/// A room server.
struct RealtimeServers : ContentRecord
{
    RECORD(RealtimeServers)
    int32_t Id = 0;
    ContentText Host;
    int32_t Port = 0;
    int32_t PortRealtime = 0;
    int32_t Capacity = 0;
    ContentText Region;
};

/// Rules of rooms and of the room list.
struct RealmSettings : ContentRecord
{
    RECORD(RealmSettings)
    int32_t Id = 0;
    int32_t MaxPlayersToHide = 0; ///< rooms this full are not listed
    int32_t MaxPlayersToFull = 0;
    int32_t MaxPlayersToPlay = 0;
    int32_t LastPlayedRealmCountToSave = 0;
    int32_t MinPlayersToPlay = 0;
    float FillPercentToDeleteRealm = 0;
    float FillPercentToCreateRealm = 0;
    int32_t RealmListRefreshTime = 0; ///< seconds
    int32_t TimeToDeleteRealm = 0;
    int32_t CooldownTimeToRecreateRealm = 0;
    int32_t RealmCountLessMaxToCreate = 0;
    int32_t CooldownToReconnect = 0; ///< seconds
    int32_t CheckUserRoom = 0;
    int32_t ExcellentSignal = 0; ///< highest ping of this grade, like the next three
    int32_t GoodSignal = 0;
    int32_t NormalSignal = 0;
    int32_t BadSignal = 0;
};

/// A service that an account can be linked to.
struct SocialNetworks : ContentRecord
{
    RECORD(SocialNetworks)
    ContentText Type; ///< the table's key
    ContentText Title;
    int32_t Reward = 0;
};
}
