/*
 * Runs the steps of loading, repeats those that fail, and records a timed node for them. Steps run
 * at once, as a coroutine, or whenever a stream fires; failures all pass through one report. With
 * a reporter, a failure is logged, sent and retried; without one, the exception leaves the
 * scheduler and ends the step. When the retries run out, the step is closed like a finished one
 * and the caller gets no exception.
 */
#include "Client/Loading/LoadScheduler.h"

#include "Analytics/IAnalytics.h"
#include "Engine/Base/Format.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"

#include <algorithm>
#include <chrono>

namespace Game
{
namespace
{
constexpr float ShortestPause = 0.25f;
constexpr float LongestPause = 8;
constexpr size_t FailuresUntilTold = 3;

const auto programStart = std::chrono::steady_clock::now();

/// The loop's clocks stand still inside a frame, and most steps begin and end in one.
float Now()
{
    return std::chrono::duration<float>(std::chrono::steady_clock::now() - programStart).count();
}
}

void LoadScheduler::Run(const std::string& id, const std::function<void()>& action, int retryAmount)
{
    Attempts attempts;
    // Each attempt gets its own node. The count is touched only after a failure, so 2 retries mean
    // at most 3 attempts.
    do
        attempts.push_back(AddNode(id));
    while (!Try(id, action) && retryAmount-- > 0);
    Finish(attempts);
}

Task<> LoadScheduler::RunAsync(std::string id, std::function<Task<>()> action, int retryAmount,
                               std::function<Task<>(std::string reason)> tellPlayer)
{
    Attempts attempts;
    // Without tellPlayer the waits after successive failures are 0, 0.25, 0.5, 1, 2, 4 and then 8
    // seconds, each after one frame.
    for (float pause = 0;; pause = std::clamp(2 * pause, ShortestPause, LongestPause))
    {
        attempts.push_back(AddNode(id));
        // Kept for later, because a coroutine cannot await inside a catch block.
        std::exception_ptr failure;
        try
        {
            co_await action();
        }
        catch (...)
        {
            failure = std::current_exception();
        }
        if (!failure)
            break;
        const std::string reason = Report(id, failure);
        if (retryAmount-- <= 0)
            break;
        co_await NextFrame();
        // From the third failure on, waiting for the player takes the place of the pause.
        if (tellPlayer && attempts.size() >= FailuresUntilTold)
            co_await tellPlayer(reason);
        else if (pause > 0)
            co_await RealDelay(pause);
    }
    Finish(attempts);
}

void LoadScheduler::Subscribe(const std::string& id, const Observable<>& source, std::function<void()> action,
                              DisposableGroup& disposables, int retryAmount)
{
    // The node is made on subscribing, so InitTime tells when the step was set up and StartTime
    // when the stream fired. All attempts share this node, and retries used up in one firing are
    // not restored for the next.
    source
        .Subscribe([self = Ref(this), node = AddNode(id), action = std::move(action), retryAmount]() mutable {
            node->StartTime = Now();
            while (!self->Try(node->Id, action) && retryAmount > 0)
                --retryAmount;
            Finish({node});
        })
        .AddTo(disposables);
}

void LoadScheduler::Clear()
{
    // Steps still under way share ownership of their nodes and can finish them after this.
    _collection.clear();
    _firstFailure.clear();
}

std::vector<LoadScheduler::Node> LoadScheduler::Nodes() const
{
    std::vector<Node> nodes;
    for (const std::shared_ptr<Node>& node : _collection)
        nodes.push_back(*node);
    return nodes;
}

std::shared_ptr<LoadScheduler::Node> LoadScheduler::AddNode(const std::string& id)
{
    const float now = Now();
    return _collection.emplace_back(std::make_shared<Node>(Node{.Id = id, .InitTime = now, .StartTime = now}));
}

bool LoadScheduler::Try(const std::string& id, const std::function<void()>& action)
{
    try
    {
        action();
        return true;
    }
    catch (...)
    {
        Report(id, std::current_exception());
        return false;
    }
}

std::string LoadScheduler::Report(const std::string& id, std::exception_ptr failure)
{
    try
    {
        // Thrown again to learn its type; one that is not a std::exception passes on to the
        // caller.
        std::rethrow_exception(failure);
    }
    catch (const std::exception& error)
    {
        if (_firstFailure.empty())
            _firstFailure = error.what();
        if (!_reporter)
            throw;
        Log::Error(Format("{0} failed: {1}", id, error.what()));
        _reporter->SendError(error.what(), id, "");
        return error.what();
    }
}

void LoadScheduler::Finish(const Attempts& attempts)
{
    const float now = Now();
    for (const std::shared_ptr<Node>& node : attempts)
        node->FinishTime = now;
    // There must be at least one attempt. The time runs from the start of the first, pauses
    // included: begun at 2.00 s and done at 2.35 s, it logs 350.0 ms.
    const Node& first = *attempts.front();
    Log::Info(Format("{0,7:F1} ms, done at {1:F2} s  {2}", 1000 * (now - first.StartTime), now, first.Id));
}
}
