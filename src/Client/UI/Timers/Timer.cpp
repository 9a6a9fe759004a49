/*
 * Runs one count at a time in a label, with all its state in `_run`. `Start` builds the run and
 * shows its first value; `Show` then writes a value and schedules itself for the next one, until
 * the end value finishes the run. A language change only rewrites the current value, while a
 * return from the background recomputes it.
 */
#include "Client/UI/Timers/Timer.h"

#include "Client/Tools/ApplicationPauseObserver.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"
#include "WebContent/LanguageProvider.h"

namespace Game
{
DESCRIBE_TYPE(Timer, Component, FIELD(_textTimer));

namespace
{
/// Seconds, by `UpdateFrequency`.
constexpr double Periods[] = {1, 60, 60 * 60, 24 * 60 * 60};
}

Observable<> Timer::SetCountdown(double seconds, UpdateFrequency frequency, Formatter formatter)
{
    return Start(seconds, frequency, std::move(formatter), true);
}

Observable<> Timer::SetTimer(double seconds, UpdateFrequency frequency, Formatter formatter)
{
    return Start(seconds, frequency, std::move(formatter), false);
}

void Timer::StopTimer()
{
    // The pending tick and the subscriptions go with the run, and `Finished` is not executed.
    _run.reset();
}

Color Timer::GetColor() const
{
    return GetLabel().GetColor();
}

void Timer::SetColor(Color color)
{
    GetLabel().SetColor(color);
}

Label& Timer::GetLabel() const
{
    return _textTimer ? *_textTimer : *Ref(GetSceneObject().Find<Label>());
}

Observable<> Timer::Start(double seconds, UpdateFrequency frequency, Formatter formatter, bool countsDown)
{
    // Negated so that NaN returns here as well.
    if (!(seconds > 0))
        return Streams::Return();
    if (static_cast<size_t>(frequency) >= std::size(Periods))
    {
        Log::Error(Format("Looks like you forgot to add support for {0} timer update mode.", frequency), this);
        StopTimer();
        return Streams::Return();
    }

    _run = std::make_unique<Run>();
    _run->Seconds = seconds;
    _run->Period = Periods[static_cast<size_t>(frequency)];
    _run->CountsDown = countsDown;
    _run->Format = formatter ? std::move(formatter) : TimeSpanExtensions::LocalizedShortTimeFormat;
    _run->RealStart = Time::RealNow();
    _run->GameStart = Time::Now();

    // The clocks learn how long the pause was only with the frame that follows it.
    ApplicationPauseObserver::Paused()
        .When(false)
        .Subscribe([this] { _run->NextTick = Streams::FrameTimer(1).Subscribe([this] { CatchUp(); }); })
        .AddTo(_run->Subscriptions);
    LanguageProvider::LanguageChanged().Subscribe([this] { Write(); }).AddTo(_run->Subscriptions);
    // `seconds` is positive, so the first value is never the end value and `_run` is still there
    // for the return.
    Show(countsDown ? seconds : 0);
    return _run->Finished;
}

void Timer::CatchUp()
{
    // Capped so that a long pause lands exactly on the end value. With 100 seconds counting down
    // and 50 real seconds gone, `Show` gets 50, and `GameStart` moves to 50 seconds before now so
    // that later ticks agree.
    const double elapsed = std::min(Time::RealNow() - _run->RealStart, _run->Seconds);
    _run->GameStart = Time::Now() - elapsed;
    Show(_run->CountsDown ? _run->Seconds - elapsed : elapsed);
}

void Timer::Show(double seconds)
{
    Run& run = *_run;
    run.Shown = seconds;
    Write();
    // Exact comparison works because the last step is computed as exactly 0 or as `run.Seconds`
    // itself.
    if (seconds == (run.CountsDown ? 0 : run.Seconds))
    {
        // No longer this timer's, so that a listener can start the next.
        const std::unique_ptr<Run> ended = std::move(_run);
        ended->Subscriptions.Clear();
        ended->Finished.Execute();
        ended->Finished.Dispose();
        return;
    }

    const double units = seconds / run.Period;
    // Always moves past the current unit, even from an exact multiple. With a period of 60, a
    // countdown from 90 shows 90, 60, 0, and a count up to 90 shows 0, 60, 90.
    const double next = run.CountsDown ? (std::ceil(units) - 1) * run.Period
                                       : std::min((std::floor(units) + 1) * run.Period, run.Seconds);
    // Measured from the start of the run, not from this tick, so late frames do not add up.
    const double due = run.GameStart + (run.CountsDown ? run.Seconds - next : next);
    run.NextTick = Streams::Timer(static_cast<float>(due - Time::Now())).Subscribe([this, next] { Show(next); });
}

void Timer::Write() const
{
    GetLabel().SetText(_run->Format(_run->Shown));
}
}
