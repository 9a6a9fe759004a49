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
        : NetResource(state), _timer(state->Context), _period(ToDuration(seconds)), _work(std::move(work))
    {
    }

    void Start()
    {
        Begin([this] { Wait(); });
    }

private:
    void Wait()
    {
        _timer.expires_after(_period);
        _timer.async_wait(WhileOpen([this](AsioError) {
            bool goesOn = true;
            LogSink::Guard([&] { goesOn = _work(); });
            goesOn ? Wait() : End();
        }));
    }

    void Release() override
    {
        _timer.cancel();
        _work = nullptr;
    }

    asio::steady_timer _timer;
    NetClock::duration _period;
    std::function<bool()> _work;
};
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

bool NetResource::Begin(std::function<void()> first)
{
    return _state->Post([self = shared_from_this(), first = std::move(first)] {
        self->_state->Resources.insert(self);
        first();
    });
}

void NetResource::End()
{
    if (std::exchange(_hasEnded, true))
        return;
    Release();
    _state->Resources.erase(shared_from_this());
}

NetThread::NetThread() : _state(std::make_shared<State>())
{
    _state->Thread = std::thread([&context = _state->Context] {
        while (!context.stopped())
            LogSink::Guard([&] { context.run(); });
    });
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
    if (_state->Context.get_executor().running_in_this_thread())
        return work();
    const auto task = std::make_shared<std::packaged_task<void()>>(std::cref(work));
    std::future<void> result = task->get_future();
    if (_state->Post([task] { (*task)(); }))
        result.get();
}

void NetThread::After(double seconds, std::function<void()> work)
{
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
        for (const auto& resource : std::exchange(state.Resources, {}))
            resource->End();
        state.KeepRunning.reset();
    });
    _state->Thread.join();
}
}
