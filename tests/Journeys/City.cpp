#include "Client/City/CitySpots.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Environment/EnvironmentView.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Respawn/BikeCrashAutoResetter.h"
#include "Client/Sectors/TextureChanger.h"
#include "Client/Stunts/Checks/JumpCheckSceneContent.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Rooms/Round.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/User/Diff.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
constexpr int FirstBike = 1;
constexpr int FastestBike = 6;

/// Well short of the unseen wall round Varnholt.
bool IsBelowTheSummits(Vector3 place)
{
    const Vector3 fromMiddle = Abs(place - Vector3{0, 0, 40});
    return std::max(fromMiddle.X, fromMiddle.Z) < 900;
}

/// How ramps are taken: the share of its top speed that the bike has where its run-up begins, and how long it may fly.
struct Approach
{
    float SpeedOnSquares = 0;
    float SpeedOnStreets = 0;
    double ShortestJump = 2;
    double LongestJump = 4.1;
};

class City : public Testing::Journey
{
protected:
    City() { World = "Varnholt"; }

    static CityPose Spot(const std::string& name) { return The<CitySpots>().Spots.At(name); }
    static Vector3 Position() { return OwnBike().Rigidbody().Position(); }
    static Vector3 Ahead(const CityPose& pose, float metres)
    {
        return pose.Position + pose.Rotation() * Vector3::Forward * metres;
    }

    void Ride(std::string_view how, Vector3 place)
    {
        Play(Format("ride {0} {1} {2} {3}", how, place.X, place.Y, place.Z));
    }

    static Vector3 GroundAt(Vector3 place)
    {
        const CastFilter ground{.Layers = LayerMask::FromStored({"Terrain", "Road"})};
        return Physics::CastRay({place + Vector3::Up * 10, Vector3::Down}, 20, ground).value().Point;
    }

    void StartWithAllUpgrades()
    {
        AlsoPrepare = [](LocalRealm::PlayerState& player) {
            std::vector<BikesDiff::Slot> slots;
            for (const char* code : {"engine", "gearbox"})
                slots.push_back({FastestBike, code, 5});
            player.Edit(&Diff::bikes).slots = slots;
        };
        Start({.Bikes = {FastestBike}});
    }

    void StandAt(Vector3 place, Quaternion rotation)
    {
        OwnBike().ResetState(GroundAt(place), rotation);
        Play("pass 0.3");
    }

    /// With the throttle held, as on a roller stand, up to that share of the top speed. On grass it ends below that.
    void GainSpeedOnTheSpot(float share)
    {
        constexpr float MostSeconds = 10;
        RigidBody& body = OwnBike().Rigidbody();
        const Vector3 place = Position();
        const double end = Time::Now() + MostSeconds;
        WaitUntil("the bike gets no faster", [&] {
            body.SetPose(place, body.Rotation());
            return OwnBike().CurrentSpeedRatio() > share * 0.98f || Time::Now() > end;
        });
    }

    /// From now on. A crash ends in one too.
    void CountResets()
    {
        Resets = 0;
        _counting = OwnBike().OnReset().Subscribe([this] { ++Resets; });
    }

    /// Takes every ramp of the world straight and at full throttle.
    void ExpectToLandEveryRamp(const Approach& approach = {})
    {
        constexpr float RunUp = 85;
        constexpr float ShortestFlight = 0.5f;
        int count = 0;
        for (const Ref<MeshCollider>& ramp : Systems().Graph->Places<MeshCollider>())
        {
            if (ramp->GetSceneObject().Layer() != Layers::Named("Ramp"))
                continue;
            const std::string& shape = ramp->GetSceneObject().Name();
            const bool isOnStreet = shape == "Kicker" || shape == "Spine";
            const float speed = isOnStreet ? approach.SpeedOnStreets : approach.SpeedOnSquares;
            if (count++ % (speed > 0 ? SoakOr(1, 8) : 1) != 0)
                continue;
            SCOPED_TRACE(ramp->GetSceneObject().Path());
            const Transform& lip = ramp->GetTransform();
            // The first ramp is taken from the garage's door.
            const auto house = Physics::CastRay({lip.Position() + Vector3::Up * 2, -lip.Forward()}, RunUp,
                                                {.Layers = LayerMask::FromStored({"Building"})});
            StandAt(lip.Position() - lip.Forward() * (house ? house->Distance - 3 : RunUp), lip.Rotation());
            CountResets();
            Play("press Up");
            if (speed > 0)
                GainSpeedOnTheSpot(speed);
            double seconds = 0;
            double takeOff = Time::Now();
            WaitUntil("the bike has landed", [&] {
                if (!OwnBike().IsAnyWheelGrounded().Value())
                    return false;
                seconds = Time::Now() - std::exchange(takeOff, Time::Now());
                return seconds > ShortestFlight;
            });
            Play("release Up; pass 0.5");
            EXPECT_THAT(seconds, testing::AllOf(testing::Ge(approach.ShortestJump), testing::Le(approach.LongestJump)));
            EXPECT_FALSE(OwnBike().IsCrashed().Value() || Resets > 0) << "crashed at " << At(Position());
            // A crash ends in a reset, which would cut the next jump short.
            WaitUntil("the bike stands upright", [] { return !OwnBike().IsCrashed().Value(); });
        }
        EXPECT_GT(count, 0);
    }

    /// From the mark before each jump check, with the key held until the bike is in the air.
    void ExpectToFlyThroughEveryHoop(std::string_view key)
    {
        int hoops = 0;
        DisposableSlot counting;
        counting = Services().Stunts.JumpChecks->OnPlayerEntered().Subscribe([&] { ++hoops; });
        const std::vector<Ref<JumpCheckSceneContent>> checks = Services().Stunts.JumpChecks->ActiveChecks();
        EXPECT_EQ(checks.size(), 6u);
        for (const Ref<JumpCheckSceneContent>& check : checks)
        {
            Services().Riding.Nitro.SetFuelAmount(Services().Riding.Nitro.Capacity());
            const Transform& mark = check->GetSceneObject().Parent()->FindChild("Approach")->GetTransform();
            StandAt(mark.Position(), mark.Rotation());
            Play(Format("press {0}", key));
            WaitUntil("the jump has begun", IsInJump);
            Play(Format("release {0}", key));
            WaitUntil("the jump has ended", [] { return !IsInJump(); });
            Play("pass 1");
            EXPECT_EQ(std::exchange(hoops, 0), 3) << check->Code();
        }
    }

    static CityServices& Systems() { return Services().City; }

    /// For each head of each traffic light, a star for each lamp that is lit.
    static std::vector<std::string> Lamps()
    {
        std::vector<std::string> heads;
        for (const Ref<TrafficLightGroup>& head : Systems().Graph->Places<TrafficLightGroup>())
        {
            std::string& lit = heads.emplace_back();
            for (const Ref<Transform>& lamp : head->RequiredTransforms())
                lit += lamp->GetSceneObject().IsActive() ? '*' : '.';
        }
        return heads;
    }

    int Resets = 0;

private:
    DisposableSlot _counting;
};

TEST_F(City, IsAliveAroundTheRider)
{
    Start();
    Play("hold Up 2; pass 10");
    EXPECT_EQ(Systems().Districts.CurrentDistrictCode().Value(), "oldtown");
    const std::vector<Ref<TextureChanger>> holders = Scene::FindAllAnywhere<TextureChanger>();
    EXPECT_FALSE(holders.empty());
    for (const Ref<TextureChanger>& holder : holders)
        EXPECT_TRUE(holder->GetSceneObject().Find<MeshVisual>()->Mesh) << holder->MeshNameFromDB;
    const std::vector<std::string> before = Lamps();
    WaitUntil("a traffic light has changed", [&] { return Lamps() != before; });

    Client().WindowManager->Show<CityLoadingWindow>(
        {&Systems().Sectors, &OwnBike().Rigidbody().GetTransform(), Systems().Environment});
    Play("wait no CityLoadingWindow within 2; shot city.png");
}

TEST_F(City, KeepsTheGraphicsPresetThatWasChosen)
{
    Start();
    Client().LocalDataStorage->Settings.GraphicSettings.SetValue({GraphicSettingsType::Low});
    Quit();
    Start();
    EXPECT_EQ(Presentation::Settings().Quality, QualityLevel::Low);
    Play("shot low.png");
}

TEST_F(City, LeadsFromEveryGarageToEveryOther)
{
    constexpr float BeforeTheDoor = 15;
    Start({.Bikes = {2}});
    CountResets();
    for (const char* district : {"Harbour", "Marina", "Oldtown", "Marina", "Harbour", "Oldtown"})
    {
        Ride("to", Ahead(Spot(Format("{0}Garage", district)), BeforeTheDoor));
        EXPECT_EQ(std::exchange(Resets, 0), 0) << district;
        EXPECT_THAT(Systems().Districts.CurrentDistrictCode().Value(), testing::Optional(testing::StrCaseEq(district)));
    }
}

TEST_F(City, EveryRampGivesTheFirstBikeTwoToFourSecondsAndASafeLanding)
{
    Start({.Bikes = {FirstBike}});
    ExpectToLandEveryRamp();
}

TEST_F(City, EveryRampGivesTheFastestBikeTheSame)
{
    Start({.Bikes = {FastestBike}});
    ExpectToLandEveryRamp();
}

TEST_F(City, SoakEveryRampHasRoomToLandAtTopSpeed)
{
    Start({.Bikes = {FastestBike}});
    ExpectToLandEveryRamp({.SpeedOnSquares = 1, .SpeedOnStreets = 1, .ShortestJump = 4, .LongestJump = 5});
}

/// At its top speed on the streets, and as fast as the squares have room for.
TEST_F(City, SoakEveryRampHasRoomToLandWithAllUpgrades)
{
    StartWithAllUpgrades();
    ExpectToLandEveryRamp({.SpeedOnSquares = 0.4f, .SpeedOnStreets = 1, .ShortestJump = 4, .LongestJump = 6});
}

TEST_F(City, TheFirstBikeFliesThroughEveryHoopWithNitro)
{
    Start({.Bikes = {FirstBike}});
    ExpectToFlyThroughEveryHoop("Nitro");
}

TEST_F(City, TheFastestBikeFliesThroughEveryHoopWithoutIt)
{
    StartWithAllUpgrades();
    ExpectToFlyThroughEveryHoop("Up");
}

TEST_F(City, SoakNoCrestOrIntersectionThrowsTheFastestBike)
{
    constexpr float HighestHop = 0.6f;
    constexpr float LookAhead = 10;
    Start({.Bikes = {FastestBike}});
    // "Quay1" to "Quay4" are one road, which runs through its intersections.
    std::map<std::string, std::vector<Vector3>> roads;
    for (const auto& [street, line] : The<CitySpots>().Streets)
        if (SoakOr(true, street.starts_with("Rampart")))
            std::ranges::copy(line, std::back_inserter(roads[street.substr(0, street.find_first_of("123456789"))]));
    ASSERT_FALSE(roads.empty());

    RigidBody& body = OwnBike().Rigidbody();
    for (auto& [name, line] : roads)
        for (int way = 0; way < 2; ++way, std::ranges::reverse(line))
        {
            const float besideTheDivider = name == "Quay" || name == "StationRoad" || name == "Boulevard" ? 5 : 0;
            const auto direction = [&](size_t i) { return (line[i] - line[i - 1]).WithY(0).Normalized(); };
            const auto aim = [&](size_t i) { return line[i] + Cross(Vector3::Up, direction(i)) * besideTheDivider; };
            size_t next = 1;
            StandAt(aim(next), Quaternion::LookRotation(direction(next)));
            CountResets();
            Play("press Up");
            float highest = 0;
            Vector3 where;
            WaitUntil(
                "the road has ended",
                [&] {
                    while (Distance(aim(next).XZ(), Position().XZ()) < LookAhead)
                        if (++next == line.size())
                            return true;
                    // As on rails, since no rider holds these bends at full throttle.
                    const float heading = Quaternion::LookRotation((aim(next) - Position()).WithY(0)).ToEuler().Y;
                    const Quaternion turn = Quaternion::FromEuler(0, heading - body.Rotation().ToEuler().Y, 0);
                    body.SetPose(Position(), turn * body.Rotation());
                    body.SetVelocity(turn * body.Velocity());
                    if (const float height = Position().Y - GroundAt(Position()).Y; height > highest)
                        std::tie(highest, where) = std::pair(height, Position());
                    return Resets > 0;
                },
                120);
            Play("release Up");
            EXPECT_LT(highest, HighestHop) << name << " at " << where.X << ", " << where.Z;
            EXPECT_EQ(Resets, 0) << name;
        }
}

TEST_F(City, TheQuayIsLongEnoughForTopSpeed)
{
    Start({.Bikes = {FastestBike}});
    const CityPose start = The<CitySpots>().OnStreet("Quay1", 0).value();
    StandAt(start.Position + Vector3::Back * 4, start.Rotation());
    CountResets();
    Play("press Up");
    WaitUntil("the bike is at its top speed", [] { return OwnBike().CurrentSpeedRatio() > 0.98f; }, 30);
    EXPECT_EQ(Resets, 0);
}

TEST_F(City, WaterAndSummitsSendABikeBackToTheRoad)
{
    Start({.Bikes = {FastestBike}});
    const CityPose offTheQuay{{-420, 0, -620}, 180}, intoTheRiver{{50, 0, -300}, 90};
    const CityPose west{{-730, 0, -300}, 270}, north{{-200, 14, 760}, 0}, alongTheBeach{{720, -2, -550}, 90};
    for (const CityPose& start : {offTheQuay, intoTheRiver, west, north, alongTheBeach})
    {
        SCOPED_TRACE(Format("from ({0}, {1})", start.Position.X, start.Position.Z));
        StandAt(start.Position, start.Rotation());
        CountResets();
        Play("press Up");
        WaitUntil("the bike is back", [&] {
            EXPECT_TRUE(IsBelowTheSummits(Position()));
            return Resets > 0;
        });
        Play("release Up; pass 0.5");
        EXPECT_EQ(OwnBike().IsOnGroundType().Value(), GroundPhysicMaterial::Road);
    }
}

TEST_F(City, SoakRandomRidingNeverFallsThroughLeavesOrSticksForGood)
{
    constexpr int SecondsInOnePlace = 20;
    constexpr float BodyHeight = 1.5f;
    Start({.Bikes = {FastestBike}});
    const std::vector<CityPose>& roads = The<CitySpots>().RespawnPoints;
    Random random(1);
    for (int seconds = 0; seconds < SoakOr(3600, 120); seconds += SecondsInOnePlace)
    {
        const CityPose start = random.Pick(roads);
        SCOPED_TRACE(Format("from ({0:F0}, {1:F0})", start.Position.X, start.Position.Z));
        StandAt(start.Position, start.Rotation());
        Play("press Up");
        for (int second = 0; second < SecondsInOnePlace; ++second)
        {
            const float steering = random.Range(0.0f, 0.6f);
            Play(Format("hold {0} {1}; pass {2}", random.Chance(0.5f) ? "Left" : "Right", steering, 1 - steering));
            const Vector3 place = Position();
            ASSERT_TRUE(Physics::CastRay({place + Vector3::Up * BodyHeight, Vector3::Down}, Math::Infinity,
                                         {.Layers = LayerMask::FromStored({"Terrain", "Road"})}))
                << "no ground under " << place.X << ", " << place.Z;
            ASSERT_TRUE(IsBelowTheSummits(place)) << place.X << ", " << place.Z;
        }

        Play("release Up; pass 3");
        The<BikeUiProvider>().Resetter()->ResetBikeRoadSide();
        Play("pass 3.5");
        // The roadside may be where a mission is offered.
        Client().WindowManager->CloseAllWindowsImmediately();
        const Vector3 rescued = Position();
        Play("hold Up 2");
        ASSERT_GT(Distance(Position(), rescued), 2) << "stuck at " << rescued.X << ", " << rescued.Z;
    }
}

TEST_F(City, SoakEveryRowOfSpotsCanBeRiddenInOrder)
{
    const std::vector<std::string> rows{"OldtownTrackA", "OldtownTrackB", "HarbourTrackA", "HarbourTrackB",
                                        "MarinaTrackA",  "MarinaTrackB",  "CityRace",      "OldtownHidden",
                                        "HarbourHidden", "MarinaHidden"};
    Start({.Bikes = {2}});
    const auto& spots = The<CitySpots>().Spots;
    // Not resets: a rider who brakes in the point of a delivery is held there, and frees itself by one.
    int crashes = 0;
    DisposableSlot counting;
    counting = OwnBike().OnCrash().AsUnit().Subscribe([&] { ++crashes; });
    for (const std::string& row : std::span(rows).first(SoakOr(std::ssize(rows), 1)))
    {
        StandAt(Spot(row + "1").Position, Spot(row + "1").Rotation());
        for (int number = 2; const CityPose* next = spots.Find(row + std::to_string(number)); ++number)
        {
            Ride("to", next->Position);
            EXPECT_EQ(std::exchange(crashes, 0), 0) << row << number;
        }
    }
}

TEST_F(City, TheScriptedRidersOfEveryWorldKeepToFreeRoadsAtARidersPace)
{
    constexpr float Step = 2;
    const CastFilter solid{.Layers = LayerMask::FromStored({"Default", "Building", "Boundary", "Ramp"})};
    for (const char* world : {"Village", "HarbourCircuit", "Varnholt"})
    {
        World = world;
        Start();
        for (const LocalRealm::Round& round : LocalRealm::Round::OfWorld(world))
            for (float distance = 0; distance < round.Length(); distance += Step)
            {
                const LocalRealm::Round::Place place = round.At(distance);
                SCOPED_TRACE(Format("{0} at ({1:F0}, {2:F0})", world, place.Position.X, place.Position.Z));
                const Vector3 above = place.Position + Vector3::Up;
                ASSERT_FALSE(Physics::CastSphere({above, place.Heading}, 0.8f, Step, solid));
                const std::optional<CastHit> road =
                    Physics::CastRay({above, Vector3::Down}, 2, {.Layers = LayerMask::FromStored({"Road"})});
                ASSERT_TRUE(road);
                ASSERT_NEAR(road->Distance, 1, 0.06f);
                ASSERT_GT(place.Speed, 4);
                ASSERT_LT(place.Speed * place.Speed * std::abs(place.Curvature), 6.5f) << "m/s², sideways";
            }
    }
}

TEST_F(City, TheCircuitTakesAboutAMinuteByEitherBranch)
{
    World = "HarbourCircuit";
    Start({.Bikes = {3}});
    Play("shot grid.png");
    CountResets();
    for (const char* branch : {"Gate3Chicane", "Gate3Jump"})
    {
        const double start = Time::Now();
        for (const char* gate : {"Gate1", "Gate2", branch, "Gate4", "Gate5", "Finish"})
            Ride("through", Spot(gate).Position);
        EXPECT_NEAR(Time::Now() - start, 60, 15) << branch;
        EXPECT_EQ(std::exchange(Resets, 0), 0) << branch;
    }
    ExpectToLandEveryRamp();
}
}
