#pragma once

#include "Engine/Animation/AnimatorController.h"
#include "Engine/Animation/PoseMixer.h"
#include "Engine/Animation/StateSignals.h"
#include "Engine/Base/NameHash.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
/// A parameter or a state, by its name or by the `NameHash` of that.
struct AnimatorKey
{
    constexpr AnimatorKey(int hash) : Hash(hash) {}
    constexpr AnimatorKey(const char* name) : Hash(NameHash(name)) {}
    constexpr AnimatorKey(const std::string& name) : Hash(NameHash(name)) {}

    int Hash;
};

/// Plays a controller on the transforms below its object, after the tweens and before the late frame. It can be used
/// while it is disabled or has no controller; switching it off holds its state.
class Animator : public Component
{
    OBJECT_TYPE(Animator)

    Ref<AnimatorController> Controller() const { return _controller; }
    /// Drops the clips that were overridden. States, parameters and signals go on if the new controller has the same
    /// graph, and start afresh otherwise.
    void SetController(Ref<AnimatorController> controller);
    /// Replaces the controller's clip of that name, or with none brings it back; a name it lacks is ignored.
    /// A state that is playing the clip keeps its normalised time.
    void OverrideClip(const std::string& name, Ref<AnimationClip> clip);

    /// Looks for the joints again and sets states, parameters and layer weights back, without moving anything or
    /// signalling that states were left.
    void Rebind();

    float Speed() const { return _speed; }
    void SetSpeed(float speed) { _speed = speed; }
    /// For what is far away: frames go by until this many seconds are due, and are then made up at once.
    void SetInterval(float seconds) { _interval = seconds; }
    /// Whether this frame has gone by without a new pose.
    bool IsWaiting() const { return _owedSeconds > 0; }

    // A parameter that the controller lacks is ignored and reads as 0, so one driver can serve several controllers.

    float GetFloat(AnimatorKey parameter) { return static_cast<float>(Get(parameter)); }
    int GetInt(AnimatorKey parameter) { return Math::TruncateToInt(Get(parameter)); }
    /// The value of a bool, or whether a trigger is set.
    bool GetBool(AnimatorKey parameter) { return Get(parameter) != 0; }
    void SetFloat(AnimatorKey parameter, float value) { Set(parameter, value); }
    void SetInt(AnimatorKey parameter, int value) { Set(parameter, value); }
    void SetBool(AnimatorKey parameter, bool value) { Set(parameter, value); }
    void SetTrigger(AnimatorKey parameter) { Set(parameter, 1); }

    // Layers are numbered in the controller's order; any other number throws.

    void SetLayerWeight(int layer, float weight) { LayerAt(layer).Weight = Math::Clamp01(weight); }
    /// During a cross-fade, the state that is fading in.
    StateMoment CurrentState(int layer = 0);
    /// Enters a state without a transition. An unknown one is logged.
    void Play(AnimatorKey state, int layer = 0, float fadeSeconds = 0);

    /// This animator's signals of one class, in the controller's order. They last until the graph changes.
    template <class T = StateSignals>
    std::vector<Ref<T>> FindSignals()
    {
        Prepare();
        std::vector<Ref<T>> found;
        for (const OwnSignals& own : _signals)
            if (T* signals = dynamic_cast<T*>(own.Signals.get()))
                found.emplace_back(signals);
        return found;
    }

    /// What every frame does; call it to show a pose at once.
    void Advance(float seconds);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    using State = AnimatorController::State;
    using Transition = AnimatorController::Transition;
    using Signal = ReactiveCommand<StateMoment> StateSignals::*;

    struct PlayingState
    {
        const State* Definition;
        double NormalizedTime = 0;
        float Weight = 0;
    };

    struct PlayingLayer
    {
        /// The last is the current one; the others are fading out.
        std::vector<PlayingState> States;
        float Weight = 1;
        float FadeSeconds = 0;
        bool HasEntered = false;
    };

    /// The two clips of a state between which its blend parameter lies; they are the same for a single clip.
    struct ClipPair
    {
        const PoseMixer::BoundClip* Lower = nullptr;
        const PoseMixer::BoundClip* Upper = nullptr;
        float UpperShare = 0;
    };

    struct OwnSignals
    {
        const State* Definition;
        std::unique_ptr<StateSignals> Signals;
    };

    struct PendingSignal
    {
        Ref<StateSignals> Signals;
        Signal Which;
        StateMoment Info;
    };

    /// Makes the run-time state fit the controller's graph.
    void Prepare();
    void AdvanceIfDue();
    void CopySignals();
    void Start();
    void BindClips();

    double* FindValue(AnimatorKey parameter);
    double Get(AnimatorKey parameter);
    void Set(AnimatorKey parameter, double value);
    PlayingLayer& LayerAt(int layer);

    ClipPair ClipsOf(const State& state) const;
    float LengthOf(const State& state) const;
    void AdvanceLayer(int layer, float seconds);
    const Transition* FindTransition(int layer) const;
    void Enter(int layer, const State& state, float fadeSeconds);
    void Fade(PlayingLayer& layer, float seconds);
    void ShowPose();
    void QueueSignal(int layer, Signal which);
    void SendSignals();

    Ref<AnimatorController> _controller;
    ClipsByName _overriddenClips;
    float _speed = 1;

    float _interval = 0;
    float _owedSeconds = 0;
    Ref<const AnimatorController> _graph;
    std::vector<double> _values;
    std::vector<int> _usedTriggers;
    std::vector<PlayingLayer> _layers;
    /// In the order of the graph's clips; empty until they are needed.
    std::vector<PoseMixer::BoundClip> _clips;
    PoseMixer _mixer;
    std::vector<OwnSignals> _signals;
    std::vector<PendingSignal> _pendingSignals;
    LoopHook _hook;
};
}
