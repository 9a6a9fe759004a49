/*
 * Rides the bike through the running game by scripted keys and then checks the scene after knocks,
 * crashes, respawns, nitro and jumps. The tests set up a situation, let Play run steps written as
 * text, let WaitUntil hold on until a condition comes true, and read the outcome from OwnBike() or
 * the riding services. World has to be chosen and the game started before either of those is
 * touched, since both belong to the running world. Reasons fills up once StartAndListen has
 * subscribed.
 */
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/City/CitySpots.h"
#include "Client/Environment/ActivateOnCollision.h"
#include "Client/Nitro/NitroVfxController.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Terrain/Terrain.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/ObjectName.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using testing::ElementsAre;

namespace
{
class Riding : public Testing::Journey
{
public:
    static RidingServices& Systems() { return Services().Riding; }

protected:
    Riding() { World = "Village"; }

    // Subscribes after Start, because LocalPlayer comes from the services of the running world.
    // Listening is declared below Reasons and so is destroyed first, while the vector its callback
    // writes to still exists.
    void StartAndListen()
    {
        Start();
        Listening =
            Systems().LocalPlayer->Respawned().Subscribe([this](const std::string& why) { Reasons.push_back(why); });
    }

    // The ray starts one unit above the place and is 1.5 long, so it finds ground down to 0.5
    // below it. The own bike is ignored, or it could be hit before the road. With no hit the
    // answer is false.
    static bool IsRoadUnder(Vector3 place)
    {
        const auto ground =
            Physics::CastRay({place + Vector3::Up, Vector3::Down}, 1.5f, {.Ignored = &OwnBike().Rigidbody()});
        return ground && ground->Collider->GetSceneObject().Layer() == Layers::Named("Road");
    }

    // One probe under the bike would also pass when it stands across the road. The second, 8
    // ahead, demands that it faces along it.
    static bool StandsAlongARoad()
    {
        const Transform& bike = OwnBike().Rigidbody().GetTransform();
        return IsRoadUnder(bike.Position()) && IsRoadUnder(bike.Position() + bike.Forward() * 8);
    }

    std::vector<std::string> Reasons;
    DisposableSlot Listening;
};

int BurningBikes()
{
    const auto bikes = Scene::FindAllAnywhere<NitroVfxController>();
    return static_cast<int>(std::ranges::count_if(bikes, [](const auto& bike) { return bike->IsBurning(); }));
}

TEST_F(Riding, ALooseThingIsKnockedOverAndDoesNotStopTheRider)
{
    Start();
    // The Ref can be asked after its object has gone and then tests false, which the last line
    // relies on.
    const Ref<Transform> prop = &Scene::FindAllAnywhere<ActivateOnCollision>().at(0)->GetTransform();
    // Starts 15 behind the prop in its own space and turned the same way, so Up alone leads
    // straight into it.
    Systems().LocalPlayer->Reset(prop->PointToWorld({0, 0.1f, -15}), prop->Rotation(), "test");
    Play("press Up");
    // The Y of the up vector is the cosine of the lean: below 0.7 means tipped by more than about
    // 45 degrees.
    WaitUntil("it lies", [&] { return prop->Up().Y < 0.7f; }, 5);
    Play("shot fallen.png");
    EXPECT_FALSE(OwnBike().IsCrashed().Value());
    Play("release Up; pass 5");
    EXPECT_FALSE(prop);
}

TEST_F(Riding, AWindowThatTakesTheKeysStopsTheBike)
{
    Start();
    const std::pair<const char*, const char*> windows[] = {
        {"tap M", "MapWindow"}, {"tap Enter", "ChatWindow"}, {"tap Escape", "Resume"}};
    for (const auto& [open, window] : windows)
    {
        // The first round becomes 'put at Start; hold Up 3; tap M; wait MapWindow'. The place is
        // taken once the window is there, so the way ridden before does not count.
        Play(Format("put at Start; hold Up 3; {0}; wait {1}", open, window));
        const Vector3 place = OwnBike().Rigidbody().Position();
        Play(Format("pass 3; shot {0}.png; tap Escape; wait no {0}", window));
        EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), place), 1) << window;
    }
    EXPECT_FALSE(OwnBike().IsCrashed().Value());

    // A window opened in mid-air, with the throttle released, must let the bike land and come to
    // rest without a crash.
    Play("put at HoopJump/Approach; press Up");
    WaitUntil("it jumps", IsInJump);
    Play("release Up; tap M; wait MapWindow; pass 5; tap M; wait no MapWindow; expect Speedometer/Speed/'0'");
    EXPECT_FALSE(OwnBike().IsCrashed().Value());
}

TEST_F(Riding, WhoStandsAtFullThrottleIsToldOnceHowToGetFree)
{
    Start();
    Play("put at -60 0.3 -3; press Up; wait 'Stuck? S reverses*' within 12; shot stuck.png; wait no 'Stuck?*'");
    // Up is still held during these 6, so the hint staying away shows that it is not repeated.
    Play("pass 6; expect no 'Stuck?*'; release Up");
}

TEST_F(Riding, ACrashWaterAndTheMenuPutTheBikeBackOnTheRoad)
{
    StartAndListen();
    Play("press Up; pass 5; press Right");
    WaitUntil("it has crashed", [] { return OwnBike().IsCrashed().Value(); });
    Play("release Up; release Right; pass 0.5; shot crash.png");
    EXPECT_FALSE(Systems().LocalPlayer->Character().Value()->IsOnBike().Value());
    Play("pass 2; shot back.png");
    EXPECT_TRUE(Systems().LocalPlayer->Character().Value()->IsOnBike().Value());
    EXPECT_TRUE(StandsAlongARoad());

    OwnBike().ResetState(The<CitySpots>().Spots.At("Pond").Position.WithY(-7), {});
    WaitUntil("the water has sent it back", [&] { return Reasons.size() == 2; }, 3);
    Play("expect Veil; pass 0.3; shot water.png; expect '*swim*'; wait no Veil");
    EXPECT_TRUE(StandsAlongARoad());

    Play("click MenuButton; click ResetBike; wait ResetCounter/'2'; shot countdown.png; pass 2.5; expect no "
         "ResetCounter/'1'");
    EXPECT_THAT(Reasons, ElementsAre("bike_crashed", "restricted_area_reached", "respawn_button_pressed"));
}

TEST_F(Riding, NoRespawnStandsTheBikeInAHouseOrTheGround)
{
    for (const char* world : {"Village", "Varnholt"})
    {
        World = world;
        Start();
        // Starts from the first point with no size; a box begun at the origin would take that in
        // as well.
        Bounds reach{Systems().Respawner.RespawnPointsData().front().Position(), {}};
        for (const RespawnPointData& point : Systems().Respawner.RespawnPointsData())
            reach.Encapsulate(point.Position());
        const RigidBody& bike = OwnBike().Rigidbody();
        const CastFilter solid{LayerMask::FromStored({"Default", "Terrain", "Road", "Building", "Ramp"}), false, &bike};
        // A fixed seed draws the same 1000 places in each run, so a failure can be repeated.
        Random random(1);
        for (int respawn = 0; respawn < 1000; ++respawn)
        {
            const Vector3 crash{random.Range(reach.Min().X, reach.Max().X), 0,
                                random.Range(reach.Min().Z, reach.Max().Z)};
            Systems().Respawner.RespawnToClosestRoad("", crash);
            const Vector3 middle = bike.Position() + Vector3::Up;
            ASSERT_TRUE(Physics::OverlapBox(middle, {0.4f, 0.7f, 1.1f}, bike.Rotation(), solid).empty())
                << world << Records::ToText(middle);
            // The ray starts 1 above the bike, so a distance of 1 means ground exactly at its
            // position; 0.85 to 1.15 passes.
            ASSERT_NEAR(Physics::CastRay({middle, Vector3::Down}, 2, solid).value_or(CastHit()).Distance, 1, 0.15f)
                << world << Records::ToText(middle);
        }
    }
}

TEST_F(Riding, NitroBurnsIsSeenByAnotherAndIsStored)
{
    Start();
    Testing::SecondGame& other = Join();
    const Camera& eye = *The<WorldCamera>().GetCamera();
    // Asks the services anew at each call, so it stays usable after the restarts below; eye is not
    // read after them.
    const auto fuel = [] { return Systems().Nitro.CurrentFuel().Value(); };
    const int full = fuel();
    other.Play("press Left; hold Up 1.2; release Left; hold Down 0.3");
    Play("pass 1; press Up; pass 1.3");
    const float narrow = eye.FieldOfView;
    Play("press Nitro; pass 0.4; shot start.png");
    EXPECT_EQ(other.Ask([] { return BurningBikes(); }), 1);
    other.Play("pass 0.6; shot seen.png");
    Play("pass 0.6; shot nitro.png");
    EXPECT_GT(eye.FieldOfView, narrow + 20);
    EXPECT_GT(OwnBike().RoundedSpeedKilometersPerHour(), 60);
    Play("release Nitro; release Up; hold Down 1");
    EXPECT_EQ(other.Ask([] { return BurningBikes(); }), 0);

    const int left = fuel();
    EXPECT_NEAR(left, full - 32, 2);
    Play("tap G; click Return; wait GarageMainWindow; pass 1");
    // Ends the game without the orderly Quit used further down, so the fuel must have been stored
    // by then, on entering the garage.
    Kill();
    Start();
    EXPECT_EQ(fuel(), left) << "it was stored at the garage's door";

    Play("hold Nitro 0.55");
    Quit();
    Start();
    EXPECT_EQ(fuel(), left - 10);
}

TEST_F(Riding, AJumpSlowsDownAndLandsAtItsSpeed)
{
    StartAndListen();
    const Transform& ramp = ObjectName("BigRamp").FindAll().at(0)->GetTransform();
    OwnBike().ResetState(ramp.Position() - ramp.Forward() * 45, ramp.Rotation());
    Play("pass 0.5; press Up");
    // Height is asked for too, since the wheels may leave the ground on a mere bump before the
    // ramp.
    WaitUntil("it is high in the air", [&] {
        return !OwnBike().IsAnyWheelGrounded().Value() && OwnBike().Rigidbody().Position().Y > ramp.Position().Y + 2;
    });
    const float speed = OwnBike().HorizontalSpeedMetersPerSecond();
    Play("release Up; shot off.png; pass 0.8; shot air.png");
    // With 20 at take-off, 9.9 to 10.1 is accepted here in the air and 19.5 to 20.5 after landing.
    EXPECT_NEAR(OwnBike().HorizontalSpeedMetersPerSecond(), speed / 2, 0.1f);
    WaitUntil("it has landed", [] { return OwnBike().IsAnyWheelGrounded().Value(); });
    EXPECT_NEAR(OwnBike().HorizontalSpeedMetersPerSecond(), speed, 0.5f);
    Play("pass 0.12; shot landing.png");
    EXPECT_FALSE(OwnBike().IsCrashed().Value());
}
}
