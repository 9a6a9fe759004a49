#include "Engine/Tasks/WorkerThread.h"

#include <sched.h>
#include <unistd.h>

namespace Engine
{
namespace
{
constexpr int BelowNormalNiceness = 5;

/// Sets the priority of the calling thread. Being woken, it shall not take the core from the frame that woke it.
void SetScheduling(BackgroundPriority priority)
{
    const sched_param none{};
    sched_setscheduler(0, SCHED_BATCH, &none);
    if (priority == BackgroundPriority::BelowNormal)
        std::ignore = nice(BelowNormalNiceness);
}
}

WorkerThread::WorkerThread(BackgroundPriority priority)
    : _priority(priority), _thread([this](const std::stop_token& stop) { Run(stop); })
{
}

void WorkerThread::Begin(std::function<void()> job)
{
    {
        const std::lock_guard lock(_mutex);
        _job = std::move(job);
    }
    _changed.notify_all();
}

void WorkerThread::WaitUntilDone()
{
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return !_job; });
}

void WorkerThread::Run(const std::stop_token& stop)
{
    SetScheduling(_priority);
    std::unique_lock lock(_mutex);
    while (_changed.wait(lock, stop, [this] { return _job != nullptr; }))
    {
        lock.unlock();
        _job();
        lock.lock();
        _job = nullptr;
        _changed.notify_all();
    }
}
}
