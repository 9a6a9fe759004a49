#pragma once

#include "Engine/Base/Loop.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine
{
/// While one lives, the game is a simulation whose only clock is the frames. The date moves by the length of each
/// frame, and what otherwise runs on threads (sockets with their timers, transfers, background work) runs between two
/// frames until nothing is left to do. So an answer is there in the next frame however slow the machine is, and a run
/// can be repeated bit for bit.
///
/// Its sockets reach only each other. Make it before the first socket and end it after the last; main loop only.
class SimulatedClock
{
public:
    /// Stands in for a thread.
    class IWorker
    {
    public:
        /// Does what can be done without waiting; false if there was nothing.
        virtual bool Work() = 0;

    protected:
        ~IWorker() = default;
    };

    /// For runs that shall be alike whenever they are made: noon of Monday, 2 June 2025, in universal time.
    static constexpr double UsualDate = 1'748'865'600;
    static constexpr float UsualFrameSeconds = 1.0f / 60;

    /// `date` is in Unix seconds. A process that names the `network` of another one reaches that one's servers.
    explicit SimulatedClock(double date, std::string network = {});
    SimulatedClock(const SimulatedClock&) = delete;
    SimulatedClock& operator=(const SimulatedClock&) = delete;
    ~SimulatedClock();

    /// Null while the machine's clocks hold.
    static SimulatedClock* Current();
    /// Unix seconds, of the simulation if there is one. Any thread may ask.
    static std::optional<double> CurrentDate();

    double Date() const;
    /// Sets the clock as someone does who sets the machine's: no timer notices.
    void SetDate(double date);
    /// Seconds since it began.
    double Seconds() const { return _seconds; }

    /// How many frames make a second from now on.
    void SetFrameRate(float framesPerSecond);
    void RunFrame() const { Loop::RunFrame(_frameSeconds); }

    /// Runs `work` when that much time has passed.
    void After(double seconds, std::function<void()> work);
    [[nodiscard]] Disposable Add(IWorker& worker);
    /// Lets all workers work until none has anything left. Every frame ends with it.
    void Settle();

    const std::string& Network() const { return _network; }
    /// Seconds that bytes for a socket are on their way from now on. An answer takes twice that.
    void SetLinkDelay(double seconds) { _linkDelay = seconds; }
    double LinkDelay() const { return _linkDelay; }
    /// The name of the local socket that stands for a port. Unlike bytes for a port, bytes for such a socket are with
    /// the receiver by the time they are sent.
    std::string SocketName(int port) const;
    /// A free port, for a server that takes any.
    int NewPort() { return ++_lastPort; }

private:
    struct Timers;

    void Advance(double seconds);
    void SetSeconds(double seconds);

    const std::string _network;
    double _dateAtStart;
    double _seconds = 0;
    double _linkDelay = 0;
    float _frameSeconds = UsualFrameSeconds;
    int _lastPort = 20000;
    std::unique_ptr<Timers> _timers;
    std::shared_ptr<std::vector<IWorker*>> _workers = std::make_shared<std::vector<IWorker*>>();
    DisposableGroup _hooks;
};
}
