#pragma once

#include "MetaNetwork/NakamaClient.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/User.h"

namespace Game
{
/// This device's player, signed in and loaded, for a program that has no loop of its own.
class Session final : private IServerTimeSystem
{
public:
    /// Throws `std::runtime_error` with what went wrong.
    explicit Session(const std::string& authUrl);
    ~Session() override;

    /// Runs frames until the task has ended.
    template <class T>
    static T Await(const Task<T>& task)
    {
        RunUntilDone(task);
        return task.Result();
    }

    const Content& GameData() const { return *_content; }
    User& Me() const { return *_user; }

private:
    static void RunUntilDone(const TaskHandle& task);
    int64_t GetTimeSec() const override { return _serverTime; }

    std::unique_ptr<Content> _content;
    std::unique_ptr<NakamaClient> _client;
    RpcIdProvider _rpcIds;
    UserDiffHandler _front;
    std::unique_ptr<User> _user;
    /// Asked once: a session lasts only a moment.
    int64_t _serverTime = 0;
};
}
