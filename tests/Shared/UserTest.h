#pragma once

#include "Engine/Tasks/Waits.h"
#include "LocalRealm/RealmTest.h"
#include "LocalRealm/Rules/GameRules.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"
#include "WebContent/TestContent.h"

#include <atomic>

namespace Testing
{
/// A server clock that stands until the test moves it.
struct TestServerTime : Game::IServerTimeSystem
{
    int64_t GetTimeSec() const override { return Now; }

    /// At first 08:00 UTC on 15 January 2027.
    std::atomic<int64_t> Now = 1'800'000'000;
};

/// A new player who is signed in to a realm in this process, with the state loaded and bound as start-up leaves it:
///
///     EXPECT_TRUE(Await(Me().Bikes().BuyBike(2)).Succeeded());
class UserTest : public RealmTest
{
public:
    struct Player
    {
        std::unique_ptr<Game::NakamaClient> Client;
        Game::RpcIdProvider RpcIds;
        Game::UserDiffHandler Front{*Client, RpcIds};
        std::unique_ptr<Game::User> State;
    };

    /// Both sides use the shipped game data, with the tables replaced that `contentJson` names.
    explicit UserTest(std::string_view contentJson = "{}", Game::IAdvertSystem* adverts = nullptr)
        : GameData(ContentWith(contentJson)), _adverts(adverts)
    {
        Restart();
    }

    /// The realm reads the clock on its own thread.
    ~UserTest() override
    {
        ThePlayer.reset();
        TheRealm.reset();
    }

    Game::User& Me() const { return *ThePlayer->State; }
    Game::UserDiffHandler& Front() const { return ThePlayer->Front; }

    /// What its front raises is gathered in `ClientErrors` too.
    std::unique_ptr<Player> Join(std::string deviceId = "the-first-device")
    {
        auto player = std::make_unique<Player>(MakeClient(std::move(deviceId)));
        const Game::MetaSession session = SignIn(*player->Client);
        std::ignore = player->Front.ErrorOccured().Subscribe(
            [this](const Game::ClientError& error) { ClientErrors.push_back(error); });
        player->State = std::make_unique<Game::User>(session.UserId, player->Front, *GameData, _adverts, ServerTime);
        Await(player->State->Initialize());
        player->State->ProfileSettings().InitAfterServerLogic(session.Username);
        player->Front.InjectUser(*player->State);
        player->RpcIds.InjectUser([user = player->State.get()] { return user->ConfirmedRpcId(); });
        player->Client->InjectRpcIdProvider([ids = &player->RpcIds] { return ids->GetCurrentRpcId(); });
        return player;
    }

    /// Starts realm and client anew. The players are still there if `options` names a database.
    void Restart(LocalRealm::RealmOptions options = {})
    {
        ThePlayer.reset();
        options.Clock = [this] { return ServerTime.GetTimeSec(); };
        TheRealm.emplace(options);
        TheRealm->Meta().EditRules(
            [&](LocalRealm::CallTable& calls) { LocalRealm::AddGameRules(calls, GameData, options.AllowsCheats); });
        ThePlayer = Join();
    }

    /// Replaces a stored section, given as JSON, and waits until the client has it too.
    void SetSection(std::string key, std::string_view json)
    {
        const auto applied = Engine::FirstValue(Front().OnAfterApplyDiff());
        TheRealm->Meta().Update(Me().UserId(), [&](LocalRealm::PlayerTransaction& player) {
            player.WriteJson(key, Engine::Json::Parse(json));
        });
        Await(applied);
    }

    std::shared_ptr<const Game::Content> GameData;
    TestServerTime ServerTime;
    std::unique_ptr<Player> ThePlayer;

private:
    Game::IAdvertSystem* _adverts;
};
}
