/*
 * Turns the state of the missions into marks for the map. Each enumerating function reads the
 * world afresh and returns the whole list wanted at that moment, and `MissionMarkSources` pairs it
 * with a stream that fires when the list may have changed. No list is kept between calls, so a
 * mark disappears simply by being left out of the next one. The sources hold a reference to the
 * world, which must outlive them.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryOffer.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismPointView.h"
#include "Client/Missions/Event/Race/EventRaceMission.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/World/MapMarkSources.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserStuntMissions.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
using Wanted = std::vector<WantedMapMark>;
using Activity = std::shared_ptr<const IMapActivity>;
using enum MapMissionPoints;

// The lambda keeps its own copy of the params, so the mark can be built long after the caller's
// are gone. The code is also given outside the lambda, where it can be read without building a
// mark.
WantedMapMark Point(const MapMissionPointMarkParams& point)
{
    return {point.Code,
            [point](const MapMarkFactory& marks) -> MapMarkBase& { return marks.CreateMissionPoint(point); }};
}

// Reads the code and the position once, when the list is made. This suits places that stand still;
// the running pursuit in `Pursuits` passes a `Target` instead.
WantedMapMark PlaceOf(const Activity& activity, MapMissionPoints kind)
{
    return Point({.Kind = kind, .Code = activity->ID(), .Position = activity->Position(), .Activity = activity});
}

// Joins both change streams of a system. `Map` drops what the events carried, which gives the
// result the type of `Changed` and lets callers merge further streams into it.
Observable<std::string> ChangesOf(const IMissionsSystem& system)
{
    return Streams::Merge(system.Changed(), system.ChangedCountMissions()).Map([] { return std::string(); });
}

// Marks the ends still to be served. They all share the mission's code and differ in position and
// number.
void AddEnds(Wanted& marks, const std::shared_ptr<DeliveryMission>& mission)
{
    for (int number = 1; const MissionPointData& end : mission->Terms().EndPointsData)
    {
        if (!end.IsDelivered())
            marks.push_back(Point({.Kind = DeliveryEnd,
                                   .Code = mission->ID(),
                                   .Position = end.Point,
                                   .Activity = mission,
                                   .Number = number}));
        // Counts delivered ends too, so that numbers do not shift during a run: of three ends with
        // the first delivered, the others stay 2 and 3.
        ++number;
    }
}

/// The running one may be a campaign's.
Wanted Deliveries(const WorldServices& world)
{
    // Null while no delivery runs; then there are no ends to mark, and no offer is held back.
    const std::shared_ptr<DeliveryRun> run = world.Missions.Runner->CurrentRun().Value();
    Wanted marks;
    if (run)
        AddEnds(marks, run->Mission());
    // Leaves out the mission that is running, since its ends are marked already. Missions are
    // compared by pointer, so this works only while the run and the offers share the same object.
    const auto addOffer = [&](const std::shared_ptr<DeliveryMission>& mission) {
        if (!run || run->Mission() != mission)
            marks.push_back(PlaceOf(mission, DeliveryStart));
    };
    // A delivery set by the tutorial replaces all other offers. The step is asked about only when
    // there is none, and where it does not allow them either, just the ends of a running delivery
    // remain.
    if (const std::shared_ptr<DeliveryMission>& only = world.Client.Tutorial->DeliveryMission())
        addOffer(only);
    else if (world.Client.Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect))
        for (const auto& [district, missions] : world.Missions.Deliveries.MissionsOnClient())
            std::ranges::for_each(missions, addOffer);
    return marks;
}

// Fires when the offers change, when a run begins or ends, and at each point passed during a run.
Observable<std::string> DeliveriesChanged(const MissionServices& missions)
{
    // `StartWith` fires as soon as a run, or the lack of one, becomes current. Without it the end
    // of a run would go unnoticed, because the stream for no run is `Never`. `SwitchToLatest` lets
    // go of the previous run's points.
    const auto stops = [](const std::shared_ptr<DeliveryRun>& run) {
        return (run ? run->Mission()->MissionPointPassed() : Streams::Never()).StartWith();
    };
    return ChangesOf(missions.Deliveries).Merge(missions.Runner->CurrentRun().SwitchToLatest(stops).Map([] {
        return std::string();
    }));
}

/// Fires at the start and the end of any mission.
Observable<std::string> RunningMissionChanged(const MissionServices& missions)
{
    return missions.Observer->HasActiveMissionReactive().Map([] { return std::string(); });
}

// Picks the look of the mark by what is pursued. Whatever is neither a pedestrian nor a bike is
// shown as a car.
MapMissionPoints LookOf(FollowMissionTargetType target)
{
    switch (target)
    {
    case FollowMissionTargetType::Pedestrian: return PursuedPedestrian;
    case FollowMissionTargetType::Bike: return PursuedBike;
    default: return PursuedCar;
    }
}

// Lists the pursuits on offer and adds the one that runs, which comes from the observer and not
// from the pursuit system.
Wanted Pursuits(const WorldServices& world)
{
    const ClientFollowMissionSystem& system = world.Missions.Pursuits;
    Wanted marks;
    for (const std::shared_ptr<FollowMission>& mission : system.AvailableMissions())
        marks.push_back(PlaceOf(mission, Pursuit));
    // The cast gives null both when nothing runs and when the running mission is of another kind.
    // The mark gets a target to follow in place of a fixed position, as the pursued one moves.
    if (const auto running =
            std::dynamic_pointer_cast<ActiveFollowMission>(world.Missions.Observer->CurrentActiveMission()))
        marks.push_back(Point({.Kind = LookOf(running->Data().TargetType), .Code = running->ID(), .Target = running}));
    return marks;
}

// Joins two sources by id: the user's data tells the state of a mission, and the client's system
// tells where it is.
Wanted StuntMissions(const WorldServices& world)
{
    Wanted marks;
    for (const auto& [id, mission] : world.Client.User->StuntMissions().AllMissions())
    {
        const StuntMissionState state = mission->State();
        const bool isRunning = state == StuntMissionState::STATE_INPROGRESS;
        // Only available and running missions pass; those in any other state are not marked.
        if (!isRunning && state != StuntMissionState::STATE_AVAILABLE)
            continue;
        // A mission known to the user but not found by the client's system has no place to show,
        // and is skipped.
        if (const auto activity = world.Missions.StuntMissions.Find(id))
            marks.push_back(PlaceOf(activity, isRunning ? RunningStuntMission : StuntMission));
    }
    return marks;
}

// Gives one mark for the whole zone of the running stunt mission, or none when nothing or another
// kind of mission runs.
Wanted StuntZone(const WorldServices& world)
{
    const auto mission =
        std::dynamic_pointer_cast<StuntMissionWrapper>(world.Missions.Observer->CurrentActiveMission());
    if (!mission)
        return {};
    const std::span<const Vector3> corners = mission->SceneData()->ZonePoints();
    // The lambda below captures these params and not the mission, so building the mark does not go
    // back to the scene data.
    const MapStuntZoneMarkParams zone{.Center = mission->SceneData()->Center(),
                                      .Corners = {corners.begin(), corners.end()}};
    return {{"", [zone](const MapMarkFactory& marks) -> MapMarkBase& { return marks.CreateStuntZone(zone); }}};
}

// Shows either the gates of the current run or the tracks on offer, never both.
Wanted FastTracks(const WorldServices& world)
{
    const FastTrackMissionsSystem& system = world.Missions.FastTracks;
    Wanted marks;
    // The list is empty only for the first gate, which therefore gets `FastTrackGate`; with three
    // gates the other two get `FastTrackNextGate`. All carry the run's code. A run without further
    // gates gives no marks, and the offers stay hidden until it is over.
    if (const std::shared_ptr<const FastTrackMission> run = system.Run())
        for (const Vector3 gate : run->NextGates())
            marks.push_back(Point({.Kind = marks.empty() ? FastTrackGate : FastTrackNextGate,
                                   .Code = run->ID(),
                                   .Position = gate,
                                   .Activity = run}));
    else
        for (const std::string& code : system.AvailableMissions())
            marks.push_back(PlaceOf(system.CreateActivity(code), FastTrack));
    return marks;
}

// Marks the dealer until a delivery has begun, and after that the active gates and the finish.
Wanted BikeDeliveries(const WorldServices& world)
{
    const MissionServices& missions = world.Missions;
    const User& user = *world.Client.User;
    // A step that does not allow `BikeCollect` is no bar when the dealers have a single point. The
    // offer to the user is required in either case.
    if ((!world.Client.Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect) &&
         !missions.BikeDealers.HasSinglePoint()) ||
        !IsBikeDeliveryOffered(user))
        return {};
    // There may be no dealer for this user in the graph; then nothing is marked.
    const auto dealer = GetBikeDeliveryMissionPoint(user, *world.Client.Content, *world.City.Graph);
    if (!dealer)
        return {};
    // The activity is made from the position, so the dealer, each gate and the finish get one of
    // their own.
    const auto placeAt = [&missions](Vector3 position, MapMissionPoints kind) {
        return PlaceOf(missions.BikeDeliveries.CreateActivity(position), kind);
    };
    if (!missions.BikeDeliveries.Mission())
        return {placeAt(dealer->GetTransform().Position(), BikeDelivery)};

    // Gates whose scene object is inactive are skipped. The finish does not depend on them and is
    // marked even when no gate is left.
    Wanted marks;
    for (const Ref<BikeDeliveryMissionCheckpoint>& gate : dealer->CheckPoints())
        if (gate->GetSceneObject().IsActive())
            marks.push_back(placeAt(gate->GetTransform().Position(), BikeDeliveryGate));
    marks.push_back(placeAt(dealer->Route().Finish, BikeDeliveryFinish));
    return marks;
}

/// Each has a code of its own, so that the player can choose which one he is led to.
Wanted PointsOfEvent(const IMission& mission, MapMissionPoints kind, const std::vector<Vector3>& places)
{
    // The size is read before the new mark is added, so codes count from 0: two places of a
    // mission "race" get "race/0" and "race/1". The number is the index in the current list, so
    // when the first place drops out, the next one takes over its code.
    Wanted marks;
    for (const Vector3 place : places)
        marks.push_back(
            Point({.Kind = kind, .Code = Format("{0}/{1}", mission.ID(), marks.size()), .Position = place}));
    return marks;
}

// Without a running mission the checkpoints are not asked for, and the list is empty.
Wanted MassDeliveryStops(const WorldServices& world)
{
    const EventMassDeliveryMissionSystem& system = *world.Events.MassDelivery;
    const std::shared_ptr<IMission> mission = system.Mission();
    return mission ? PointsOfEvent(*mission, MassDeliveryStop, system.CurrentActiveCheckPoints()) : Wanted();
}

// A race in the city takes precedence; the track is asked only when the city has none. One source
// serves both, so its stream has to listen to both systems.
Wanted RaceGates(const WorldServices& world)
{
    const std::shared_ptr<const EventRaceMission> inCity = world.Events.RaceCity->Race();
    const std::shared_ptr<const EventRaceMission> race = inCity ? inCity : world.Events.RaceTrack->Race();
    return race ? PointsOfEvent(*race, FastTrackGate, race->NextGates()) : Wanted();
}

/// The points of the side task that runs.
Wanted MechanismPoints(const WorldServices& world)
{
    // The id grows for idle points too, so a code belongs to a view and not to its rank among the
    // active ones: if only the third view is active, its mark has the code "2".
    Wanted marks;
    for (int id = 0; const Ref<MechanismPointView>& point : world.Missions.Mechanisms.PointViews())
    {
        if (point->State().Value())
            marks.push_back(Point({.Kind = point->Type() == MechanismPointType::Heating ? HeatingPoint : InterestPoint,
                                   .Code = std::to_string(id),
                                   .Position = point->GetTransform().Position()}));
        ++id;
    }
    return marks;
}

// Each stream carries the index of its view, read before the stream is added, which matches the
// codes from `MechanismPoints`. `SkipCurrent` leaves out the present state, so only later changes
// fire. Just the views present at this call are watched, and a new order would break the match.
Observable<std::string> MechanismPointsChanged(const MechanismController& mechanisms)
{
    std::vector<Observable<std::string>> changes;
    for (const Ref<MechanismPointView>& point : mechanisms.PointViews())
        changes.push_back(point->State().SkipCurrent().Map([id = std::to_string(changes.size())] { return id; }));
    return Streams::Merge(changes);
}
}

// The streams are fetched during this call, while the lists are made later, on demand. The
// observer, the runner and the event systems must therefore exist beforehand.
std::vector<MapMarkSource> MissionMarkSources(const WorldServices& world)
{
    // Binds a function to the world without calling it. The inner lambda refers to the world
    // itself and not to this helper, so it stays valid after the return.
    const auto of = [&world](Wanted (*enumerate)(const WorldServices&)) {
        return [&world, enumerate] { return enumerate(world); };
    };
    const MissionServices& missions = world.Missions;
    // A list that draws on two systems needs the streams of both. Pursuits are an example: the
    // offers change with their own system, the running one with the observer.
    return {
        {.Kind = MapMarkType::StuntZoneMission, .Enumerate = of(StuntZone), .Changed = RunningMissionChanged(missions)},
        {.Kind = MapMarkType::DeliveryMission, .Enumerate = of(Deliveries), .Changed = DeliveriesChanged(missions)},
        {.Kind = MapMarkType::FollowMission,
         .Enumerate = of(Pursuits),
         .Changed = ChangesOf(missions.Pursuits).Merge(RunningMissionChanged(missions))},
        {.Kind = MapMarkType::StuntMission,
         .TutorialGate = TutorialIndex::BikeCollect,
         .Enumerate = of(StuntMissions),
         .Changed = ChangesOf(missions.StuntMissions)},
        {.Kind = MapMarkType::FastTrack,
         .TutorialGate = TutorialIndex::BikeCollect,
         .Enumerate = of(FastTracks),
         .Changed = ChangesOf(missions.FastTracks).Merge(missions.FastTracks.ActiveMissionChanged().Map([] {
             return std::string();
         }))},
        {.Kind = MapMarkType::BikeDeliveryMission,
         .Enumerate = of(BikeDeliveries),
         .Changed = ChangesOf(missions.BikeDeliveries)},
        {.Kind = MapMarkType::EventMassDeliveryCheckPoint,
         .TutorialGate = TutorialIndex::BikeCollect,
         .Enumerate = of(MassDeliveryStops),
         .Changed = world.Events.MassDelivery->ActiveMissionChanged().Map([] { return std::string(); })},
        {.Kind = MapMarkType::EventRaceCityCheckPoint,
         .TutorialGate = TutorialIndex::BikeCollect,
         .Enumerate = of(RaceGates),
         .Changed =
             Streams::Merge(world.Events.RaceCity->NextGatesChanged(), world.Events.RaceTrack->NextGatesChanged())
                 .Map([] { return std::string(); })},
        {.Kind = MapMarkType::Mechanism,
         .Enumerate = of(MechanismPoints),
         .Changed = MechanismPointsChanged(missions.Mechanisms)},
    };
}
}
