#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/CompletionSource.h"
#include "Runtime/InitializableComponent.h"

namespace Game::Tools
{
/// Waits in real time, and tells in each frame how far it has come. It runs while it is initialised.
class Timer final : public InitializableComponent<>
{
    GAME_COMPONENT(Timer, Unit)

    /// Delivers once, in the first frame whose ratio is above 1. A wait that is replaced or cancelled never delivers.
    Observable<> Fire(float delaySec, std::function<void(float ratio)> ratioUpdater = nullptr);
    void Cancel() { _pending = nullptr; }

private:
    struct Wait
    {
        double StartTime;
        float DelaySec;
        std::function<void(float)> RatioUpdater;
        CompletionSource<Unit> Ended;
    };

    void Init() override;
    void Step();

    std::shared_ptr<Wait> _pending;
};
}
