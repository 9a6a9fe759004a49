/*
 * A scene loader is driven with tiny scenes written as assets, to check the order of loading. The
 * client scene asks for a world and finishes it within its own Init, and the fixture waits for
 * that world to appear. The tests then look at what the world was given, or start further worlds
 * over it.
 */
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Scenes/ScenesLoader.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Scene.h"
#include "Support/EngineTest.h"

using namespace Game;
using namespace testing;

namespace
{
/// A start whose servers take no time at all.
class HastyClient final : public InitializableComponent<ClientInitializationSceneParams>
{
    GAME_COMPONENT(HastyClient, ClientInitializationSceneParams)

    void Init() override
    {
        // Start and finish follow in one call, so nothing the world needs may rely on time passing
        // between them.
        InputParams().ScenesLoader->StartWorldLoading("Bare");
        InputParams().ScenesLoader->FinishWorldLoading({});
    }
};
// The scene files name their components by type, so the type must be described for them to be
// created.
DESCRIBE_TYPE(HastyClient, Component);

class BareWorld final : public InitializableComponent<WorldEntryPointParams>
{
    GAME_COMPONENT(BareWorld, WorldEntryPointParams)

    bool HasGarage() const { return InputParams().GarageRoom != nullptr; }
};
DESCRIBE_TYPE(BareWorld, Component);

struct ScenesLoaderTest : Testing::EngineTest
{
    ScenesLoaderTest()
    {
        WriteAsset("scenes/ClientInitializationScene.json",
                   R"({"Objects": [{"Components": [{"Type": "HastyClient"}]}]})");
        // A std::string, since a literal cannot be joined to a plain character pointer.
        for (const std::string name : {"Bare", "Track"})
            WriteAsset("scenes/" + name + ".json", R"({"Objects": [{"Components": [{"Type": "BareWorld"}]}]})");
        Loader.emplace(&Instantiate(*Catalogue::Get<LoadingScreen>("templates/LoadingScreen")));
        Loader->LoadClient({.ScenesLoader = &*Loader});
        EXPECT_TRUE(RunUntil([] { return Scene::FindAnywhere<BareWorld>() != nullptr; }));
    }

    // Optional because the loading screen can be instantiated only in the constructor's body. The
    // client scene holds a pointer to the value inside, so it must stay in place.
    std::optional<ScenesLoader> Loader;
};

TEST_F(ScenesLoaderTest, TheFastestStartStillGivesItsWorldTheGarage)
{
    const BareWorld* world = Scene::FindAnywhere<BareWorld>();
    // An EXPECT in the constructor does not stop the test, so the pointer is checked first.
    EXPECT_TRUE(world && world->HasGarage());
}

TEST_F(ScenesLoaderTest, AnotherWorldReplacesThePresentOneAndOneThatIsStillLoading)
{
    Await(Loader->StartWorldLoading("Bare"));
    // A loaded world is not yet the current one: the name stays empty until FinishWorldLoading.
    EXPECT_EQ(Loader->CurrentWorldSceneName(), "");
    Loader->StartWorldLoading("Bare");
    // Overtakes the load of "Bare" before it is finished. The finish must then apply to "Track",
    // and no scene named "Bare" may remain, whether from the fixture or from here.
    Loader->StartWorldLoading("Track");
    Await(Loader->FinishWorldLoading({}));

    EXPECT_EQ(Loader->CurrentWorldSceneName(), "Track");
    EXPECT_FALSE(Scene::Find("Bare"));
}
}
