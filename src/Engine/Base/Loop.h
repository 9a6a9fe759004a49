#pragma once

#include "Engine/Base/Disposable.h"

#include <limits>

namespace Engine
{
/// The parts of one frame, in their order. Inside a phase, listeners run in the order they joined.
enum class Phase : uint8_t
{
    Input, ///< devices are read, after the work that other threads posted
    Start, ///< new components hear "started"; runs again before every phase that calls components

    PhysicsPrepare, ///< bodies go back to their true poses; this and the next three run once for each step that is due
    PhysicsStep,    ///< step callbacks and step streams
    PhysicsSolve,   ///< bodies move, then contacts and triggers are reported
    PhysicsStepEnd, ///< whoever awaits the end of the step

    Interpolation, ///< bodies are shown between their last two steps
    Frame,         ///< frame callbacks
    FrameStreams,
    Timers,
    Tasks,
    Tweens,
    Animation,
    LateFrame,  ///< late frame callbacks and streams
    EndOfFrame, ///< streams that batch or sample deliver
    Destruction,
    Draw,

    // Not part of a frame: these run on `Loop::Reset`.
    EndTasks,   ///< waiting tasks and running streams of the clock are dropped
    EndScenes,  ///< all scene objects are destroyed, then all assets
    EndSystems, ///< systems forget what is left
};

/// One place in a phase. It allocates nothing and leaves the phase when it is destroyed, also from inside its own call.
/// A hook attached while its phase runs is first called the next time.
class LoopHook
{
public:
    using Callback = void (*)(void* context);

    LoopHook() = default;
    /// Serves a system that lasts as long as the process: `static LoopHook hook(Phase::Tweens, UpdateAll);`
    LoopHook(Phase phase, void (*function)());
    LoopHook(const LoopHook&) = delete;
    LoopHook& operator=(const LoopHook&) = delete;
    ~LoopHook() { Detach(); }

    /// Moves to the end of `phase`.
    void Attach(Phase phase, Callback callback, void* context);
    void Detach();
    bool IsAttached() const { return _index >= 0; }

private:
    friend class PhaseList;

    int _index = -1;
    Phase _phase = Phase::Frame;
};

/// The main loop, shared by windowed runs, headless runs and tests. It reads no clock: its caller says how much time
/// has passed. An exception from a listener is logged and the frame goes on.
namespace Loop
{
/// A caller that follows the wall clock gives `longestGameFrame`, so that a stall is not followed by a burst of physics
/// steps: real time moves by all of `realSeconds`, game time by no more than that.
void RunFrame(float realSeconds, float longestGameFrame = std::numeric_limits<float>::infinity());

/// Calls `listener` each time `phase` runs.
[[nodiscard]] Disposable Subscribe(Phase phase, std::function<void()> listener);

/// Runs `work` on the main loop at the start of the next frame. The one call here that any thread may make.
void Post(std::function<void()> work);
bool IsMainThread();

/// Asks whoever runs the frames to stop after this one.
void RequestQuit();
bool IsQuitRequested();

/// Ends all tasks, scenes, assets and posted work and sets the clocks back: at exit, and between tests.
void Reset();

/// Listeners in all phases; for finding leaks.
int ListenerCount();
}
}
