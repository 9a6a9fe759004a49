/*
 * Checks city traffic in running games: cars agree between two players, obey lights, release the
 * waypoints they lock and wait for the rider, and a navigation ribbon follows the tracked target.
 * Small helpers read the live world, so they are called once a game has started. Cars lists what
 * is spawned, Sight turns a car into a plain record that a second game can give as its answer, and
 * LightAt and LightAhead find the light at the end of a lane. The recount of waypoint locks is
 * repeated after joins, kills, reconnects and restarts, since those are the moments when a lock
 * could be left behind.
 */
#include "Client/City/CitySpots.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Navigation/NavigationViews.h"
#include "Client/Navigation/Navigator.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Traffic/CarSkin.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Journeys/Fixture/Journey.h"
#include "RealtimeNetwork/RoomTest.h"
#include "RealtimeNetwork/Tree/NetworkCar.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
class Traffic : public Testing::Journey
{
protected:
    // Has to be set before Start. The test of the ribbon switches it off again for an empty city.
    Traffic() { HasTraffic = true; }
};

const WorldServices& TheWorld()
{
    return Traffic::The<WorldEntryPoint>().Services();
}

const TrafficCity& Lanes()
{
    return TheWorld().City.Graph->TrafficCity();
}

// Copies the references into a list of its own, so a caller can walk through it whatever spawns or
// vanishes meanwhile. It holds the own cars and those of other players; IsMy tells them apart.
std::vector<Ref<CarAi>> Cars()
{
    std::vector<Ref<CarAi>> cars;
    for (const Ref<IObjectAi>& car : TheWorld().Traffic.Cars->SpawnedObjects())
        cars.push_back(car.As<CarAi>());
    return cars;
}

/// A car as a player sees it.
struct Sighting
{
    RECORD(Sighting)

    std::string Name;
    // Name of the skin followed by its tint as text, so equal looks mean the same model in the
    // same colour.
    std::string Look;
    Vector3 Position;
};
DESCRIBE(Sighting, FIELD(Name), FIELD(Look), FIELD(Position));

// Joins owner and id into a name such as 5/12, because two owners may use the same id. Inactive
// objects are searched too, so a car that is hidden at the moment can still be described.
Sighting Sight(const CarAi& car)
{
    const SceneObject& skin = car.GetSceneObject().FindBelow<CarSkin>(Inactive::Include)->GetSceneObject();
    return {Format("{0}/{1}", car.GetNetworkCar()->OwnerId(), car.GetNetworkCar()->Id()),
            skin.Name() + Records::ToText(skin.FindBelow<Visual>(Inactive::Include)->Tint), car.Position()};
}

// Leaves out hidden cars, which lets the tests compare this count with the number of skins found
// in the scene.
std::vector<Sighting> Sightings()
{
    std::vector<Sighting> seen;
    for (const Ref<CarAi>& car : Cars())
        if (car->IsVisible())
            seen.push_back(Sight(*car));
    return seen;
}

/// What the light shows at which a lane ends with this waypoint.
std::optional<LightType> LightAt(const TrafficWaypoint& end)
{
    // A light matters at the last waypoint of a lane. In a path of nine that is index 8, since 8 +
    // 1 equals the size; earlier waypoints and those inside a crossing give nothing.
    if (end.IsIntersectionPath() || end.WaypointIndex + 1 != std::ssize(Lanes().PathOf(end).Waypoints))
        return std::nullopt;
    // The first way through the crossing speaks for the whole lane. A lane with no way on, or
    // without a light there, gives an empty result, which compares unequal to any colour, so
    // callers need no check of their own.
    const auto& ways = Lanes().LaneOf(end).IntersectionPaths;
    if (ways.empty() || !ways[0].TrafficLight)
        return std::nullopt;
    return TheWorld().City.TrafficState->GetTrafficLightState(ways[0].TrafficLight).State;
}

std::optional<LightType> LightAhead(const CarAi& car)
{
    // A car without waypoints, such as one of another player that was never placed, has no light
    // ahead.
    return car.Waypoints() ? LightAt(*car.Waypoints()->Next) : std::nullopt;
}

// Recounts the locks from nothing and compares them with the counters in the city. Each car with
// waypoints holds three: the present one, the next and the one after. A counter above the recount
// means a lock left by a car that is gone, one below it a lock given up too early; either would
// upset the cars that follow.
void ExpectOnlyTheHoldsOfLivingCars()
{
    std::map<int, int> holds;
    for (const Ref<CarAi>& car : Cars())
        if (const CarWaypoints* held = car->Waypoints())
            for (const TrafficWaypoint* waypoint : {held->Current, held->Next, held->AfterNext})
                ++holds[waypoint->WaypointId];
    // Runs over the whole city, not just the held waypoints. Looking up an id that no car holds
    // creates a zero, so such a waypoint has to be free.
    for (const auto& [id, waypoint] : Lanes().AllWaypoints)
        ASSERT_EQ(waypoint.CounterLock.Count(), holds[id]) << id;
}

TEST_F(Traffic, TwoGamesSeeTheSameCarsStopAtRedAndGoAtGreenAndNoGhostStays)
{
    // The second game's cars drive first, so this one has to adopt them.
    Testing::SecondGame& other = Join();
    other.Play("pass 6");
    Start();
    Play("pass 12");
    const auto ofTheOther = [] { return std::ranges::count(Cars(), false, &CarAi::IsMy); };
    EXPECT_GT(ofTheOther(), 10);
    // Fewer than all, so this game must have spawned cars of its own besides those it took over.
    EXPECT_LT(ofTheOther(), Cars().size());
    ExpectOnlyTheHoldsOfLivingCars();

    Ref<CarAi> waiting;
    WaitUntil(
        "an own car stands at a red light",
        [&] {
            // The scan goes on after a hit, so the last car that fits is kept. The speed has to be
            // exactly zero: a car still rolling up to the line doesn't qualify.
            for (const Ref<CarAi>& car : Cars())
                if (car->IsMy() && car->Speed() == 0 && LightAhead(*car) == LightType::Red)
                    waiting = car;
            return waiting != nullptr;
        },
        90);
    // Asks the second game for its list and picks the car with the same name. If it doesn't see
    // that car, the answer is an empty record, which the loop below recognises by its empty name.
    const auto seenByTheOther = [&](const Sighting& here) {
        const auto there = other.Ask([] { return Sightings(); });
        const auto same = std::ranges::find(there, here.Name, &Sighting::Name);
        return same != there.end() ? *same : Sighting();
    };
    for (const Sighting& here : Sightings())
    {
        const Sighting there = seenByTheOther(here);
        if (there.Name.empty())
            continue; // it has only just appeared
        EXPECT_EQ(there.Look, here.Look);
        // The two lists are taken at different moments while the cars drive on, so positions may
        // differ by some metres.
        EXPECT_LT(Distance(there.Position, here.Position), 12) << here.Name;
    }
    const Sighting atTheLight = Sight(*waiting);
    WaitUntil("the light is green", [&] { return LightAhead(*waiting) == LightType::Green; }, 60);
    // At the moment of green the car must still be where it stood. The second game gets a wider
    // margin, 0.5 m instead of 0.1, as it sees the car over the network.
    EXPECT_LT(Distance(waiting->Position(), atTheLight.Position), 0.1f);
    EXPECT_LT(Distance(seenByTheOther(atTheLight).Position, atTheLight.Position), 0.5f);
    Play("pass 5");
    // Five seconds of green are enough to be well across, and the second game has to have followed
    // that movement.
    EXPECT_GT(Distance(seenByTheOther(atTheLight).Position, atTheLight.Position), 8);

    // Counts cars of the other player within 100 m of the own bike. Their number shows whether
    // they vanish when their owner rides off.
    const auto nearby = [] {
        return std::ranges::count_if(Cars(), [](const Ref<CarAi>& car) {
            constexpr float Reach = 100;
            return !car->IsMy() && Distance(car->Position(), OwnBike().Rigidbody().Position()) < Reach;
        });
    };
    const auto before = nearby();
    other.Play("put at 334 1 -20; pass 4");
    // The halving is done in whole numbers: of 9 cars before, more than 4 have to remain, so at
    // least 5.
    EXPECT_GT(nearby(), before / 2) << "those that the other leaves behind drive on";

    // The second game ends without a farewell, so its cars have to be cleared away by this one,
    // together with their skins and locks.
    other.Kill();
    WaitUntil("its cars are gone", [&] { return ofTheOther() == 0; });
    EXPECT_EQ(Scene::FindAllAnywhere<CarSkin>().size(), Sightings().size());
    ExpectOnlyTheHoldsOfLivingCars();
    WaitUntil("own ones have filled the streets again", [] { return Cars().size() >= 25; }, 30);
}

TEST_F(Traffic, StrangersAReconnectAndARestartLeaveTheCarsInOrder)
{
    Start();
    Play("pass 3");
    const Ref<CarAi> own = Cars().front();
    const int takenId = static_cast<int>(own->GetNetworkCar()->Id());
    const auto ofStrangers = [] { return std::ranges::count(Cars(), false, &CarAi::IsMy); };

    // Its cars are never placed: they are kept, and hold nothing.
    RealtimeClient& room = *Client().RealtimeClient;
    RealtimeClient& stranger = Testing::MakeRealtimeClient();
    // The address is taken from the own room and given another user, so a bare client enters the
    // same room with no game behind it.
    ConnectInfo address = room.GetConnectInfo();
    address.MataUserID = "stranger";
    stranger.Reconnect(address);
    WaitUntil("the stranger is in the room", [&] { return stranger.IsInRoom(); });
    // The first id already belongs to an own car, so just the owner tells the two apart. The
    // second is the largest int, to show that ids at the end of the range are accepted.
    for (const int id : {takenId, std::numeric_limits<int>::max()})
        stranger.CreateObject(Realtime::CreateObject{stranger.Id(), id, Realtime::CarObjectType});
    Play("pass 3");
    EXPECT_EQ(ofStrangers(), 2);
    EXPECT_GT(Cars().size(), 12);
    // The stranger's cars must have no waypoints and the own ones must have them, so the strangers
    // add nothing to the recount that follows.
    for (const Ref<CarAi>& car : Cars())
        EXPECT_EQ(car->Waypoints() != nullptr, car->IsMy());
    ExpectOnlyTheHoldsOfLivingCars();
    // Removes the car whose id is used twice. One stranger has to remain, and the own car with the
    // same id must still be first in the list.
    stranger.DestroyObject({stranger.Id(), takenId});
    Play("pass 0.5");
    EXPECT_EQ(ofStrangers(), 1);
    EXPECT_EQ(Cars().front(), own);
    stranger.Dispose();

    const int64_t oldId = room.Id();
    room.Reconnect(ConnectInfo(room.GetConnectInfo()));
    // Being in the room could still describe the old connection; the changed id proves that the
    // player has really come back.
    WaitUntil("the player is back", [&] { return room.IsInRoom() && room.Id() != oldId; });
    Play("pass 3");
    // More than 12 cars drove here before. A number from 4 to 8 after three seconds means that the
    // streets were emptied and are filling again, with no old cars counted in.
    EXPECT_THAT(Cars().size(), testing::AllOf(testing::Ge(4), testing::Le(8)));
    ExpectOnlyTheHoldsOfLivingCars();

    Restart();
    Play("wait LoadingScreen; wait no LoadingScreen within 60; skip garage; pass 3");
    EXPECT_FALSE(Cars().empty());
    EXPECT_EQ(Scene::FindAllAnywhere<CarSkin>().size(), Sightings().size());
    ExpectOnlyTheHoldsOfLivingCars();
}

TEST_F(Traffic, ACarWaitsForTheRiderAndPassingItCloselyCounts)
{
    Start();
    std::vector<int> passed;
    DisposableSlot counting;
    // The slot keeps the subscription alive until the test ends. Ids are collected in the order in
    // which they are reported.
    counting = TheWorld().Traffic.Cars->DangerousDriving().Subscribe([&](int id) { passed.push_back(id); });
    // The offset is given in the car's own space: 20 along the third axis is ahead of it, 1.9
    // along the first is beside it. The bike also takes over the car's rotation, so both face the
    // same way.
    const auto putBeside = [](const CarAi& car, Vector3 offset) {
        OwnBike().ResetState(car.GetTransform().PointToWorld(offset), car.GetTransform().Rotation());
    };

    Ref<CarAi> car;
    WaitUntil(
        "a car has a long street ahead",
        [&] {
            // Looks for a car at speed near the beginning of a lane: on waypoint 1 of a path with
            // more than eight, so it has several to go before the next crossing and nothing but
            // the rider makes it stop.
            for (const Ref<CarAi>& each : Cars())
                if (each->Speed() > 5 && !each->Waypoints()->Current->IsIntersectionPath() &&
                    each->Waypoints()->Current->WaypointIndex == 1 &&
                    Lanes().PathOf(*each->Waypoints()->Current).Waypoints.size() > 8)
                    car = each;
            return car != nullptr;
        },
        60);
    putBeside(*car, {0, 0.5f, 20});
    Play("pass 12");
    EXPECT_EQ(car->Speed(), 0);
    EXPECT_FALSE(OwnBike().IsCrashed().Value());

    // Forgets what was reported during the approach, so the last expectation covers this one pass.
    passed.clear();
    putBeside(*car, {1.9f, 0, 0});
    Play("pass 0.5; shot beside.png");
    EXPECT_TRUE(passed.empty()) << "it may still be touched";
    Play("pass 4");
    EXPECT_GT(car->Speed(), 1);
    // Exactly one report, with the id of this car: a pass must not be counted again while the car
    // draws away.
    EXPECT_THAT(passed, testing::ElementsAre(car->GetNetworkCar()->Id()));
}

TEST_F(Traffic, ARiderWhoNeverSlowsMeetsCarsAndPeopleAllTheWay)
{
    World = "Varnholt";
    Start();
    // Tells whether something of that kind lies within 60 m and 45 degrees of the direction of
    // travel. Below a speed of 15 the answer is no, so standing in a crowd doesn't count.
    const auto isAnyAhead = [](const TrafficBaseSpawner& spawner) {
        const RigidBody& bike = OwnBike().Rigidbody();
        return bike.Velocity().Length() > 15 && std::ranges::any_of(spawner.SpawnedObjects(), [&](const auto& object) {
                   const Vector3 way = object->Position() - bike.Position();
                   return way.Length() < 60 && Angle(way, bike.Velocity()) < 45;
               });
    };
    int withCars = 0;
    int withPeople = 0;
    // Twice, as a street may happen to be empty for once.
    for (int ride = 0; ride < 2; ++ride)
    {
        // The count begins beyond all that has appeared around the start.
        Play("put at -660 1 -175; ride through -400 0 -175");
        // Lives for one ride. Leaving the loop's body ends the counting, so the jump back to the
        // beginning of the street isn't included.
        DisposableSlot counting;
        counting = Streams::Interval(1).Subscribe([&] {
            // Adds 0 or 1 each second, so the totals are seconds with a car in view, not numbers
            // of cars.
            withCars += isAnyAhead(*TheWorld().Traffic.Cars);
            withPeople += isAnyAhead(*TheWorld().Traffic.Pedestrians);
        });
        Play("ride through -130 0 -175; shot street.png; ride through 0 0 -175");
    }
    EXPECT_GE(withCars, 3);
    EXPECT_GE(withPeople, 3);
}

TEST_F(Traffic, TheRibbonLeadsToATargetAndShortens)
{
    // Without traffic nothing holds the bike up, and the distances ridden stay predictable.
    HasTraffic = false;
    Start();
    MarkerPointTracker& tracker = TheWorld().Missions.Tracker;
    const Navigator& navigator = The<Navigator>();
    // A reference to the live points of the mesh, so each look below sees the ribbon as it is at
    // that moment.
    const std::vector<Vector3>& ribbon = The<NavigationViewRibbonMesh>().ZonePoints();
    // Adds up the pieces between neighbouring points. Starting at index 1 makes an empty ribbon,
    // or one of a single point, 0 m long.
    const auto metresLeft = [&] {
        float metres = 0;
        for (size_t index = 1; index < ribbon.size(); ++index)
            metres += Distance(ribbon[index - 1], ribbon[index]);
        return metres;
    };
    // The ribbon has to begin within 7 m of the bike and end within 1 m of the target. The first
    // check leaves the helper early, as an empty list has no front or back.
    const auto expectRibbonTo = [&](Vector3 target) {
        ASSERT_FALSE(ribbon.empty());
        EXPECT_LT(Distance(ribbon.front(), OwnBike().Rigidbody().Position()), 7);
        EXPECT_LT(Distance(ribbon.back(), target), 1);
    };
    const CitySpots& city = The<CitySpots>();
    const Vector3 church = city.OnStreet("ChurchStreet", 45).value().Position;
    EXPECT_TRUE(ribbon.empty());

    tracker.TryTrackCode("church", church);
    Play("pass 1; shot ribbon.png");
    expectRibbonTo(church);
    const float atTheStart = metresLeft();
    Play("ride to -30 0 -3; shot corner.png");
    expectRibbonTo(church);
    // The ride has used up about 80 m of the way, so the ribbon must be shorter by that much, give
    // or take 5 m.
    EXPECT_NEAR(metresLeft(), atTheStart - 80, 5);
    EXPECT_GT(navigator.PathCurrentIndex(), 5);

    // Another target, and then a rider who goes the wrong way.
    const Vector3 south = city.OnStreet("HighStreet", 80).value().Position;
    tracker.TryTrackCode("south", south);
    Play("pass 0.1");
    expectRibbonTo(south);
    // Riding away from the target must not leave the ribbon behind: it has to start at the bike
    // again and still end in the south.
    Play("ride to 50 0 -3; pass 1");
    expectRibbonTo(south);

    tracker.ClearTrack();
    EXPECT_TRUE(ribbon.empty());
    tracker.TryTrackCode("south", south);
    // Five metres along the street from the target. Coming that close counts as arrival and has to
    // empty the ribbon without a call to clear it.
    const Vector3 beyond = city.OnStreet("HighStreet", 75).value().Position;
    Play(Format("ride to {0} {1} {2}", beyond.X, beyond.Y, beyond.Z));
    EXPECT_TRUE(ribbon.empty());
}

/// For so long after a light has turned red a car that was about to pass it may still slide over the line.
constexpr double SecondsToBrake = 1;

/// Metres between a car and the line of its present waypoints.
float OffItsLane(const CarAi& car)
{
    // Projects the car onto the line from its current waypoint to the next and measures the rest.
    // With a segment of 10 m, a car 4 m along and 0.5 m aside gives a share of 0.4 and a result of
    // 0.5. The car needs waypoints, and the two must not lie on one spot, as the squared length is
    // the divisor.
    const Vector3 from = car.Waypoints()->Current->Position;
    const Vector3 segment = car.Waypoints()->Next->Position - from;
    return Distance(car.Position(),
                    Lerp(from, from + segment, Dot(car.Position() - from, segment) / segment.LengthSquared()));
}

TEST_F(Traffic, SoakCarsKeepTheirLanesAndTheirLightsAndNeverLockACrossing)
{
    Start();
    struct Watch
    {
        // Starts at the first sight of the car, so a new one gets the full minute before it counts
        // as stuck.
        double MovedAt = Time::Now();
        // Infinity means that no red light was seen ahead. Subtracting it from the present time
        // gives minus infinity, which stays under the limit, so a light that turned red since the
        // last look is no offence.
        double RedSince = Math::Infinity;
        // Null until the car has been seen once, so no crossing is counted at the first look.
        const TrafficWaypoint* Next = nullptr;
    };
    std::map<std::string, Watch> watches;
    int crossings = 0;
    const auto check = [&] {
        ExpectOnlyTheHoldsOfLivingCars();
        for (const Ref<CarAi>& car : Cars())
        {
            if (!car->Waypoints())
                continue;
            const std::string name = Sight(*car).Name;
            Watch& watch = watches[name];
            ASSERT_LT(OffItsLane(*car), 0.8f) << name;
            if (car->Speed() > 1)
                watch.MovedAt = Time::Now();
            // A minute without moving counts as a blocked crossing. The time is renewed at each
            // look at which the car is faster than 1.
            ASSERT_LT(Time::Now() - watch.MovedAt, 60) << name << " stands at " << Records::ToText(car->Position());

            const TrafficWaypoint* next = car->Waypoints()->Next;
            // The car enters a crossing when its next waypoint changes from the end of a lane to
            // one inside the crossing.
            if (watch.Next && !watch.Next->IsIntersectionPath() && next->IsIntersectionPath())
            {
                ++crossings;
                // Who waited at the line is over it as soon as the light changes, which may be since the last look.
                if (LightAt(*watch.Next) == LightType::Red)
                {
                    ASSERT_LT(Time::Now() - watch.RedSince, SecondsToBrake) << name << " ran a red light";
                }
            }
            watch.Next = next;
            // Keeps the earliest moment of the present red: seen at 10.0 and again at 10.2, it
            // stays 10.0. Any other light sets it back to infinity. This comes after the test for
            // a crossing, which needs the value from the look before.
            watch.RedSince =
                LightAhead(*car) == LightType::Red ? std::min(watch.RedSince, Time::Now()) : Math::Infinity;
        }
    };
    DisposableSlot checking;
    // Runs five times a second while the ride below goes on. A failed assertion leaves just this
    // callback, so the loop asks HasFailure to stop the ride.
    checking = Streams::Interval(0.2f).Subscribe(check);
    // Waiting behind a car can be a stop in a mission's point, whose offer would hold the bike in the lane.
    DisposableSlot declining;
    declining = Streams::Interval(1).Subscribe([] { Client().WindowManager->CloseAllWindowsImmediately(); });

    const CitySpots& city = The<CitySpots>();
    // The length is given in minutes: 1 makes 60 seconds and 30 makes 1800.
    const double end = Time::Now() + 60 * SoakOr(30, 1);
    // Steps of five, taken modulo the number of streets, spread the ride over the city: with 12
    // streets it visits 0, 5, 10, 3 and so on.
    for (int leg = 0; Time::Now() < end && !HasFailure(); leg += 5)
    {
        const std::string& street = std::next(city.Streets.begin(), leg % city.Streets.Count())->Key;
        const Vector3 place = city.OnStreet(street, 20).value().Position;
        Play(Format("ride through {0} {1} {2} within 120", place.X, place.Y, place.Z));
    }
    // Guards against an idle run: without enough cars at crossings the checks above would have
    // proved little.
    EXPECT_GT(crossings, 20);
    EXPECT_GT(TheWorld().Traffic.Pedestrians->SpawnedObjects().size(), 10);
}
}
