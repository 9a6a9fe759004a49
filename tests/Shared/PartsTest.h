/*
 * Gives tests a player whose server is under their control. Requests made by the player's parts
 * queue up in `ScriptedLink` until a test answers them, and `Apply` pushes changes in the other
 * direction as notifications. Both reach the user through `Front`, and the errors it reports are
 * collected in `Errors`.
 */
#pragma once

#include "Engine/Tasks/CompletionSource.h"
#include "Shared/Link/IMetaLink.h"
#include "Shared/SmallGameData.h"
#include "Shared/UserTest.h"

namespace Testing
{
/// A server that says exactly what the test tells it to.
struct ScriptedLink : Game::IMetaLink
{
    struct Call
    {
        /// "name parameters"
        std::string Text;
        Engine::CompletionSource<std::optional<std::string>> Reply;
    };

    Engine::Task<std::optional<std::string>> RpcText(std::string api, std::string parametersJson) override
    {
        // The task stays unfinished until the test completes this call's reply, so a test can look
        // at the state in between.
        return Calls.emplace_back(api + " " + parametersJson).Reply.GetTask();
    }

    Engine::Task<std::optional<std::vector<Game::StoredObject>>> GetCollectionData(std::string,
                                                                                   std::vector<std::string>) override
    {
        return Engine::Task<decltype(Documents)>::FromResult(Documents);
    }

    Engine::Observable<std::string> NotificationReceived() const override { return Notifications; }
    Engine::Observable<std::string> LateReplyReceived() const override { return LateReplies; }

    /// Answers the oldest call, or fails it, and gives its text.
    std::string Answer(std::optional<std::string> reply = "{}")
    {
        if (Calls.empty())
            return "no call";
        // The call is copied and removed before it is completed, because code waiting for the
        // reply may run at once and queue another call.
        const Call call = Calls.front();
        Calls.pop_front();
        call.Reply.SetResult(std::move(reply));
        return call.Text;
    }

    std::deque<Call> Calls;
    std::optional<std::vector<Game::StoredObject>> Documents;
    Engine::ReactiveCommand<std::string> Notifications;
    Engine::ReactiveCommand<std::string> LateReplies;
};

/// Counts what a stream delivers.
struct Counter
{
    template <class T>
    explicit Counter(const Engine::Observable<T>& stream)
    {
        // The listener holds `this`, so a counter must stay where it was built and not be copied
        // or moved.
        _subscription = stream.Subscribe([this] { ++Count; });
    }

    int Count = 0;

private:
    Engine::DisposableSlot _subscription;
};

/// The player's state on the small game data, with no realm behind it.
class PartsTest : public EngineTest
{
protected:
    explicit PartsTest(Game::IAdvertSystem* adverts = nullptr, std::string_view contentJson = SmallGameData)
        : GameData(ContentWith(contentJson)), Me("me", Front, *GameData, adverts, ServerTime)
    {
        // `Me` needs `Front` to be constructed, so the link back can only be made afterwards.
        Front.InjectUser(Me);
        std::ignore =
            Front.ErrorOccured().Subscribe([this](const Game::ClientError& error) { Errors.push_back(error.Type); });
    }

    /// Sends the sections as a notification.
    void Apply(const std::string& sections) { Link.Notifications.Execute("{\"diff\":{" + sections + "}}"); }

    // The order matters: `Front` refers to the link and the ids, and `Me` to `Front`, the game
    // data and the clock. Members are destroyed in reverse, so the user goes before what it refers
    // to.
    std::unique_ptr<Game::Content> GameData;
    TestServerTime ServerTime;
    ScriptedLink Link;
    Game::RpcIdProvider RpcIds;
    Game::UserDiffHandler Front{Link, RpcIds};
    Game::User Me;
    std::vector<Game::ClientErrorType> Errors;
};
}
