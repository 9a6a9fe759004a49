/*
 * Describes the records for client builds, server environments, realtime servers, realm rules and
 * social networks, one DESCRIBE per struct of the header. The lists hold the plain fields; the
 * child list of an environment is left out, as its rows are records of their own.
 */
#include "WebContent/Records/ServerRecords.h"

namespace Game::WebContent
{
DESCRIBE(ClientBuilds, FIELD(Id), FIELD(Build), FIELD(Env), FIELD(CheckUpdate), FIELD(Notes), FIELD(UpdateRequired));
DESCRIBE(ClientVersions, FIELD(Id), FIELD(Min), FIELD(Max), FIELD(Environment));
DESCRIBE(DefaultUsers, FIELD(Id), FIELD(Value));
DESCRIBE(ServerEnvironments, FIELD(Id), FIELD(Title), FIELD(MetaServerIP), FIELD(ContentURL), FIELD(ServerKey),
         FIELD(TechWorks));
// Joins two tables by id: an environment 1 with servers 5 and 6 takes two rows, (1, 5) and (1, 6).
DESCRIBE(ServerEnvironmentsRealtimeServers, FIELD(Id), FIELD(ServerEnvironmentsId), FIELD(RealtimeServersId));
DESCRIBE(RealtimeServers, FIELD(Id), FIELD(Host), FIELD(Port), FIELD(PortRealtime), FIELD(Capacity), FIELD(Region));
DESCRIBE(RealmSettings, FIELD(Id), FIELD(MaxPlayersToHide), FIELD(MaxPlayersToFull), FIELD(MaxPlayersToPlay),
         FIELD(LastPlayedRealmCountToSave), FIELD(MinPlayersToPlay), FIELD(FillPercentToDeleteRealm),
         FIELD(FillPercentToCreateRealm), FIELD(RealmListRefreshTime), FIELD(TimeToDeleteRealm),
         FIELD(CooldownTimeToRecreateRealm), FIELD(RealmCountLessMaxToCreate), FIELD(CooldownToReconnect),
         FIELD(CheckUserRoom), FIELD(ExcellentSignal), FIELD(GoodSignal), FIELD(NormalSignal), FIELD(BadSignal));
DESCRIBE(SocialNetworks, FIELD(Type), FIELD(Title), FIELD(Reward));
}
