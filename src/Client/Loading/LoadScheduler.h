#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

#include <limits>

namespace Game
{
class IAnalytics;

/// Runs the named steps of the start-up and logs how long each took. With a reporter, a step that throws is reported
/// and tried `retryAmount` more times, and then the caller goes on; without one the exception is the caller's at once.
class LoadScheduler final : public Object
{
public:
    static constexpr int RetryForever = std::numeric_limits<int32_t>::max();

    /// One attempt. Times are seconds of the wall clock since the program started.
    struct Node
    {
        std::string Id;
        float InitTime = 0;
        float StartTime = 0;
        /// Later attempts included; 0 if the failure went to the caller.
        float FinishTime = 0;
    };

    void Run(const std::string& id, const std::function<void()>& action, int retryAmount = 0);
    /// The first retry follows after a frame, the later ones after growing pauses. Once a step keeps failing,
    /// `tellPlayer` is awaited with the reason in place of a pause.
    Task<> RunAsync(std::string id, std::function<Task<>()> action, int retryAmount = 0,
                    std::function<Task<>(std::string reason)> tellPlayer = nullptr);
    /// Runs the action at every value. All values share one node and the one stock of retries.
    void Subscribe(const std::string& id, const Observable<>& source, std::function<void()> action,
                   DisposableGroup& disposables, int retryAmount = 0);

    void SetAnalytics(Ref<IAnalytics> reporter) { _reporter = reporter; }
    /// What the first step to fail since `Clear` has said; empty if none has. The later ones may only have missed it.
    const std::string& FirstFailure() const { return _firstFailure; }
    /// Empties the log and keeps the reporter.
    void Clear();
    /// In the order in which the attempts began.
    std::vector<Node> Nodes() const;

private:
    /// Shared, because a step may outlast the log's `Clear`.
    using Attempts = std::vector<std::shared_ptr<Node>>;

    std::shared_ptr<Node> AddNode(const std::string& id);
    /// False if the action failed and that was reported.
    bool Try(const std::string& id, const std::function<void()>& action);
    /// Throws the failure on if there is no reporter; else gives its text.
    std::string Report(const std::string& id, std::exception_ptr failure);
    static void Finish(const Attempts& attempts);

    Attempts _collection;
    std::string _firstFailure;
    Ref<IAnalytics> _reporter;
};
}
