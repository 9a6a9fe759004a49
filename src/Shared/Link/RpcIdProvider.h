#pragma once

#include <cstdint>
#include <functional>

namespace Game
{
/// The source of call ids: a random base for each session plus the count of calls that the server has confirmed.
class RpcIdProvider
{
public:
    /// Binds the context part of the player's state, and starts a session.
    void InjectUser(std::function<int32_t()> confirmedRpcId);
    /// Draws a base other than the current one.
    void RestartSession();
    /// The next call carries this plus one.
    int32_t GetCurrentRpcId() const;

private:
    std::function<int32_t()> _confirmedRpcId;
    int32_t _sessionId = 0;
};
}
