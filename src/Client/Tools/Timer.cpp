/*
 * Runs one wait at a time, stepped in each frame against the real clock; a new Fire replaces the
 * pending wait.
 */
#include "Client/Tools/Timer.h"

#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"

namespace Game::Tools
{
// The windows have a timer of their own.
constinit const RecordDesc Timer::Desc = {
    "ToolsTimer", {}, nullptr, &Component::Desc, Describing::ToBase<Timer, Component>};
const ObjectType Timer::RegisteredType{std::type_identity<Timer>()};

void Timer::Init()
{
    Streams::EveryFrame().Subscribe([this] { Step(); }).AddTo(Disposables());
    AtDispose([this] { Cancel(); });
}

Observable<> Timer::Fire(float delaySec, std::function<void(float)> ratioUpdater)
{
    const auto wait = std::make_shared<Wait>(Wait{Time::RealNow(), delaySec, std::move(ratioUpdater)});
    _pending = wait;
    return ResultStream(wait->Ended.GetTask());
}

void Timer::Step()
{
    const std::shared_ptr<Wait> wait = _pending; // the updater may replace it
    if (!wait)
        return;
    // Keeps a delay of 0 from dividing by zero. With a delay of 2 seconds, 1 second gives 0.5.
    constexpr float ShortestDelay = 1e-4f;
    const auto ratio =
        static_cast<float>((Time::RealNow() - wait->StartTime) / std::max(wait->DelaySec, ShortestDelay));
    if (wait->RatioUpdater)
        wait->RatioUpdater(ratio);
    // The updater may have cancelled or replaced this wait.
    if (ratio <= 1 || _pending != wait)
        return;
    // Cleared before the result is set, so that a Fire made in response is not wiped out.
    Cancel();
    wait->Ended.SetResult({});
}
}
