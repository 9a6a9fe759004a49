#pragma once

#include "Engine/Tasks/BackgroundPriority.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace Engine
{
/// Private to this folder: a thread that does one job after another, and ends after the last.
class WorkerThread
{
public:
    explicit WorkerThread(BackgroundPriority priority);

    BackgroundPriority Priority() const { return _priority; }
    /// The job before must be done. The job must not throw.
    void Begin(std::function<void()> job);
    void WaitUntilDone();

private:
    void Run(const std::stop_token& stop);

    const BackgroundPriority _priority;
    std::mutex _mutex;
    std::condition_variable_any _changed;
    /// Empty again once it is done.
    std::function<void()> _job;
    std::jthread _thread; ///< last, so that it is joined before the rest goes
};
}
