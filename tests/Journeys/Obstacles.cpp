#include "Client/City/CitySpots.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Journeys/Fixture/AtSpeed.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
struct Obstacle
{
    const char* Template;
    /// Whether it also drives.
    bool IsCar = false;
    bool IsWall = false;
};

constexpr Obstacle Obstacles[] = {{"templates/traffic/cars/Saloon", true},
                                  {"templates/traffic/cars/Hatchback", true},
                                  {"templates/traffic/cars/Estate", true},
                                  {"templates/traffic/cars/Coupe", true},
                                  {"templates/traffic/cars/Pickup", true},
                                  {"templates/traffic/cars/Van", true},
                                  {"templates/traffic/cars/Taxi", true},
                                  {"templates/traffic/cars/Bus", true},
                                  {"ZeltResources/ParkedCars/Saloon"},
                                  {"ZeltResources/ParkedCars/Hatchback"},
                                  {"ZeltResources/ParkedCars/Van"},
                                  {"ZeltResources/ZeltThemeOldtown/OldtownStreetLight/StreetLight"},
                                  {"ZeltResources/Props/Lime"},
                                  {"templates/yard/Block", false, true}};

/// On a level field, far from the yard that brings the bikes.
class Hits : public Testing::Journey
{
protected:
    static constexpr int Bikes = 6;
    static constexpr Vector3 Field{2000, 0, 0};

    void SetUp() override
    {
        WriteAsset("scenes/Field.json", R"({ "Objects": [{ "Position": [2000, 0, 0], "Children": [
            { "Template": "templates/yard/Block", "Position": [0, -1, 0], "Scale": [600, 2, 600] },
            { "Name": "Back", "Position": [60, 0, 0], "Components": [{ "Type": "RespawnPoint" }] }
        ] }] })");
        for (const char* scene : {"Field", "TestBike"})
            Scene::LoadNow(scene).Activate();
        Play("pass 0.1; put at Back");
    }

    /// The bike meets the obstacle a moment later, however that moves. `heading` is where the obstacle faces. It goes
    /// on while `then` runs.
    void Meet(
        const Obstacle& obstacle, float heading, float carSpeed, float bikeSpeed,
        const std::function<void()>& then = [] {})
    {
        constexpr float SecondsBefore = 0.3f;
        const Quaternion facing = Quaternion::FromEuler(0, heading, 0);
        SceneObject& holder = SceneObject::Create("Obstacle");
        auto& body = holder.AddComponent<RigidBody>(1200.0f);
        body.SetKinematic(true);
        SceneObject& solid = Instantiate(*Catalogue::Get<SceneObject>(obstacle.Template), {.Parent = &holder});
        if (obstacle.IsWall)
            solid.GetTransform().SetLocalScale({10, 6, 1});
        const Vector3 drive = facing * Vector3::Forward * carSpeed;
        const Vector3 meeting = Field + Vector3::Forward * (bikeSpeed * SecondsBefore + HalfLength(solid) + 1.2f);
        Vector3 place = meeting - drive * SecondsBefore;
        holder.GetTransform().SetPose(place, facing);
        DisposableSlot driving;
        driving = Streams::EveryFrame().Subscribe([&] {
            place += drive * Time::Delta();
            holder.GetTransform().SetPose(place, facing);
        });

        BikePhysics& bike = OwnBike();
        bike.ResetState(Field, {});
        Play("press Up; pass 0.1");
        Testing::SetSpeed(bike, bikeSpeed);
        HasTouched = false;
        DisposableSlot touching;
        touching = bike.Rigidbody().OnContactBegun().Subscribe(
            [&](const Contact& contact) { HasTouched |= contact.OtherBody == &body; });
        HasCrashed = false;
        for (const double end = Time::Now() + 1.5; Time::Now() < end && !HasCrashed; RunFrames())
            HasCrashed = bike.IsCrashed().Value();
        then();
        Play("release Up");
        holder.DestroyImmediate();
    }

    /// After a crash by the respawn, and else by the throttle or the reverse gear.
    void ExpectToRideOn()
    {
        BikePhysics& bike = OwnBike();
        if (HasCrashed)
        {
            WaitUntil("the crash has its respawn", [&] { return !bike.IsCrashed().Value(); }, 3);
            Play("pass 0.2");
        }
        const Vector3 place = bike.Rigidbody().Position();
        const auto hasMoved = [&] { return Distance(bike.Rigidbody().Position(), place) > 1; };
        Play("pass 1");
        if (!hasMoved())
            Play("release Up; hold Down 2; press Up");
        EXPECT_TRUE(hasMoved());
        EXPECT_GT((bike.Rigidbody().Rotation() * Vector3::Up).Y, 0.7f);
    }

    static float HalfLength(const SceneObject& solid)
    {
        const Bounds bounds = solid.FindAllBelow<Collider>().front()->WorldBounds();
        return bounds.Size.Z / 2;
    }

    bool HasTouched = false;
    bool HasCrashed = false;
};

TEST_F(Hits, SoakEachIsACrashOrABumpFromWhichTheBikeRidesOn)
{
    constexpr float CarSpeed = 8;
    // Of the obstacle, which the bike meets from behind, head-on and at an angle.
    constexpr float Headings[] = {0, 180, 35};
    // In km/h.
    constexpr float Speeds[] = {40, 80, 130};
    constexpr float SurelyACrash = 42;
    int number = 0;
    for (int bike = 0; bike < Bikes; ++bike)
    {
        Play("tap NextBike; pass 0.5");
        for (const Obstacle& obstacle : Obstacles)
            for (const float carSpeed : {0.0f, CarSpeed})
                for (const float heading : Headings)
                    for (const float speed : Speeds)
                    {
                        if ((carSpeed > 0 && !obstacle.IsCar) || number++ % SoakOr(1, 37) != 0)
                            continue;
                        SCOPED_TRACE(Format("bike {0}, {1} at {2} m/s, {3} degrees, {4} km/h", bike, obstacle.Template,
                                            carSpeed, heading, speed));
                        Meet(obstacle, heading, carSpeed, speed / 3.6f, [this] { ExpectToRideOn(); });
                        EXPECT_TRUE(HasTouched);
                        const float impact = std::abs(speed * std::cos(Math::Radians(heading)) - carSpeed * 3.6f);
                        EXPECT_TRUE(HasCrashed || impact < SurelyACrash);
                    }
    }
}

TEST_F(Hits, ATouchIsNoCrashAtAnyFrameRate)
{
    struct Touch
    {
        const char* Name;
        float Heading;
        // In km/h.
        float CarSpeed;
        float BikeSpeed;
    };
    constexpr Touch Touches[] = {{"the car ahead, at 7 km/h more", 0, 35, 42},
                                 {"the car ahead, at 14 km/h more", 0, 35, 49},
                                 {"an oncoming car", 180, 14, 14}};
    constexpr int Cars = 8;
    Play("tap NextBike; pass 0.5");
    for (const float frameRate : {30, 60, 144})
    {
        TheClock.SetFrameRate(frameRate);
        for (const Touch& touch : Touches)
            for (int car = 0; car < Cars; ++car)
            {
                SCOPED_TRACE(Format("{0}, {1}, {2} frames a second", touch.Name, Obstacles[car].Template, frameRate));
                Meet(Obstacles[car], touch.Heading, touch.CarSpeed / 3.6f, touch.BikeSpeed / 3.6f);
                EXPECT_TRUE(HasTouched);
                EXPECT_FALSE(HasCrashed);
            }
    }
}

TEST_F(Hits, AWallBehindASignIsAHitOfItsOwn)
{
    Play("tap NextBike; pass 0.5");
    const auto place = [](const char* thing, float ahead, Vector3 scale) {
        SceneObject& solid = Instantiate(*Catalogue::Get<SceneObject>(thing), {});
        solid.GetTransform().SetPosition(Field + Vector3::Forward * ahead);
        solid.GetTransform().SetLocalScale(scale);
    };
    place("ZeltResources/Props/SpeedSign", 4, Vector3::One);
    place("templates/yard/Block", 5.1f, {10, 6, 1});
    BikePhysics& bike = OwnBike();
    bike.ResetState(Field, {});
    Play("pass 0.1");
    int hits = 0;
    DisposableSlot counting;
    counting = bike.OnCollision().Subscribe([&] { ++hits; });
    Testing::SetSpeed(bike, 10);
    Play("pass 1");
    EXPECT_EQ(hits, 2);
    bike.ResetState(Field + Vector3::Forward * 2, {});
    Play("pass 0.5");
    Testing::SetSpeed(bike, 5);
    Play("pass 1");
    EXPECT_EQ(hits, 3) << "another bump into the same wall";
}

/// What stands beside the streets, met head-on.
class Walls : public Testing::Journey
{
protected:
    static constexpr float Speed = 126 / 3.6f;
    static constexpr float Approach = 16;

    /// A pose from which the bike meets something plumb.
    static std::optional<RespawnPointData::AnchorData> BeforeAWall(Random& random, std::string& wall)
    {
        static const LayerMask solid = LayerMask::FromStored({"Default", "Boundary", "Building"});
        const std::vector<RespawnPointData>& roads = Services().Riding.Respawner.RespawnPointsData();
        const Vector3 road = roads[random.Range(0, static_cast<int>(roads.size()))].Position() + Vector3::Up;
        const Quaternion look = Quaternion::FromEuler(0, random.Range(0.0f, 360.0f), 0);
        const auto seen = Physics::CastRay({road, look * Vector3::Forward}, 60, {.Layers = solid});
        if (!seen || std::abs(seen->Normal.Y) > 0.1f)
            return std::nullopt;
        const Vector3 away = seen->Normal.WithY(0).Normalized();
        const Vector3 start = OnGround(seen->Point + away * Approach);
        const Quaternion heading = Quaternion::LookRotation(-away);
        const auto met = Physics::CastBox({start + Vector3::Up, -away}, {0.4f, 0.5f, 0.5f}, heading, 2 * Approach);
        const bool hasRoom = Physics::OverlapBox(start + Vector3::Up, {0.5f, 0.6f, 1.2f}, heading).empty();
        if (!hasRoom || !met || met->Collider != seen->Collider ||
            std::abs(start.Y - OnGround(seen->Point + away).Y) > 0.5f)
            return std::nullopt;
        wall = seen->Collider->GetSceneObject().Path();
        return RespawnPointData::AnchorData{start, heading};
    }
};

TEST_F(Walls, SoakWhatStopsABikeDeadIsACrash)
{
    World = "Varnholt";
    Start({.Bikes = {6}});
    Random random(1);
    int met = 0;
    std::string walls;
    for (const int hits = SoakOr(600, 60); met < hits;)
    {
        std::string wall;
        const auto start = BeforeAWall(random, wall);
        if (!start)
            continue;
        BikePhysics& bike = OwnBike();
        Services().Riding.LocalPlayer->Reset(start->Position, start->Rotation, "test");
        Play("pass 0.3; press Up");
        Testing::SetSpeed(bike, Speed);
        const auto isOver = [&] { return bike.IsCrashed().Value() || bike.HorizontalSpeedMetersPerSecond() < 3; };
        for (const double end = Time::Now() + 1; Time::Now() < end && !isOver(); RunFrames())
        {
        }
        met += isOver();
        if (isOver() && !bike.IsCrashed().Value())
            walls += Format("\n{0} at {1}", wall, Records::ToText(bike.Rigidbody().Position()));
        Play("release Up");
    }
    EXPECT_EQ(walls, "");
}

class FullThrottle : public Testing::Journey
{
};

TEST_F(FullThrottle, SoakWhoReversesWhenHeIsStuckNeverStandsForTenSeconds)
{
    constexpr int FastestBike = 6;
    constexpr double Patience = 3;
    World = "Varnholt";
    HasTraffic = true;
    Start({.Bikes = {FastestBike}});
    Random random(1);
    Vector3 place;
    double lastMove = Time::Now();
    const auto noteMove = [&] {
        const Vector3 now = OwnBike().Rigidbody().Position();
        if (Distance(now, place) < 1)
            return;
        place = now;
        lastMove = Time::Now();
    };
    Play("press Up");
    for (const double end = Time::Now() + SoakOr(3600, 120); Time::Now() < end;)
    {
        const char* side = random.Chance(0.5f) ? "Left" : "Right";
        Play(Format("hold {0} {1:F2}; pass {2:F2}", side, random.Range(0.0f, 0.6f), random.Range(0.2f, 0.6f)));
        // Where he has come to a stop, a mission may be on offer.
        Client().WindowManager->CloseAllWindowsImmediately();
        noteMove();
        if (Time::Now() - lastMove > Patience)
        {
            Play(Format("release Up; press {0}; hold Down 1.5; release {0}", side));
            // Already here, as he may ride into the same corner again.
            noteMove();
            Play("press Up");
        }
        ASSERT_LT(Time::Now() - lastMove, 10) << "at " << place.X << ", " << place.Z;
    }
}
}
