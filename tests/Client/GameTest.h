#pragma once

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/ClientDependenciesAsset.h"
#include "Client/EntryPoints/ClientEntryPoint.h"
#include "Client/Loading/LoadingScreen.h"
#include "Engine/Scene/Scene.h"
#include "LocalRealm/Realm.h"
#include "LocalRealm/Rules/PreparedPlayer.h"
#include "Support/EngineTest.h"
#include "WebContent/WebContentStorage.h"

namespace Testing
{
/// The whole game from its boot scene, against a realm in memory.
class GameTest : public EngineTest
{
public:
    static LocalRealm::RealmOptions RealmWithGameData()
    {
        // Past the tutorial.
        return {.ContentFolder = Game::WebContentConsts::EmbeddedContentFolderPath(),
                .PrepareNewPlayer = [](auto& player) { LocalRealm::PreparedPlayer().ApplyTo(player); }};
    }

    static const Game::ClientServices& Client() { return Game::ClientDependenciesAsset::Instance(); }

    /// Throws if no scene has one.
    template <class T>
    static T& The()
    {
        return *Engine::Ref<T>(Engine::Scene::FindAnywhere<T>(Engine::Inactive::Include));
    }

    /// Where the games that start from now on ride.
    std::string World = "Village";

    /// Begins a run of the game; `Loop::Reset` ends it.
    void Boot()
    {
        Boot([this] { return TheRealm.value().AuthUrl(); });
    }

    void Boot(std::function<std::string()> authUrl) { BootInto(World, std::move(authUrl)); }

    static void BootInto(const std::string& world, std::function<std::string()> authUrl)
    {
        Game::BuildInfoSettings::LoadInstance()->World = world;
        Game::BuildInfoSettings::LoadInstance()->StartLocalRealm = std::move(authUrl);
        Engine::Scene::LoadNow("Boot").Activate();
    }

    [[nodiscard]] static bool ReachesTheWorld()
    {
        return RunUntil([] { return The<Game::LoadingScreen>().CurrentStep() == Game::LoadingStep::Loaded; });
    }

    /// The message of the status window, once it is shown.
    static std::string AwaitStatusMessage()
    {
        const Game::AuthStatusWindow& window = The<Game::AuthStatusWindow>();
        EXPECT_TRUE(RunUntil([&] { return window.IsShown(); }));
        return window.Texts().Value().Message;
    }

    static void Restart() { The<Game::ClientEntryPoint>().Restarter().RestartGame(false); }

    std::optional<LocalRealm::Realm> TheRealm;

protected:
    explicit GameTest(const std::optional<LocalRealm::RealmOptions>& realm = RealmWithGameData()) : TheRealm(realm) {}
};
}
