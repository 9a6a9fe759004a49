#pragma once

#include "LocalRealm/Realm.h"
#include "MetaNetwork/NakamaClient.h"
#include "MetaNetwork/NakamaServer.h"
#include "Support/EngineTest.h"

namespace Testing
{
/// A realm in this process, on a free port and in memory, and clients for it.
class RealmTest : public EngineTest
{
public:
    /// A client that has not signed in. What it raises is gathered in `ClientErrors`.
    std::unique_ptr<Game::NakamaClient> MakeClient(std::string deviceId = "the-first-device")
    {
        auto server = std::make_unique<Game::NakamaServer>(TheRealm->AuthUrl(), TheRealm->Meta().ServerKey());
        auto client = std::make_unique<Game::NakamaClient>(Game::MetaLinkSettings(), deviceId, std::move(server));
        std::ignore =
            client->ErrorOccured().Subscribe([this](const Game::ClientError& error) { ClientErrors.push_back(error); });
        return client;
    }

    /// Throws if the client cannot.
    static Game::MetaSession SignIn(Game::NakamaClient& client)
    {
        return Await(client.TryAuthenticateAndWaitUntilSocketIsReady()).value();
    }

    /// The types of the errors that clients have raised since the last call.
    std::vector<Game::ClientErrorType> TakeClientErrors()
    {
        std::vector<Game::ClientErrorType> types;
        for (const Game::ClientError& error : std::exchange(ClientErrors, {}))
            types.push_back(error.Type);
        return types;
    }

    /// `TheRealm.emplace(options)` starts another in its place.
    std::optional<LocalRealm::Realm> TheRealm{std::in_place};
    std::vector<Game::ClientError> ClientErrors;
};
}
