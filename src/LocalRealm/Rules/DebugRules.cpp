/*
 * Answers a debug call with the id of a shared track room, opened for the first race in the game
 * data that names a preset. `AddDebugRules` ties the call to its handler.
 */
#include "LocalRealm/Events/IEventHost.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/Calls/Debug.h"

namespace LocalRealm
{
namespace
{
/// All testers meet in the same one.
constexpr const char* TrackRoomName = "debug";

void GetTrackRoom(PlayerState& player, const EmptyRpcParameters&)
{
    // Comes first, so that a refused player does not cause a track to be opened.
    Require(player.Context.AllowsCheats, ERR_NOT_ALLOWED);
    const auto race =
        std::ranges::find_if(player.GameData.Races, [](const auto& row) { return !row.RacePreset.empty(); });
    Require(race != player.GameData.Races.end(), ERR_NOT_FOUND);
    const TrackRoom room = Found(player.Context.EventHost).OpenTrack(TrackRoomName, race->RacePreset);
    player.Transaction.SetCustomData(Json::Object({{"roomId", room.RoomId}}));
}
}

void AddDebugRules(RuleBook& rules)
{
    rules.Add(Calls::GetTrackRoom, GetTrackRoom);
}
}
