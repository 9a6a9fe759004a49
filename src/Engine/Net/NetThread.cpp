/*
 * Drives an asio context, on a thread of its own or, in a simulation, in turns given by the
 * simulated clock. Work reaches it through `Post`; a resource such as the `Ticker` behind `After`
 * and `Every` is kept in the state's `Resources` from `Begin` to `End`. `Stop` ends those that are
 * left and lets the context run dry.
 */
#include "Engine/Net/NetThread.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Net/NetThreadState.h"

#include <future>

namespace Engine
{
namespace
{
class Ticker final : public NetResource
{
public:
    Ticker(const std::shared_ptr<NetThread::State>& state, double seconds, std::function<bool()> work)
        : NetResource(state), _seconds(seconds), _work(std::move(work))
    {
    }

    void Start()
    {
        Begin([this] { Wait(); });
    }

private:
    void Wait()
    {
        After(_seconds, [this] {
            // Stays true if the work throws, so a failing ticker goes on.
            bool goesOn = true;
            LogSink::Guard([&] { goesOn = _work(); });
            goesOn ? Wait() : End();
        });
    }

    void Release() override { _work = nullptr; }

    double _seconds;
    std::function<bool()> _work;
};

void RunUntilStopped(asio::io_context& context)
{
    // An exception leaves `run` early; it is logged, and the loop goes on with the handlers that
    // are left.
    while (!context.stopped())
        LogSink::Guard([&] { context.run(); });
}
}

void* OperationMemory::do_allocate(size_t size, size_t alignment)
{
    const std::lock_guard lock(_mutex);
    return _pool.allocate(size, alignment);
}

void OperationMemory::do_deallocate(void* memory, size_t size, size_t alignment)
{
    const std::lock_guard lock(_mutex);
    _pool.deallocate(memory, size, alignment);
}

bool NetThread::State::Work()
{
    size_t count = 1; // if a handler throws, others may be left
    LogSink::Guard([&] { count = Context.poll(); });
    return count > 0;
}

NetClock::time_point NetThread::State::Now() const
{
    return Simulated ? NetClock::time_point(ToDuration(Simulated->Seconds())) : NetClock::now();
}

void NetResource::After(double seconds, std::function<void()> work)
{
    // The clock gets only a weak share, so a pending wait keeps no resource alive. The work still
    // goes through the queue, which is then run at once.
    if (SimulatedClock* simulation = _state->Simulated)
        return simulation->After(seconds, [weak = weak_from_this(), work = std::move(work)] {
            if (const std::shared_ptr<NetResource> self = weak.lock())
            {
                self->Post(work);
                self->_state->Work();
            }
        });
    _timer.expires_after(ToDuration(seconds));
    _timer.async_wait(WhileOpen([work = std::move(work)](AsioError) { work(); }));
}

bool NetResource::Begin(std::function<void()> first)
{
    // The set is filled on the thread, where `Stop` also empties it, and keeps the resource alive
    // until `End`.
    return _state->Post([self = shared_from_this(), first = std::move(first)] {
        self->_state->Resources.insert(self);
        first();
    });
}

void NetResource::End()
{
    if (std::exchange(_hasEnded, true))
        return;
    _timer.cancel();
    Release();
    // Comes last, as the set may hold the last share of this object.
    _state->Resources.erase(shared_from_this());
}

NetThread::NetThread() : _state(std::make_shared<State>())
{
    if (_state->Simulated)
        _state->SimulatedThread = _state->Simulated->Add(*_state);
    else
        _state->Thread = std::thread(RunUntilStopped, std::ref(_state->Context));
}

NetThread::~NetThread()
{
    Stop();
}

void NetThread::Post(std::function<void()> work)
{
    _state->Post(std::move(work));
}

void NetThread::Invoke(const std::function<void()>& work)
{
    // Waiting here for a posted task would block the very thread that has to run it.
    if (_state->Context.get_executor().running_in_this_thread())
        return work();
    const auto task = std::make_shared<std::packaged_task<void()>>(std::cref(work));
    std::future<void> result = task->get_future();
    if (!_state->Post([task] { (*task)(); }))
        return;
    // In a simulation no other thread runs the queue, so the caller empties it.
    while (_state->Simulated && _state->Work())
        continue;
    result.get();
}

void NetThread::After(double seconds, std::function<void()> work)
{
    // The guard lets false be returned even after an exception, so the work runs once.
    Every(seconds, [work = std::move(work)] {
        LogSink::Guard(work);
        return false;
    });
}

void NetThread::Every(double seconds, std::function<bool()> work)
{
    std::make_shared<Ticker>(_state, seconds, std::move(work))->Start();
}

void NetThread::Stop()
{
    {
        const std::lock_guard lock(_state->StopMutex);
        if (std::exchange(_state->IsStopped, true))
            return;
    }
    asio::post(_state->Context, [&state = *_state] {
        // `End` erases from `Resources`, so the loop walks a set of its own.
        for (const auto& resource : std::exchange(state.Resources, {}))
            resource->End();
        // With this gone, `run` returns once no work is left.
        state.KeepRunning.reset();
    });
    _state->SimulatedThread.Clear();
    _state->Simulated ? RunUntilStopped(_state->Context) : _state->Thread.join();
}
}
