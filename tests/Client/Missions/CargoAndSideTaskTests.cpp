/*
 * Rides a simulated bike to check delivery cargo and the side tasks that run along with a
 * delivery. The fixture puts the player on flat ground with content of round numbers. Cargo tests
 * crash, push or drown the bike and read the cargo's health. Side task tests start one mechanism
 * by its number, ride or fire an event, and read the progress that the controller adds to the
 * model.
 */
#include "Client/Bike/BikeTest.h"
#include "Client/City/CitySpacialMap.h"
#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/Cargo/CargoTemplate.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismController.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismPointsController.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/LocalPlayer.h"
#include "Client/Player/PlayerFactories.h"
#include "Runtime/TemplatePool.h"
#include "Shared/PartsTest.h"

using namespace Game;
using Testing::BikeTest;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::SizeIs;

namespace
{
// Tasks 1 to 4 are complete, with numbers chosen so that each gain can be worked out by hand.
// Tasks 5 to 7 are faulty on purpose: one has no intervals, one names a variant that is no number,
// and one has an unknown type.
constexpr std::string_view RoundNumbers = R"({
  "missionGeneratorSettings": [{"Id": 1, "DamageModifiers": [
    {"Code": "Regular", "Coefficient": 0}, {"Code": "LongStayRegular", "Coefficient": 1},
    {"Code": "Fragile", "Coefficient": 0.5}, {"Code": "LongStayFragile", "Coefficient": 0}]}],
  "mechanisms": [
    {"Id": 1, "Type": "HEATING", "Intervals": [{"Border": 30, "Reward": 10}, {"Border": 100, "Reward": 50}], "Variants": [{"Item": "1"}]},
    {"Id": 2, "Type": "FAST_DRIVING", "Intervals": [{"Border": 100}], "Variants": [{"Item": "1"}]},
    {"Id": 3, "Type": "FLIGHT", "Intervals": [{"Border": 100}], "Variants": [{"Item": "1"}]},
    {"Id": 4, "Type": "STUNT_MAKER", "Intervals": [{"Border": 100}], "Variants": [{"Item": "1"}]},
    {"Id": 5, "Type": "DANGEROUS_DRIVING", "Variants": [{"Item": "1"}]},
    {"Id": 6, "Type": "FLIGHT", "Variants": [{"Item": "one"}]}, {"Id": 7, "Type": "JUGGLING"}],
  "mechanismHeatingVariant": [{"Id": 1, "InitialProgress": 50, "TimeIncrement": 1000, "ProgressDecrement": 10,
                               "ProgressIncrement": 40, "MaxPointDistance": 20}],
  "mechanismFastDrivingVariant": [{"Id": 1, "TimeIncrement": 100,
                                   "FastDrivingProgresses": [{"Speed": 50, "Increment": 3}, {"Speed": 30, "Increment": 1}]}]
})";

/// The own player on flat ground, at the origin and facing z.
class Carrying : public Testing::UserTest
{
protected:
    Carrying() : UserTest(RoundNumbers)
    {
        // One metre thick and centred half a metre down, so the ground's surface is at height 0.
        BikeTest::AddBox({0, -0.5f, 0}, {2000, 1, 2000});
        Load.Init({&Own}).AddTo(Uses);
        GetOn();
    }
    ~Carrying() override
    {
        // Cargo and subscriptions go before the player, whose bike may still carry the cargo.
        Uses.Clear();
        Own.Dispose();
    }

    void GetOn()
    {
        Own.SetActive(true);
        Await(FirstValue(Own.WaitUntilBikeAndCharacterReady()));
        RunSeconds(1);
    }

    BikePhysics& Bike() const { return *Own.BikePhysicsProvider().Value(); }
    // The launch takes metres per second: 36 km/h become 10.
    void SpeedUpTo(float kilometersPerHour) const { BikeTest::Launch(Bike(), kilometersPerHour / 3.6f); }

    TemplatePool& Pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
    Transform& Eye = SceneObject::Create("Eye").GetTransform();
    CitySpacialMap Map;
    CargoSystem Load{*GameData, Catalogue::Get<CargoTemplate>("settings/CargoTemplate"), &Pool};
    // Declared after all that it points to and before the player that uses it, so destruction runs
    // in the opposite order.
    PlayerFactories Factories{
        {.User = &Me(), .Content = GameData.get(), .SpacialMap = &Map, .Camera = &Eye, .CargoSystem = &Load}, &Pool};
    LocalPlayer Own{&Factories};
    DisposableGroup Uses;
};

class CargoTest : public Carrying
{
protected:
    Disposable Carry(MissionFlags flags)
    {
        return Load.ResetCargo(DeliveryMission({.Flags = flags, .PackageType = DeliveryMissionPackageTypes::Food}));
    }

    void CrashAt(float kilometersPerHour)
    {
        Own.Reset({}, {}, "");
        SpeedUpTo(kilometersPerHour);
        RunFrames(3);
        Bike().CrushBike();
    }

    void RideIntoWater()
    {
        Own.Reset({50, 0, 0}, {}, "");
        SceneObject& water = BikeTest::AddBox({50, 0, 0}, {5, 5, 5});
        water.SetLayer(Layers::Named("Water"));
        // As a trigger the box does not push the bike away, it only reports the contact.
        water.Find<Collider>()->SetTrigger(true);
        RunFrames(3);
        // Removed at once, so that a later ride to this spot starts dry.
        water.DestroyImmediate();
    }

    float Health() const { return Load.CargoCurrentHealthPercent(); }
};

TEST_F(CargoTest, AHitTakesByItsSpeedAndOnlyProtectionSavesTheCargoFromWater)
{
    const Testing::Counter hits(Load.CargoApplyDamage());
    const Testing::Counter destroyed(Load.CargoDestroyed());
    Carry(MissionFlags::Fragile).AddTo(Uses);
    CrashAt(40);
    EXPECT_NEAR(Health(), 80, 1.5f);

    // Brings the health to 40. A crash at this speed costs about 20, which would pass the
    // protected floor of 33, so the health must stop there.
    Load.ActiveCargo().Value()->ApplyDamage(Health() - 40);
    Load.SetCargoProtectionState(33);
    CrashAt(40);
    EXPECT_EQ(Health(), 33);
    RideIntoWater();
    EXPECT_EQ(Health(), 33);

    // Without protection the water destroys the cargo outright, whatever health is left.
    Load.SetCargoProtectionState(0);
    RideIntoWater();
    EXPECT_EQ(destroyed.Count, 1);
    EXPECT_EQ(hits.Count, 2);
    EXPECT_EQ(Load.ActivePackageType().Value(), DeliveryMissionPackageTypes::Unknown);
}

TEST_F(CargoTest, PushingACrateAlongCostsOnceAndStandingAgainstAWallNothing)
{
    std::vector<float> damages;
    Load.CargoApplyDamage()
        .Filter([](float damage) { return damage > 0; })
        .Subscribe([&](float damage) { damages.push_back(damage); })
        .AddTo(Uses);
    Carry(MissionFlags::None).AddTo(Uses);

    // The wall's near face is at 1.1 m, so the bike leans on it under full throttle for two
    // seconds without a hit.
    SceneObject& wall = BikeTest::AddBox({0, 1, 1.6f}, {10, 2, 1});
    BikeTest::Ride(Bike(), BikeTest::Throttle, 2);
    EXPECT_THAT(damages, IsEmpty());

    wall.DestroyImmediate();
    Own.Reset({}, {}, "");
    // This crate can be pushed, so contact is made again and again during the ride, but only the
    // first may cost anything.
    BikeTest::AddBox({0, 0.5f, 1.6f}, {3, 1, 1}).AddComponent<RigidBody>().SetMass(20);
    BikeTest::Ride(Bike(), BikeTest::Throttle, 1.5f);
    EXPECT_THAT(damages, SizeIs(1));
    // The subscription writes to a local vector, while the fixture's group outlives this body. It
    // must end here.
    Uses.Clear();
}

TEST_F(CargoTest, ItGoesOnToTheNextBikeAsItIsAndAnOldHandleLeavesTheNextCargoAlone)
{
    Disposable earlier = Carry(MissionFlags::None);
    Carry(MissionFlags::None).AddTo(Uses);
    // This handle belongs to cargo that has been replaced, so disposing of it must leave the
    // current cargo in place.
    earlier.Dispose();
    const Ref<Cargo> cargo = Load.ActiveCargo().Value();
    cargo->ApplyDamage(30);

    const Ref<PlayerBikeSkin> firstSkin = Own.Bike().Value()->BikeSkin().Value();
    Own.SetActive(false);
    // The cargo has to leave the skin before the bike is put away, or it would go with it.
    EXPECT_FALSE(cargo->GetSceneObject().IsBelow(firstSkin->GetSceneObject()));
    EXPECT_FALSE(cargo->GetSceneObject().IsActiveInScene());

    GetOn();
    EXPECT_EQ(Health(), 70);
    EXPECT_TRUE(cargo->GetSceneObject().IsActiveInScene());
    EXPECT_EQ(cargo->GetTransform().Parent(), &Own.Bike().Value()->BikeSkin().Value()->CargoContainer());
}

class SideTask : public Carrying
{
protected:
    void Start(int id, std::vector<Ref<MechanismPointView>> points = {})
    {
        Controller.Init({GameData.get(), std::move(points), &Own, NearMisses, Respect}).AddTo(Uses);
        Model = std::make_shared<MechanismModel>(GameData->Mechanisms.At(id));
        // The route runs 100 m along z from the origin. The new tracking takes the place of the
        // former one.
        Tracking = Controller.StartTracking(Model, {{}, {0, 0, 100}});
    }

    static Ref<MechanismPointView> PointAt(Vector3 position)
    {
        const auto& original = *Catalogue::Get<MechanismPointView>("templates/missions/MechanismPoint");
        MechanismPointView& point = Instantiate(original);
        point.GetTransform().SetPosition(position);
        return &point;
    }

    /// What so many seconds add.
    int Gain(float seconds) const
    {
        const int before = Model->Progress().Value();
        RunSeconds(seconds);
        return Model->Progress().Value() - before;
    }

    ReactiveCommand<> NearMisses;
    ReactiveCommand<int> Respect;
    MechanismController Controller;
    std::shared_ptr<MechanismModel> Model;
    DisposableSlot Tracking;
};

TEST_F(SideTask, TheCargoCoolsAndEachPointNearTheRouteWarmsItOnce)
{
    // The permitted distance is 20 m, measured sideways from the route's line even beyond its end.
    // This point at 20 m counts, the other at 21 m is hidden.
    const Ref<MechanismPointView> near = PointAt({20, 0, 300});
    const Ref<MechanismPointView> far = PointAt({21, 0, 50});
    // The second delivery reuses the points, so one collected in the first must appear again.
    for (int delivery = 0; delivery < 2; ++delivery)
    {
        Start(1, {near, far});
        EXPECT_EQ(Model->Progress().Value(), 50);
        // Just one cooling step of a second fits in, which takes 10 from the initial 50.
        EXPECT_EQ(Gain(1.1f), -10);
        EXPECT_FALSE(far->GetSceneObject().IsActive());
        EXPECT_EQ(near->GetSceneObject().FindChild("Look")->GetTransform().LocalScale().X, 1);

        // The first visit adds 40, the second nothing. Progress ends at 80, past the border of 30
        // but short of 100, so the reward is 10.
        for (const int expected : {40, 0})
        {
            Own.Reset({20, 0, 300}, {}, "");
            EXPECT_EQ(Gain(0.1f), expected);
            Own.Reset({}, {}, "");
            RunSeconds(0.1f);
        }
        EXPECT_FALSE(near->GetSceneObject().IsActive());
        EXPECT_EQ(Model->Reward(), 10);
    }
    Bike().CrushBike();
    EXPECT_EQ(Gain(2), 0);
    Tracking.Clear();
    EXPECT_EQ(Controller.MechanismActive().Value(), MechanismTypes::None);
}

TEST_F(SideTask, TheBandOfACollectorGrowsUntilItHoldsEnoughPointsThatCanBeReached)
{
    // Sideways the points lie 4, 20, 35, 110 and 111 m from the route. The band starts as 5 to 20
    // m, so the first is too near, and its growth ends between 110 and 111.
    const std::vector<Vector3> points{{4, 9, 0}, {-20, 0, 900}, {35, 0, 0}, {110, 0, 0}, {111, 0, 0}};
    const auto select = [&](int count, Vector3 end = {0, 0, 100}, std::vector<Vector3> walls = {}) {
        return MechanismPointsController::SelectPoints(points, {{{}, end, std::move(walls)}, 5, 20, count});
    };
    EXPECT_THAT(select(0), ElementsAre(1));
    EXPECT_THAT(select(2), ElementsAre(1, 2));
    EXPECT_THAT(select(9), ElementsAre(1, 2, 3));
    // Without a direction the plain distance counts, which puts the point at z 900 far away and
    // leaves the one at 35 m.
    EXPECT_THAT(select(1, {}), ElementsAre(2)) << "a route of no length";
    const std::vector<Vector3> walls{{-50, 0, -50}, {-50, 0, 150}, {150, 0, 150}, {150, 0, -50}};
    // The walls enclose x and z from -50 to 150, so the point at z 900 is out of reach and the
    // band must grow to the next.
    EXPECT_THAT(select(1, {0, 0, 100}, walls), ElementsAre(2));
}

TEST_F(SideTask, SpeedEarnsByItsHighestStepAndTheHintNamesTheLowest)
{
    Start(2);
    EXPECT_EQ(Controller.FillHintWithData("Above {0}, {1}"), "Above 30, {1}");
    // Progress is added every 100 ms, so each measurement holds one step. At 60 the steps for 30
    // and 50 are both passed, but they do not add up.
    for (const auto& [speed, expected] : {std::pair(15.f, 0), {36.f, 1}, {60.f, 3}})
    {
        SpeedUpTo(speed);
        EXPECT_EQ(Gain(0.1f), expected) << speed;
    }
}

TEST_F(SideTask, TheDropAfterAResetIsNoFlight)
{
    Start(3);
    Own.Reset({0, 3, 0}, {}, "");
    EXPECT_EQ(Gain(2), 0);
    Bike().Rigidbody().SetVelocity({0, 10, 0});
    // Thrown up at 10 m/s, the bike is airborne for about two seconds, so the whole second
    // measured counts as flight.
    EXPECT_NEAR(Gain(1), 10, 1);
}

TEST_F(SideTask, StuntsCountOnlyForARiderWhoStaysOn)
{
    Start(4);
    Respect.Execute(70);
    Bike().CrushBike();
    // The rider is off the bike by now, so these 5 points are ignored and the 70 stay.
    Respect.Execute(5);
    EXPECT_EQ(Model->Progress().Value(), 70);
}

TEST_F(SideTask, FaultyGameDataIsNamedAndEarnsNothing)
{
    Start(5);
    NearMisses.Execute();
    // With no intervals there is no highest border to divide by, and the share must come out as 0.
    EXPECT_EQ(Model->NormalizedProgress(), 0);
    Start(6);
    Start(7);
    EXPECT_EQ(Controller.MechanismActive().Value(), MechanismTypes::None);
    // Tasks 6 and 7 report one error each, in the order of their start; task 5 reports none.
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("side task 6"), HasSubstr("JUGGLING watcher type is not supported.")));
}
}
