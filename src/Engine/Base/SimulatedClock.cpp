#include "Engine/Base/SimulatedClock.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"

#include <atomic>
#include <map>
#include <random>
#include <utility>

namespace Engine
{
namespace
{
constinit std::atomic<SimulatedClock*> current = nullptr;
/// Apart from the object, so that a thread which writes a log line never reaches into one that is ending.
constinit std::atomic<double> currentDate = 0;

std::string NewNetworkName()
{
    std::random_device source;
    return Format("simulation-{0:x8}{1:x8}", source(), source());
}
}

struct SimulatedClock::Timers
{
    /// By the second they are due, then in the order they were set.
    std::multimap<double, std::function<void()>> Waiting;
};

SimulatedClock::SimulatedClock(double date, std::string network)
    : _network(network.empty() ? NewNetworkName() : std::move(network)), _dateAtStart(date),
      _timers(std::make_unique<Timers>())
{
    if (current)
        throw std::logic_error("Expected one simulation at a time");
    SetSeconds(0);
    current = this;
    Loop::Subscribe(Phase::Input, [this] { Advance(Time::UnscaledDelta()); }).AddTo(_hooks);
    Loop::Subscribe(Phase::Draw, [this] { Settle(); }).AddTo(_hooks);
}

SimulatedClock::~SimulatedClock()
{
    current = nullptr;
}

SimulatedClock* SimulatedClock::Current()
{
    return current;
}

std::optional<double> SimulatedClock::CurrentDate()
{
    return current ? std::optional(currentDate.load()) : std::nullopt;
}

double SimulatedClock::Date() const
{
    return _dateAtStart + _seconds;
}

void SimulatedClock::SetDate(double date)
{
    _dateAtStart = date - _seconds;
    currentDate = Date();
}

void SimulatedClock::SetSeconds(double seconds)
{
    _seconds = seconds;
    currentDate = Date();
}

void SimulatedClock::SetFrameRate(float framesPerSecond)
{
    if (!(framesPerSecond > 0))
        throw std::invalid_argument(Format("Expected a frame rate above 0, got {0}", framesPerSecond));
    _frameSeconds = 1 / framesPerSecond;
}

void SimulatedClock::After(double seconds, std::function<void()> work)
{
    _timers->Waiting.emplace(_seconds + seconds, std::move(work));
}

void SimulatedClock::Advance(double seconds)
{
    // Each timer runs at its own second, so that one which sets the next does not drift by the length of the frames.
    const double end = _seconds + seconds;
    for (auto& waiting = _timers->Waiting; !waiting.empty() && waiting.begin()->first <= end;)
    {
        const auto timer = waiting.extract(waiting.begin());
        SetSeconds(timer.key());
        timer.mapped()();
    }
    SetSeconds(end);
}

Disposable SimulatedClock::Add(IWorker& worker)
{
    _workers->push_back(&worker);
    return Disposable::FromAction([workers = _workers, &worker] { std::erase(*workers, &worker); });
}

void SimulatedClock::Settle()
{
    // By index, since workers come and go meanwhile. That takes work, so the round that may have skipped one is
    // repeated.
    for (bool wasWork = true; std::exchange(wasWork, false);)
        for (size_t i = 0; i < _workers->size(); ++i)
            wasWork |= (*_workers)[i]->Work();
}

std::string SimulatedClock::SocketName(int port) const
{
    return Format("{0}-{1}", _network, port);
}
}
