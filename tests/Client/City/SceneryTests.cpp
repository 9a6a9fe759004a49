/*
 * Holds the generated city models to what the rest of the game relies on. Houses found through the
 * catalogue must cost fewer triangles far away and have a collider as wide as their visible shape.
 * A movable model must be drawn where it is now, and impossible building descriptions must be
 * refused on loading.
 */
#include "Client/City/Scenery/Scenery.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

using namespace Game;

namespace
{
using SceneryTest = Testing::EngineTest;

TEST_F(SceneryTest, EveryHouseOfTheCityGetsCheaperWithDistanceAndIsSolidWhereItIsSeen)
{
    for (const std::string theme : {"Oldtown", "Harbour", "Marina"})
    {
        int houses = 0;
        for (const std::string& address : Catalogue::Addresses())
        {
            if (!address.starts_with("ZeltResources/ZeltTheme" + theme + "/" + theme + "Buildings/"))
                continue;
            SCOPED_TRACE(address);
            ++houses;
            const Ref<SceneObject> house = Catalogue::Get<SceneObject>(address);
            // The cast to a reference throws if the mesh is of another type, which fails the test;
            // the trace above then names the address.
            const auto& scenery = dynamic_cast<const Scenery&>(*house->Find<MeshVisual>()->Mesh);
            const auto cost = [&](Nearness nearness) { return scenery.Level(nearness).TriangleCount(); };
            // Near and middle may cost the same, but the far level has to be strictly cheaper than
            // the middle one.
            EXPECT_GE(cost(Nearness::Near), cost(Nearness::Middle));
            EXPECT_GT(cost(Nearness::Middle), cost(Nearness::Far));

            // Rows are laid out by what is seen and closed by what is solid: a bike must fit through no difference.
            const BoxCollider& walls = *house->Find<BoxCollider>();
            // Both tolerances together let one edge be off by 1 at most: a width 1 too large with
            // a centre 0.5 aside leaves the other edge exact.
            EXPECT_NEAR(walls.Size().X, scenery.GetBounds().Size.X, 1);
            EXPECT_NEAR(walls.Center().X, scenery.GetBounds().Center.X, 0.5f);
        }
        // Without this, a changed address prefix would match nothing and the loop would pass
        // unnoticed.
        EXPECT_GE(houses, 10) << theme;
    }
}

TEST_F(SceneryTest, IsShownWhereItWasKnockedTo)
{
    const Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
    auto& buoy = SceneObject::Create("Buoy").AddComponent<SceneryVisual>();
    const Ref<SceneObject> model = Catalogue::Get<SceneObject>("ZeltResources/ZeltThemeHarbour/HarbourClutter/Buoy");
    buoy.Mesh = model->Find<MeshVisual>()->Mesh;
    DrawList list;
    // After some moves it no longer counts as standing.
    for (const float ahead : {-30, 20, 25, -20, 30, -30, 20, 25, -20, 30, -30, 20})
    {
        // The eye stays at the origin, so a positive value is in view and a negative one behind
        // it. The sequence holds moves within the view as well as across its edge, so bounds kept
        // from an earlier place would give a wrong count.
        buoy.GetTransform().SetPosition({0, 0, ahead});
        list.Build(eye, {.ShadowMapSize = 0});
        EXPECT_EQ(list.Instances().size(), ahead > 0 ? 1u : 0u) << ahead;
    }
}

TEST_F(SceneryTest, RefusesWhatItCannotBuild)
{
    // Every wing spoils one value and leaves the others at their defaults: no width, no storeys,
    // no bay, and a sign with a letter outside ASCII. Each gets its own Scenery, so one refusal
    // cannot hide another.
    for (const Wing& wing : {Wing{.Size = {0, 10}}, Wing{.Storeys = 0}, Wing{.Bay = 0}, Wing{.Sign = "Café"}})
    {
        Scenery scenery;
        scenery.Wings = {wing};
        EXPECT_THROW(scenery.OnLoaded(), std::invalid_argument);
    }
}
}
