#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Label;
}

namespace Game
{
/// Counts in a label, on game time, and writes only when a whole unit has passed. When the application comes back from
/// the background it catches up with real time.
class Timer final : public Component
{
    OBJECT_TYPE(Timer)

    enum class UpdateFrequency
    {
        EverySecond,
        EveryMinute,
        EveryHour,
        EveryDay,
    };

    /// None for `LocalizedShortTimeFormat`.
    using Formatter = std::function<std::string(double seconds)>;

    // Both replace the running count, whose stream then never fires; their own fires once, at the end. For a time that
    // is not positive it fires at once, and nothing else changes.

    Observable<> SetCountdown(double seconds, UpdateFrequency frequency = {}, Formatter formatter = nullptr);
    /// Counts up from zero.
    Observable<> SetTimer(double seconds, UpdateFrequency frequency = {}, Formatter formatter = nullptr);
    /// Leaves the text as it is.
    void StopTimer();
    void Dispose() { StopTimer(); }

    Color GetColor() const;
    void SetColor(Color color);

private:
    struct Run
    {
        double Seconds = 0;
        double Period = 0;
        bool CountsDown = false;
        Formatter Format;
        double RealStart = 0;
        /// Moves when the run catches up.
        double GameStart = 0;
        double Shown = 0;
        ReactiveCommand<> Finished;
        DisposableSlot NextTick;
        DisposableGroup Subscriptions;
    };

    void OnDestroyed() override { StopTimer(); }
    Label& GetLabel() const;
    Observable<> Start(double seconds, UpdateFrequency frequency, Formatter formatter, bool countsDown);
    void CatchUp();
    /// Shows `seconds`, and then waits for the next whole unit or ends the run.
    void Show(double seconds);
    void Write() const;

    /// None for the label on the same object.
    Ref<Label> _textTimer;

    std::unique_ptr<Run> _run;
};
}
