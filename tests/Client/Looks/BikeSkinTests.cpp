/*
 * Checks the visible parts of a bike skin: smoke, sparks, dust, lights, paint, flag, emoticon and
 * garage slots. A test sets readings or raises collision events on the staged bike, runs frames so
 * that the skin can react, and then inspects emitters and visuals found by their path in the
 * template. Skins are disposed and initialised again in places, because a used skin has to start
 * over as if it were new. Where two skins exist, they share one bike but must not share their
 * looks.
 */
#include "Client/Looks/LooksTest.h"
#include "Client/Player/Bike/Skin/BikeFlagView.h"
#include "Client/Player/Bike/Skin/BikeLights.h"
#include "Client/Player/Bike/Skin/EmoticonMesh.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkinCustomization.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "WebContent/TestContent.h"

namespace Testing
{
namespace
{
using BikeSkinTest = LooksTest;

// Builds a collision with a single contact; the skin picks the side that sparks from where this
// point lies.
BikeCollision TouchAt(Vector3 point)
{
    return {.Collision = Contact{.PointStorage = {ContactPoint{point}}, .PointCount = 1}};
}

TEST_F(BikeSkinTest, SmokeFadesWithSpeedAndIsWholeAfterTenUses)
{
    PlayerBikeSkin& skin = AddBikeSkin();
    const auto& smoke = Part<ParticleEmitter>(skin, "Root/Smoke/Puffs");
    const auto& sparks = Part<ParticleEmitter>(skin, "Damage/Right");
    const float smokeRate = smoke.RateOverTime;
    Bike.SetSpeed(90);
    // Repeating the whole cycle on one skin shows up state that Dispose or Init leaves behind,
    // such as a rate that starts lower on each use.
    for (int use = 0; use < 10; ++use)
    {
        RunSeconds(0.3f);
        // Half the rate is left after 0.3 seconds, so 0.4 seconds more is ample for the smoke to
        // reach zero.
        EXPECT_NEAR(smoke.RateOverTime, smokeRate / 2, 0.6f);
        RunSeconds(0.4f);
        EXPECT_EQ(smoke.RateOverTime, 0);
        Bike._mainColliderCollisionStay.Execute(TouchAt({0.3f, 0.7f, 0}));
        RunFrames();
        EXPECT_GT(sparks.RateOverTime, 100);

        skin.Dispose();
        EXPECT_FALSE(smoke.IsRunning() || sparks.IsRunning());
        skin.Init({NetworkType::Local, &Bike}).AddTo(Skins);
        // The rate was faded to 0 above, so Init has to restore the template's value before a
        // frame runs.
        EXPECT_EQ(smoke.RateOverTime, smokeRate);
    }
}

TEST_F(BikeSkinTest, SparksFlyWhereTheBikeTouchesAndEndWithTheContact)
{
    const PlayerBikeSkin& skin = AddBikeSkin();
    // Gives the sides that spark, joined in the order of the list, so front and bottom together
    // read "FrontBottom". A few frames run first to let the skin take up the events. An emitter
    // counts only if it is emitting and has a burst or a rate to emit.
    const auto sparking = [&] {
        RunFrames(3);
        std::string sides;
        for (const std::string side : {"Left", "Right", "Front", "Bottom"})
            if (const auto& sparks = Part<ParticleEmitter>(skin, "Damage/" + side);
                sparks.IsEmitting() && (sparks.Burst > 0 || sparks.RateOverTime > 0))
                sides += side;
        return sides;
    };
    Bike.SetSpeed(50);
    // The point is both low and far forward, so one hit lights two sides.
    Bike._onCollision.Execute(TouchAt({0, -0.1f, 1}));
    EXPECT_EQ(sparking(), "FrontBottom");
    // Sparks of a single hit have to die out by themselves, as no exit event follows.
    RunSeconds(1);
    Bike._mainColliderCollisionStay.Execute(TouchAt({-0.3f, 0.7f, 0}));
    EXPECT_EQ(sparking(), "Left");
    // The contact goes on and ends before the next frame, and the exit has to win over the touch.
    Bike._mainColliderCollisionStay.Execute(TouchAt({-0.3f, 0.7f, 0}));
    Bike._collisionExit.Execute({});
    EXPECT_EQ(sparking(), "");
}

TEST_F(BikeSkinTest, DustRisesOnlyBehindATyreThatRollsForwardsOnItsGround)
{
    PlayerBikeSkin& skin = AddBikeSkin(NetworkType::Remote);
    const auto& dust = Part<ParticleEmitter>(skin, "Grounds/Sand");
    EXPECT_FALSE(Part<ParticleEmitter>(skin, "Root/Smoke/Puffs").IsRunning());
    using enum GroundPhysicMaterial;
    // Each row gives the ground, the speed, the lift angle and whether the Sand emitter works. A
    // positive lift raises the rear wheel and stops the dust, while a negative one raises the
    // front and leaves the rear tyre on the sand.
    const std::tuple<GroundPhysicMaterial, float, float, bool> cases[] = {{Sand, 30, 0, true},  {Road, 30, 0, false},
                                                                          {Sand, 0, 0, false},  {Sand, -10, 0, false},
                                                                          {Sand, 30, 5, false}, {Sand, 30, -20, true}};
    for (const auto& [ground, speed, lift, isDusty] : cases)
    {
        Bike.SetPhysicGround(ground);
        Bike.SetSpeed(speed);
        Bike._wheeleeVisualAngle = lift;
        RunFrames();
        EXPECT_EQ(dust.IsEmitting(), isDusty) << speed << " km/h, lift " << lift;
    }

    // The last row left the bike rolling on sand, so dust is still rising here. A drift level of 2
    // triples the rate.
    const float rate = dust.RateOverDistance;
    Bike._isDrifting.SetValue(2);
    RunFrames();
    EXPECT_EQ(dust.RateOverDistance, 3 * rate);
    skin.Dispose();
    RunFrames();
    EXPECT_FALSE(dust.IsEmitting());
}

TEST_F(BikeSkinTest, TheRearLightShowsBrakingOnItsOwnBikeOnly)
{
    const PlayerBikeSkin& own = AddBikeSkin();
    const PlayerBikeSkin& other = AddBikeSkin(NetworkType::Remote);
    const auto& light = Part<RearLightFx>(own, "Root/RearLight");
    Transform& camera = SceneObject::Create("Camera").GetTransform();
    camera.SetPosition({0, 1, -4});
    // Each row gives the speed, the brake, the expected size and the expected brightness. The
    // light grows only when braking on the move; braking at a standstill gives full brightness at
    // the small size.
    const std::tuple<float, bool, float, float> cases[] = {{40, true, light.MaxSize, 1},
                                                           {40, false, light.MinSize, light.MaxValueBrightnessMove},
                                                           {0, true, light.MinSize, 1}};
    for (const auto& [speed, isBraking, size, brightness] : cases)
    {
        Bike.SetSpeed(speed);
        Bike._isBraking.SetValue(isBraking);
        own.GetBikeLights()->UpdateLocalBikeLightsInCity(camera, Bike);
        // The other skin is updated last and as not braking, so a state shared between the two
        // would spoil the checks on the own light.
        other.GetBikeLights()->UpdateRemoteAndGarageBikeLights(camera, false, 10);
        EXPECT_EQ(light.GetTransform().LocalScale().X, size);
        // Alpha runs against brightness: full brightness is alpha 0.
        EXPECT_NEAR(light.Alpha(), 1 - brightness, 1e-4f);
    }
    EXPECT_EQ(Part<HeadLightFx>(own, "Root/HeadLight").Alpha(), 1);
}

TEST_F(BikeSkinTest, PaintAndFlagFollowKnownIdsAndIgnoreOthers)
{
    PlayerBikeSkin& skin = AddBikeSkin();
    const PlayerBikeSkin& other = AddBikeSkin();
    const PlayerBikeSkinCustomization looks(&ShippedContent(), 2);
    looks.AskSetFrontBikePartsColor(0, skin);
    looks.AskSetRearBikePartsColor(4, skin);
    // An unknown id is ignored, so the colour of id 4 set on the line before has to remain.
    looks.AskSetRearBikePartsColor(999, skin);
    for (const char* part : {"Root", "Root/Far"})
    {
        EXPECT_EQ(Part<Visual>(skin, part).Properties.GetColor("_front_part"), Color::Parse("#F6C21C"));
        EXPECT_EQ(Part<Visual>(skin, part).Properties.GetColor("_rear_part"), Color::Parse("#1F6FD0"));
        // The colours belong to one bike's visuals; painting the first skin must not repaint the
        // second, which was made from the same template.
        EXPECT_EQ(Part<Visual>(other, part).Properties.GetColor("_rear_part"), Color::Parse("#D7322B"));
    }

    looks.EnableAndSetBikeFlag(3, skin);
    looks.EnableAndSetBikeFlag(999, skin);
    // The flag has to hold on to its picture itself, or this release would take it away.
    Catalogue::ReleaseUnused();
    EXPECT_TRUE(skin.Flag()->IsFlown() && skin.Flag()->Picture());
    EXPECT_EQ(skin.Flag()->Picture(), Catalogue::Get<Sprite>("icons/flags/Anchor"));
    // NoFlagId takes the flag down, unlike the unknown 999, which left the Anchor flag flying.
    looks.EnableAndSetBikeFlag(PlayerBikeSkinCustomization::NoFlagId, skin);
    EXPECT_FALSE(skin.Flag()->IsFlown());
}

TEST_F(BikeSkinTest, AnEmoticonIsReplacedByTheNextAndNeverOutlivesItsOwner)
{
    PlayerBikeSkin& skin = AddBikeSkin();
    EmoticonMesh& emoticon = *skin.GetEmoticonMesh();
    emoticon.Show("icons/Heart");
    // The heart starts at 0 and the star at 2 seconds. At 4 seconds the star still shows, although
    // the heart's time has run out, and at 5.2 it is gone. A timer left over from the heart would
    // have hidden the star early.
    RunSeconds(2);
    emoticon.Show("icons/Star");
    RunSeconds(2);
    EXPECT_TRUE(emoticon.IsShowing());
    RunSeconds(1.2f);
    EXPECT_FALSE(emoticon.IsShowing());

    emoticon.Show("icons/Heart");
    // Disposing in the middle of a show has to end it, or the next user of the skin would inherit
    // the heart.
    skin.Dispose();
    RunFrames(3);
    EXPECT_FALSE(emoticon.IsShowing());
}

TEST_F(BikeSkinTest, TheGaragePointsAtOneSlotAndCelebratesThere)
{
    PlayerBikeLobbySkin& skin = AddBikeSkin(NetworkType::Garage);
    const auto& brakes = Part<Visual>(skin, "Root/Slots/brakes");
    const SceneObject& anchor = *brakes.GetSceneObject().FindChild("Anchor");
    int steps = 0;
    // Both calls complete at once for this slot, since no frame runs before the count is checked.
    skin.SelectSlot("wings").Concat(skin.UpgradeSlot()).Subscribe([&] { ++steps; }).AddTo(Skins);
    EXPECT_EQ(steps, 2);

    std::ignore = skin.SelectSlot("engine");
    // The new selection takes over from the engine slot at once. It signals only when its pointing
    // is over, between 0.2 and 0.7 seconds from now, which makes the third step.
    skin.SelectSlot("brakes").Subscribe([&] { ++steps; }).AddTo(Skins);
    RunSeconds(0.2f);
    EXPECT_FALSE(Part<Visual>(skin, "Root/Slots/engine").IsRunning());
    EXPECT_TRUE(brakes.IsRunning());
    EXPECT_GT(brakes.Properties.GetFloat("_To_White"), 0.5f);
    RunSeconds(0.5f);
    EXPECT_EQ(steps, 3);

    // The upgrade still celebrates at the brakes, so the place of the last selected slot outlives
    // the deselection.
    std::ignore = skin.DeselectSlots();
    std::ignore = skin.UpgradeSlot();
    RunFrames();
    // The burst is added as the last child of the skin. The Ref turns empty once the object is
    // destroyed, which the last check relies on.
    const Ref<ParticleEmitter> burst = skin.GetSceneObject().Children().back()->Find<ParticleEmitter>();
    EXPECT_GT(burst->ParticleCount(), 0);
    EXPECT_THAT(burst->GetTransform().Position(), IsNear(anchor.GetTransform().Position()));
    RunSeconds(1.1f);
    EXPECT_FALSE(burst);
}

TEST_F(BikeSkinTest, EveryBikeIsCheapFromAfar)
{
    // The limit applies to the mesh under Root/Far, and a failure names the bike by its id.
    for (const WebContent::Bikes& bike : ShippedContent().Bikes)
        EXPECT_LT(Part<MeshVisual>(AddBikeSkin(NetworkType::Remote, bike.Title), "Root/Far").Mesh->TriangleCount(),
                  1500)
            << bike.Id;
}
}
}
