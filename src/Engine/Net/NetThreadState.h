#pragma once

// Only for the .cpp files of this folder: it brings in Asio.

#include "Engine/Net/NetThread.h"

#include <mutex>
#include <thread>
#include <unordered_set>
#include <utility>

// The thread sanitizer cannot follow bare fences, and the mutex of Asio's queue already orders the handlers.
#define BOOST_ASIO_DISABLE_FENCED_BLOCK

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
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
    void Post(std::function<void()> work);

    /// A completion handler that keeps the resource alive, and is passed over once the resource has ended.
    template <class Handler>
    auto WhileOpen(Handler handler)
    {
        return [self = shared_from_this(), handler = std::move(handler)](auto&&... results) -> void {
            if (!self->_hasEnded)
                handler(std::forward<decltype(results)>(results)...);
        };
    }

    /// Declared before the members of any resource, so that the context outlives their handles.
    const std::shared_ptr<NetThread::State> _state;
    bool _hasEnded = false;
};

struct NetThread::State
{
    /// False if the thread has stopped.
    bool Post(std::function<void()> work);

    asio::io_context Context;
    asio::executor_work_guard<asio::io_context::executor_type> KeepRunning{Context.get_executor()};
    std::unordered_set<std::shared_ptr<NetResource>> Resources;
    std::mutex StopMutex;
    bool IsStopped = false;
    std::thread Thread;
};
}
