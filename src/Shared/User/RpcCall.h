#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
enum class RpcOutcome
{
    Succeeded,  ///< the server has acted, and the player's state shows it
    NotAllowed, ///< the local check failed, and nothing was sent
    Refused,    ///< the server said no
    Failed,     ///< no reply came in time, or it could not be read or applied
};

struct RpcResult
{
    bool Succeeded() const { return Outcome == RpcOutcome::Succeeded; }

    RpcOutcome Outcome = RpcOutcome::Failed;
    /// The server's text, if it refused.
    std::string Error;
    Json CustomData;
};

/// An action on the player's state, under way or over. Await it, subscribe to one of its views, or drop it: the call is
/// made and its diff applied in every case. Cancelling ends only the wait for it.
class RpcCall : public Task<RpcResult>
{
public:
    explicit RpcCall(Task<RpcResult> work);
    static RpcCall NotAllowed();

    // Each view delivers at most once and completes; a late subscriber is served at once.

    /// Fires when the call has ended, in whatever way.
    Observable<RpcResult> Completed() const;
    Observable<bool> Success() const;
    /// Fires only if it succeeded: the place to celebrate.
    Observable<> OnSuccess() const;
};
}
