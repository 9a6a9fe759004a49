#pragma once

#include <functional>
#include <memory>

namespace Engine
{
/// A thread that serves sockets. All callbacks of its sockets run on it, one at a time, so what only they touch needs
/// no lock. An exception from a callback is logged. The way back to the main loop is `Loop::Post`.
/// One that is made in a simulation (`SimulatedClock`) takes its turn between the frames instead, and goes by their
/// time.
class NetThread
{
public:
    struct State;

    NetThread();
    NetThread(const NetThread&) = delete;
    NetThread& operator=(const NetThread&) = delete;
    ~NetThread();

    // Any thread may call these. After `Stop` the work is dropped.
    void Post(std::function<void()> work);
    /// Runs `work` on the thread and waits for it; its exception reaches the caller.
    void Invoke(const std::function<void()>& work);
    /// Runs `work` after real time has passed.
    void After(double seconds, std::function<void()> work);
    /// Runs `work` each time that much real time has passed, for as long as it returns true.
    void Every(double seconds, std::function<bool()> work);

    /// Shuts every socket down without a callback and joins the thread. It waits for no peer and no name look-up.
    /// Not to be called from the thread itself.
    void Stop();

    const std::shared_ptr<State>& GetState() const { return _state; }

private:
    std::shared_ptr<State> _state;
};
}
