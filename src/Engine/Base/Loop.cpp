/*
 * Runs a frame as a fixed sequence of phases, each a list of callbacks, and keeps the clocks that
 * the Time functions answer from. A frame moves the clocks first, then runs posted work, then the
 * phases, with a group of physics phases for each step that game time has reached. Hooks may leave
 * a phase while it runs, because entries keep their places until no run is under way. Posted work
 * is guarded by a mutex; the clocks and phase lists take no lock.
 */
#include "Engine/Base/Loop.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/LoopListener.h"
#include "Engine/Base/Time.h"

#include <mutex>
#include <unistd.h>
#include <utility>

namespace Engine
{
/// The hooks of one phase. A hook that leaves only blanks its entry; the gaps are closed between runs.
class PhaseList
{
public:
    void Add(LoopHook& hook, LoopHook::Callback callback, void* context)
    {
        // A phase that seldom runs, such as the end of the tasks, would otherwise grow with every wait.
        if (_depth == 0 && _gaps > Count())
            CloseGaps();
        hook._index = static_cast<int>(_calls.size());
        _calls.push_back({callback, context});
        _hooks.push_back(&hook);
    }

    // Nothing is shifted here, since a run may be walking the list and the other hooks hold their
    // indices. The blank ignores its context, which may be freed by then.
    void Remove(LoopHook& hook)
    {
        _calls[hook._index].Callback = [](void*) {};
        _hooks[hook._index] = nullptr;
        hook._index = -1;
        ++_gaps;
    }

    void Run()
    {
        // Closing gaps in a nested run would move entries under the outer loop, which would then
        // skip some.
        if (_gaps > 0 && _depth == 0)
            CloseGaps();
        ++_depth;
        for (size_t i = 0, count = _calls.size(); i < count; ++i)
        {
            // Each lies somewhere else in the memory, which takes longer to come than most of them run.
            if (i + Ahead < count)
                __builtin_prefetch(_calls[i + Ahead].Context);
            // An exception that left the loop would keep _depth above 0 for good, and the gaps
            // would never be closed again.
            try
            {
                _calls[i].Callback(_calls[i].Context);
            }
            catch (...)
            {
                LogSink::CurrentException();
            }
        }
        --_depth;
    }

    int Count() const { return static_cast<int>(_calls.size()) - _gaps; }

private:
    static constexpr size_t Ahead = 4;

    struct Call
    {
        LoopHook::Callback Callback;
        void* Context;
    };

    // Moves the kept entries down in order and tells each hook its new index: with A, a gap and C,
    // C goes from 2 to 1.
    void CloseGaps()
    {
        int kept = 0;
        for (size_t i = 0; i < _calls.size(); ++i)
        {
            if (!_hooks[i])
                continue;
            _calls[kept] = _calls[i];
            _hooks[kept] = _hooks[i];
            _hooks[kept]->_index = kept;
            ++kept;
        }
        _calls.resize(kept);
        _hooks.resize(kept);
        _gaps = 0;
    }

    std::vector<Call> _calls;
    std::vector<LoopHook*> _hooks;
    int _gaps = 0;
    int _depth = 0;
};

namespace
{
/// Frame lengths such as 0.1f fall short of a whole number of steps by a rounding error; that must not cost a step.
constexpr double StepTolerance = 1e-6;

struct Clocks
{
    double Game = 0;
    double Real = 0;
    float Delta = 0;
    float UnscaledDelta = 0;
    float Scale = 1;
    int64_t Frames = 0;
    int64_t Steps = 0;
    bool InStep = false;

    float StepLength = Time::DefaultPhysicsStep;
    /// When the steps got their present length; `Steps` counts from there.
    double StepsSince = 0;

    double TimeOfStep(int64_t step) const { return StepsSince + static_cast<double>(step) * StepLength; }
};
constinit Clocks clocks;
constinit bool quitRequested = false;

struct LoopState
{
    std::array<PhaseList, static_cast<size_t>(Phase::EndSystems) + 1> Phases;
    std::mutex PostedMutex;
    std::vector<std::function<void()>> Posted;
};

LoopState& State()
{
    static LoopState& state = *new LoopState; // never freed: static hooks detach after it would be
    return state;
}

PhaseList& ListOf(Phase phase)
{
    return State().Phases[static_cast<size_t>(phase)];
}

void Run(std::initializer_list<Phase> phases)
{
    for (const Phase phase : phases)
        ListOf(phase).Run();
}

// Swaps the list out under the lock and lets the caller run it without, so that work may itself
// call Post; what it posts waits for the next frame.
std::vector<std::function<void()>> TakePosted()
{
    const std::lock_guard lock(State().PostedMutex);
    return std::exchange(State().Posted, {});
}
}

LoopHook::LoopHook(Phase phase, void (*function)())
{
    const Callback call = [](void* context) { reinterpret_cast<void (*)()>(context)(); };
    Attach(phase, call, reinterpret_cast<void*>(function));
}

void LoopHook::Attach(Phase phase, Callback callback, void* context)
{
    // Must come before _phase changes, since the old entry is looked up in the old phase.
    Detach();
    _phase = phase;
    ListOf(phase).Add(*this, callback, context);
}

void LoopHook::Detach()
{
    if (IsAttached())
        ListOf(_phase).Remove(*this);
}

void Loop::RunFrame(float realSeconds, float longestGameFrame)
{
    ++clocks.Frames;
    clocks.UnscaledDelta = realSeconds;
    clocks.Real += realSeconds;
    clocks.Delta = std::min(realSeconds, longestGameFrame) * clocks.Scale;
    clocks.Game += clocks.Delta;

    for (const auto& work : TakePosted())
        LogSink::Guard(work);
    Run({Phase::Input});

    // The scale is read again before each step, so a listener that sets it to 0 holds back the
    // steps still due. With steps of 0.02 and a game time of 0.05, steps 1 and 2 run.
    while (clocks.Scale > 0 && clocks.TimeOfStep(clocks.Steps + 1) <= clocks.Game + StepTolerance)
    {
        Run({Phase::Start});
        // Counted before its phases run, so that Now gives the time at the step's end.
        ++clocks.Steps;
        clocks.InStep = true;
        Run({Phase::PhysicsPrepare, Phase::PhysicsStep, Phase::PhysicsSolve, Phase::PhysicsStepEnd});
        clocks.InStep = false;
    }

    Run({Phase::Interpolation, Phase::Start, Phase::Frame, Phase::FrameStreams, Phase::Timers, Phase::Tasks,
         Phase::Tweens, Phase::Animation});
    Run({Phase::Start, Phase::LateFrame, Phase::EndOfFrame, Phase::Destruction, Phase::Draw});
}

Disposable Loop::Subscribe(Phase phase, std::function<void()> listener)
{
    return LoopListener<std::function<void()>>::Start(phase, std::move(listener));
}

void Loop::Post(std::function<void()> work)
{
    const std::lock_guard lock(State().PostedMutex);
    State().Posted.push_back(std::move(work));
}

bool Loop::IsMainThread()
{
    return gettid() == getpid();
}

void Loop::RequestQuit()
{
    quitRequested = true;
}

bool Loop::IsQuitRequested()
{
    return quitRequested;
}

void Loop::Reset()
{
    // Destroyed components may start tasks of their own.
    Run({Phase::EndTasks, Phase::EndScenes, Phase::EndTasks, Phase::EndSystems});
    // Comes after the phases, so that work they posted is dropped unrun as well.
    TakePosted();
    clocks = {};
    quitRequested = false;
}

int Loop::ListenerCount()
{
    int count = 0;
    for (const PhaseList& list : State().Phases)
        count += list.Count();
    return count;
}

constinit const float& Time::PhysicsStep = clocks.StepLength;

void Time::SetPhysicsStep(float seconds)
{
    constexpr float ShortestStep = 0.001f;
    // Starts a new count where the last step ended, or past steps would be retimed with the new
    // length. After 3 steps of 0.02, a length of 0.01 makes the next one due at 0.07.
    clocks.StepsSince = clocks.TimeOfStep(std::exchange(clocks.Steps, 0));
    clocks.StepLength = std::max(ShortestStep, seconds);
}

double Time::Now()
{
    return clocks.InStep ? clocks.TimeOfStep(clocks.Steps) : clocks.Game;
}

float Time::Delta()
{
    return clocks.InStep ? PhysicsStep : clocks.Delta;
}

double Time::RealNow()
{
    return clocks.Real;
}

float Time::UnscaledDelta()
{
    return clocks.UnscaledDelta;
}

float Time::Scale()
{
    return clocks.Scale;
}

void Time::SetScale(float scale)
{
    // Not-a-number gives 0 too, since std::max keeps its first argument when the comparison fails.
    clocks.Scale = std::max(0.0f, scale);
}

int64_t Time::FrameCount()
{
    return clocks.Frames;
}

bool Time::IsInPhysicsStep()
{
    return clocks.InStep;
}

float Time::PhysicsStepFraction()
{
    // With steps of 0.02, two of them done and a game time of 0.05, this is 0.5. The clamp covers
    // a step that ran early within the tolerance, and steps held back.
    return std::clamp(static_cast<float>((clocks.Game - clocks.TimeOfStep(clocks.Steps)) / PhysicsStep), 0.0f, 1.0f);
}
}
