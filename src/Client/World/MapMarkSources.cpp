/*
 * Tells the map which marks it should have. Each source pairs a kind with a function that
 * enumerates the marks wanted now and, where the set can change, a signal that says when to look
 * again. An enumerated mark is a code and a function that creates it through the factory, so
 * listing them creates nothing yet. The sources refer to the world and must not outlive it.
 */
#include "Client/World/MapMarkSources.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Navigation/Navigator.h"
#include "Client/Stunts/Checks/JumpCheckSceneContent.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/Stunts/Checks/StuntCheckSceneContent.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Format.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserJumpChecks.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Parts/UserStuntChecks.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
using Wanted = std::vector<WantedMapMark>;

// Drops what the signal carries and sends an empty code instead, so that a signal about a whole
// kind fits the same field as one that names a single mark.
template <class T>
Observable<std::string> AllAt(const Observable<T>& signal)
{
    return signal.Map([] { return std::string(); });
}

template <class UserChecks>
std::string ProgressOf(const UserChecks& checks, const std::string& code)
{
    // Two of five done gives "2/5".
    return Format("{0}/{1}", checks.GetCurrentProgress(code), checks.GetTotalProgress(code));
}

WantedMapMark Check(const MapCheckMarkParams& check)
{
    // The parameters are copied into the function, so the mark shows position and progress as they
    // were at the enumeration. New progress reaches the map only through another one.
    return {check.Code, [check](const MapMarkFactory& marks) -> MapMarkBase& { return marks.CreateCheck(check); }};
}

Wanted SpeedChecks(const WorldServices& world)
{
    Wanted marks;
    // The graph's list can hold empty references, which are skipped. Inactive gates stay in and
    // are marked as such by Active.
    for (const Ref<SpeedCheck>& gate : world.City.Graph->SpeedChecks())
        if (gate)
            marks.push_back(Check({.Type = MapMarkType::SpeedCheck,
                                   .Code = gate->Code(),
                                   .Position = gate->GetTransform().Position(),
                                   .Progress = ProgressOf(world.Client.User->SpeedChecks(), gate->Code()),
                                   .Active = gate->Active()}));
    return marks;
}

Wanted Garages(const WorldServices& world)
{
    const GaragesSystem& garages = world.Garage.GaragesSystem;
    Wanted marks;
    // The garage is copied into the function, but whether it is purchased is asked of the system
    // only when the mark is created.
    for (IGarage& garage : garages.GaragesOnClient())
        marks.push_back({garage.Code, [&garages, garage](const MapMarkFactory& factory) -> MapMarkBase& {
                             return factory.CreateGarage(garage.AsMark(), garages.IsPurchased(garage.Code));
                         }});
    return marks;
}

Wanted Events(const WorldServices& world)
{
    Wanted marks;
    for (const std::shared_ptr<EventModel>& event : world.Client.User->Events().GetAvailableEvents())
        if (HasPlace(*event))
            marks.push_back(
                {event->ID(),
                 [event](const MapMarkFactory& factory) -> MapMarkBase& { return factory.CreateEvent(event); },
                 event->PositionUpdated().Map([event] { return event->Position(); })});
    return marks;
}

Wanted StuntChecks(const WorldServices& world)
{
    Wanted marks;
    // Here the progress text comes from the zone's own model, whereas speed and jump checks take
    // theirs from the user's records.
    for (const Ref<StuntCheckSceneContent>& zone : world.Stunts.StuntChecks->ActiveChecks())
        marks.push_back(Check({.Type = MapMarkType::StuntCheck,
                               .Code = zone->Code(),
                               .Position = zone->GetTransform().Position(),
                               .Progress = zone->Model()->ProgressFormat(),
                               .Expired = zone->Expired()}));
    return marks;
}

Wanted JumpChecks(const WorldServices& world)
{
    Wanted marks;
    for (const Ref<JumpCheckSceneContent>& jump : world.Stunts.JumpChecks->ActiveChecks())
        marks.push_back(Check({.Type = MapMarkType::JumpCheck,
                               .Code = jump->Code(),
                               .Position = jump->GetTransform().Position(),
                               .Progress = ProgressOf(world.Client.User->JumpChecks(), jump->Code())}));
    return marks;
}

WantedMapMark Rider(std::string code, Ref<IPlayer> player)
{
    return {std::move(code),
            [player](const MapMarkFactory& marks) -> MapMarkBase& { return marks.CreatePlayer(player); }};
}

Wanted Route(const WorldServices& world)
{
    // There is a single route, so its mark needs no code to tell it from others of its kind.
    // OwnPlayer does the same.
    return {{"", [navigator = world.Scene.Navigator](const MapMarkFactory& marks) -> MapMarkBase& {
                 return marks.CreateNavigationPath(navigator);
             }}};
}

Wanted OwnPlayer(const WorldServices& world)
{
    return {Rider("", &*world.Riding.LocalPlayer)};
}

Wanted OtherRiders(const WorldServices& world)
{
    Wanted marks;
    // The table may hold empty references and the local player too; the latter has a source of its
    // own and would otherwise appear twice.
    for (const auto& [netId, player] : world.Riding.PlayerSpawner->RemotePlayersByNetId())
        if (player && player.Get() != &*world.Riding.LocalPlayer)
            marks.push_back(Rider(std::to_string(netId), player));
    return marks;
}
}

std::vector<MapMarkSource> MapMarkSources(const WorldServices& world)
{
    // Wraps a plain function so that it takes no arguments. It runs anew at each call, so the
    // marks reflect the world at that time.
    const auto of = [&world](Wanted (*enumerate)(const WorldServices&)) {
        return [&world, enumerate] { return enumerate(world); };
    };
    const User& user = *world.Client.User;
    // Jump and stunt checks are put up at this signal, which is a frame late even for a player past the tutorial.
    const Observable<std::string> checksPutUp = AllAt(world.Client.Tutorial->UnblockOnStep(TutorialIndex::Nitro));
    // The missions' sources come first, followed by those below.
    std::vector<MapMarkSource> sources = MissionMarkSources(world);
    // Where a signal carries a code, it must match the one given at the enumeration: the rider
    // with net id 42 is "42" in both places. The route and the own player set no Changed, as each
    // always yields exactly one entry.
    sources.insert(
        sources.end(),
        {
            {.Kind = MapMarkType::SpeedCheck,
             .Enumerate = of(SpeedChecks),
             .Changed = user.SpeedChecks().UpdateMissionCode()},
            {.Kind = MapMarkType::Garage,
             .Enumerate = of(Garages),
             .Changed = AllAt(world.Garage.GaragesSystem.GaragesChanged())},
            {.Kind = MapMarkType::Event, .Enumerate = of(Events), .Changed = AllAt(user.Events().Updated())},
            {.Kind = MapMarkType::StuntCheck,
             .Enumerate = of(StuntChecks),
             .Changed = user.StuntChecks().UpdateMissionCode().Merge(checksPutUp)},
            {.Kind = MapMarkType::JumpCheck,
             .Enumerate = of(JumpChecks),
             .Changed = user.JumpChecks().UpdateMissionCode().Merge(checksPutUp)},
            {.Kind = MapMarkType::OtherPlayers,
             .Enumerate = of(OtherRiders),
             .Changed = world.Riding.PlayerSpawner->Update().Map([](int64_t netId) { return std::to_string(netId); })},
            {.Kind = MapMarkType::NavigationPath, .Enumerate = of(Route)},
            {.Kind = MapMarkType::Player, .Enumerate = of(OwnPlayer)},
        });
    return sources;
}
}
