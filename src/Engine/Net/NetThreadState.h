#pragma once

// Only for the .cpp files of this folder: it brings in Asio.

#include "Engine/Base/SimulatedClock.h"
#include "Engine/Net/NetThread.h"

#include <memory_resource>
#include <mutex>
#include <thread>
#include <unordered_set>
#include <utility>

// The thread sanitizer cannot follow bare fences, and the mutex of Asio's queue already orders the handlers.
#define BOOST_ASIO_DISABLE_FENCED_BLOCK

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>

namespace Engine
{
namespace asio = boost::asio;
using AsioError = boost::system::error_code;
using NetClock = std::chrono::steady_clock;

inline NetClock::duration ToDuration(double seconds)
{
    return std::chrono::duration_cast<NetClock::duration>(std::chrono::duration<double>(seconds));
}

/// Keeps the memory of finished reads, writes and posts for the next ones, so that a message costs no allocation.
class OperationMemory final : public std::pmr::memory_resource
{
    void* do_allocate(size_t size, size_t alignment) override;
    void do_deallocate(void* memory, size_t size, size_t alignment) override;
    bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }

    std::mutex _mutex;
    std::pmr::unsynchronized_pool_resource _pool;
};

class NetResource;

/// In a simulation there is no thread: the main loop runs the context whenever it has work.
struct NetThread::State final : SimulatedClock::IWorker
{
    bool Work() override;
    /// The time that time-outs go by.
    NetClock::time_point Now() const;

    /// False if the thread has stopped.
    bool Post(auto work)
    {
        const std::lock_guard lock(StopMutex);
        if (!IsStopped)
            asio::post(Context, std::move(work));
        return !IsStopped;
    }

    OperationMemory Memory;
    asio::io_context Context;
    asio::executor_work_guard<asio::io_context::executor_type> KeepRunning{Context.get_executor()};
    std::unordered_set<std::shared_ptr<NetResource>> Resources;
    std::mutex StopMutex;
    bool IsStopped = false;
    std::thread Thread;
    SimulatedClock* const Simulated = SimulatedClock::Current();
    DisposableSlot SimulatedThread;
};

/// A socket or timer. Its thread keeps it alive from `Begin` to `End`.
class NetResource : public std::enable_shared_from_this<NetResource>
{
public:
    virtual ~NetResource() = default;

    /// On the thread: releases the system's handle and the callbacks, calling none. Twice is harmless.
    void End();

protected:
    explicit NetResource(std::shared_ptr<NetThread::State> state) : _state(std::move(state)) {}

    /// Hands the resource to its thread, which then runs `first`. Not from a constructor. False if the thread has
    /// stopped.
    bool Begin(std::function<void()> first);
    virtual void Release() = 0;

    /// Runs `work` on the thread unless the resource has ended by then.
    void Post(auto work) { _state->Post(WhileOpen(std::move(work))); }

    /// A completion handler that keeps the resource alive, and is passed over once the resource has ended.
    template <class Handler>
    struct OpenHandler
    {
        // Asio looks for these two names when it makes an operation.
        using allocator_type = std::pmr::polymorphic_allocator<>;
        allocator_type get_allocator() const { return Memory; }

        void operator()(auto&&... results) const
        {
            if (!Resource->_hasEnded)
                Handle(std::forward<decltype(results)>(results)...);
        }

        OperationMemory* Memory;
        std::shared_ptr<NetResource> Resource;
        Handler Handle;
    };

    template <class Handler>
    OpenHandler<Handler> WhileOpen(Handler handler)
    {
        return {&_state->Memory, shared_from_this(), std::move(handler)};
    }

    /// Runs `work` on the thread after so many seconds, unless the resource has ended by then. One wait at a time.
    void After(double seconds, std::function<void()> work);

    /// Declared before the members of any resource, so that the context outlives their handles.
    const std::shared_ptr<NetThread::State> _state;
    bool _hasEnded = false;

private:
    asio::steady_timer _timer{_state->Context};
};
}
