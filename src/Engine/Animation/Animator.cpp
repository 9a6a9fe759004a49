/*
 * Runs the layers of a controller's graph and writes the mixed pose once per advance. An advance
 * first makes the run-time state fit the graph and binds the clips, then moves each layer: time,
 * fade, and at most one transition. After all layers, used triggers are reset, the pose is written
 * and the queued signals are sent. Values, layers and bound clips are lists parallel to the
 * graph's parameters, layers and clips, so they are rebuilt when the graph changes. Calls from
 * outside that need them go through `Prepare` first, and so work before the first frame.
 */
#include "Engine/Animation/Animator.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
DESCRIBE_TYPE(Animator, Component, FIELD(_controller), FIELD(_overriddenClips), FIELD(_speed));

namespace
{
/// Lets exit times work in states that show a pose or nothing.
constexpr float LengthWithoutMovement = 1;

// Gives each animator its own object, so that listeners on one do not hear another with the same
// controller. The described fields are copied into a new object of the same type, and then its
// loading step runs, if it has one, as that may derive more from them.
std::unique_ptr<StateSignals> CopyOf(StateSignals& original)
{
    const ObjectType& type = *original.GetType();
    std::unique_ptr<StateSignals> copy(static_cast<StateSignals*>(type.Create()));
    Records::CopyFields(type.Desc, type.FieldsOf(original), type.FieldsOf(*copy), std::identity());
    if (type.Desc.OnLoaded)
        type.Desc.OnLoaded(type.FieldsOf(*copy));
    return copy;
}
}

void Animator::OnEnabled()
{
    _hook.Attach(Phase::Animation, [](void* self) { static_cast<Animator*>(self)->AdvanceIfDue(); }, this);
}

void Animator::OnDisabled()
{
    _hook.Detach();
}

void Animator::SetController(Ref<AnimatorController> controller)
{
    _controller = controller;
    _overriddenClips.Clear();
    // An empty list is the sign for `BindClips` to bind again before the clips are next used.
    _clips.clear();
}

void Animator::OverrideClip(const std::string& name, Ref<AnimationClip> clip)
{
    _overriddenClips[name] = clip;
    _clips.clear();
}

void Animator::Rebind()
{
    // `Prepare` skips the restart when the graph is unchanged, so `Start` is called here in any
    // case. The copied signals survive that.
    Prepare();
    Start();
}

void Animator::Prepare()
{
    const Ref<const AnimatorController> graph = _controller ? &_controller->Graph() : nullptr;
    // Compares graphs and not controllers: two that share a base differ only in clips, so the
    // states can go on playing.
    if (graph == _graph)
        return;
    // Has to be set before the two calls below, which read it. The playing states point into the
    // graph, so they must not outlive a change of it.
    _graph = graph;
    CopySignals();
    Start();
}

void Animator::CopySignals()
{
    _signals.clear();
    if (!_graph)
        return;
    for (const AnimatorController::Layer& layer : _graph->Layers())
        for (const State& state : layer.States)
            for (const Ref<StateSignals>& original : state.Signals)
                if (original)
                    _signals.push_back({&state, CopyOf(*original)});
}

void Animator::Start()
{
    _values.clear();
    _layers.clear();
    _clips.clear();
    _pendingSignals.clear();
    if (!_graph)
        return;
    for (const AnimatorController::Parameter& parameter : _graph->Parameters())
        _values.push_back(parameter.Default);
    // Each layer begins in its first state at full weight; loading refuses a layer without states.
    // `HasEntered` is still false, so the signal for entering waits for the first advance.
    for (const AnimatorController::Layer& layer : _graph->Layers())
        _layers.push_back({{{.Definition = &layer.States.front(), .Weight = 1}}, Math::Clamp01(layer.Weight)});
}

void Animator::BindClips()
{
    if (!_clips.empty())
        return;
    _mixer.DropJointsOutside(GetSceneObject());
    // The order must be that of the graph's clips, because blend points refer to them by index.
    for (const auto& [name, clip] : _controller->Clips())
    {
        const Ref<AnimationClip>* replacement = _overriddenClips.Find(name);
        _clips.push_back(_mixer.Bind(replacement && *replacement ? *replacement : clip, GetSceneObject()));
    }
}

double* Animator::FindValue(AnimatorKey parameter)
{
    Prepare();
    if (!_graph)
        return nullptr;
    const auto& parameters = _graph->Parameters();
    const auto found = std::ranges::find(parameters, parameter.Hash, &AnimatorController::Parameter::Hash);
    // The pointer is good only until the next `Start`, which refills the list.
    return found == parameters.end() ? nullptr : &_values[found - parameters.begin()];
}

double Animator::Get(AnimatorKey parameter)
{
    const double* value = FindValue(parameter);
    return value ? *value : 0;
}

void Animator::Set(AnimatorKey parameter, double value)
{
    // One value that is no number would stay in a state's time for good.
    if (double* stored = FindValue(parameter); stored && std::isfinite(value))
        *stored = value;
}

Animator::PlayingLayer& Animator::LayerAt(int layer)
{
    Prepare();
    if (layer < 0 || layer >= std::ssize(_layers))
        throw std::out_of_range("The animator of " + GetSceneObject().Path() + " has no layer " +
                                std::to_string(layer));
    return _layers[layer];
}

StateMoment Animator::CurrentState(int layer)
{
    const PlayingState& current = LayerAt(layer).States.back();
    // The length below needs the bound clips, and this may be called before the first advance.
    BindClips();
    return {layer, current.Definition->Hash, static_cast<float>(current.NormalizedTime), LengthOf(*current.Definition)};
}

void Animator::Play(AnimatorKey state, int layer, float fadeSeconds)
{
    // Called for its checks: it brings the graph up to date and throws for a wrong number, so the
    // graph may be used below.
    LayerAt(layer);
    const std::vector<State>& states = _graph->Layers()[layer].States;
    const auto found = std::ranges::find(states, state.Hash, &State::Hash);
    if (found == states.end())
        LogSink::Error("The animator of " + GetSceneObject().Path() + " was asked for a state that it lacks");
    else
        Enter(layer, *found, fadeSeconds);
}

void Animator::AdvanceIfDue()
{
    // With an interval of 0.1 and frames of 0.04 seconds, the third frame brings the sum to 0.12,
    // and all of that is advanced at once. An interval of 0 advances on every frame.
    _owedSeconds += Time::Delta();
    if (_owedSeconds >= _interval)
        Advance(std::exchange(_owedSeconds, 0));
}

void Animator::Advance(float seconds)
{
    Prepare();
    if (!_graph)
        return;
    BindClips();
    for (int layer = 0; layer < std::ssize(_layers); ++layer)
        AdvanceLayer(layer, seconds * _speed);

    // Only now, so that every layer has seen them.
    for (const int index : _usedTriggers)
        _values[index] = 0;
    _usedTriggers.clear();

    ShowPose();
    SendSignals();
}

Animator::ClipPair Animator::ClipsOf(const State& state) const
{
    if (state.Blend.empty())
        return {};
    const float value = state.BlendByIndex ? static_cast<float>(_values[*state.BlendByIndex]) : 0;
    // The last point is left out of the search, so `upper` is a real point even for a value beyond
    // it. With points at 0, 2 and 6 and a value of 3, `upper` is 6, `lower` is 2 and the share is
    // (3 - 2) / (6 - 2) = 0.25. The search relies on the order that loading checks.
    const auto upper = std::ranges::lower_bound(state.Blend.begin(), state.Blend.end() - 1, value, {},
                                                &AnimatorController::BlendPoint::At);
    const auto lower = upper == state.Blend.begin() ? upper : upper - 1;
    return {&_clips[lower->ClipIndex], &_clips[upper->ClipIndex], Math::InverseLerp(lower->At, upper->At, value)};
}

float Animator::LengthOf(const State& state) const
{
    const auto length = [](const PoseMixer::BoundClip* bound) {
        return bound && bound->Clip && bound->Clip->Length() > 0 ? bound->Clip->Length() : LengthWithoutMovement;
    };
    const ClipPair clips = ClipsOf(state);
    // Both clips share one normalised time, so they stay in step while the length shifts between
    // theirs: 1 and 2 seconds at a share of 0.25 give 1.25.
    return Math::Lerp(length(clips.Lower), length(clips.Upper), clips.UpperShare);
}

void Animator::AdvanceLayer(int layer, float seconds)
{
    PlayingLayer& playing = _layers[layer];
    // States that are fading out keep moving too.
    for (PlayingState& state : playing.States)
    {
        const State& definition = *state.Definition;
        const double speed = definition.Speed * (definition.SpeedByIndex ? _values[*definition.SpeedByIndex] : 1);
        state.NormalizedTime += seconds * speed / LengthOf(definition);
    }
    // A negative speed runs the states backwards, but a fade still has to go forwards.
    Fade(playing, std::abs(seconds));

    // Set before a transition is looked for, so that a first state left in this same advance is
    // also signalled as left.
    const bool isFirstFrame = !std::exchange(playing.HasEntered, true);
    if (isFirstFrame)
        QueueSignal(layer, &StateSignals::_entered);

    if (const Transition* transition = FindTransition(layer))
    {
        for (const AnimatorController::Condition& condition : transition->Conditions)
            if (_graph->Parameters()[condition.ParameterIndex].Kind == AnimatorParameterKind::Trigger)
                _usedTriggers.push_back(condition.ParameterIndex);
        Enter(layer, _graph->Layers()[layer].States[transition->StateIndex], transition->Duration);
    }
    else if (!isFirstFrame)
        QueueSignal(layer, &StateSignals::_updated);
}

const AnimatorController::Transition* Animator::FindTransition(int layer) const
{
    const AnimatorController::Layer& definition = _graph->Layers()[layer];
    const PlayingState& current = _layers[layer].States.back();
    const auto holds = [this](const AnimatorController::Condition& condition) {
        return condition.Compare(_values[condition.ParameterIndex], condition.Threshold);
    };
    // Time is not wrapped at the end of a clip, so an exit time of 2 means two rounds. The
    // absolute value lets states that run backwards leave as well.
    const auto isDue = [&](const Transition& transition) {
        return std::abs(current.NormalizedTime) >= transition.ExitTime &&
               std::ranges::all_of(transition.Conditions, holds);
    };

    // These come before the state's own transitions, and the first that is due wins. One that
    // leads to the current state is passed over, or it would enter it anew on each advance while
    // its conditions hold.
    for (const Transition& transition : definition.FromAnyState)
        if (&definition.States[transition.StateIndex] != current.Definition && isDue(transition))
            return &transition;
    for (const Transition& transition : current.Definition->Transitions)
        if (isDue(transition))
            return &transition;
    return nullptr;
}

void Animator::Enter(int layer, const State& state, float fadeSeconds)
{
    PlayingLayer& playing = _layers[layer];
    // Must come before the new state is added, as the signal goes to the last state of the layer.
    // A state that was replaced before its first advance was not signalled as entered, so it is
    // not signalled as left.
    if (std::exchange(playing.HasEntered, true))
        QueueSignal(layer, &StateSignals::_left);
    playing.States.push_back({&state});
    playing.FadeSeconds = fadeSeconds;
    // Without a fade time this removes the other states at once and gives the new one full weight;
    // otherwise it starts at 0.
    Fade(playing, 0);
    QueueSignal(layer, &StateSignals::_entered);
}

void Animator::Fade(PlayingLayer& layer, float seconds)
{
    if (layer.States.size() == 1)
        return;

    // All others give way in proportion, so a fade that is interrupted by the next makes no jump.
    constexpr float Invisible = 1e-4f;
    PlayingState current = layer.States.back();
    layer.States.pop_back();
    const float restBefore = 1 - current.Weight;
    const float rest = layer.FadeSeconds > 0 ? std::max(0.0f, restBefore - seconds / layer.FadeSeconds) : 0;
    // In a fade of 0.5 seconds, 0.1 seconds take the rest from 1 to 0.8, and the next 0.1 from 0.8
    // to 0.6, so the others are then multiplied by 0.75.
    for (PlayingState& state : layer.States)
        state.Weight *= rest / restBefore;
    std::erase_if(layer.States, [](const PlayingState& state) { return state.Weight < Invisible; });
    // Takes the whole weight once the others are gone, so no remainder below the limit is lost.
    current.Weight = layer.States.empty() ? 1 : 1 - rest;
    layer.States.push_back(current);
}

void Animator::ShowPose()
{
    _mixer.BeginPose();
    for (size_t layer = 0; layer < _layers.size(); ++layer)
    {
        for (const PlayingState& state : _layers[layer].States)
        {
            const ClipPair clips = ClipsOf(*state.Definition);
            if (!clips.Lower)
                continue;
            // A state at 0.5 in a layer at 0.8 has 0.4 to give; with an upper share of 0.25, the
            // lower clip gets 0.3 and the upper 0.1.
            const float weight = state.Weight * _layers[layer].Weight;
            _mixer.Add(*clips.Lower, state.NormalizedTime, weight * (1 - clips.UpperShare));
            _mixer.Add(*clips.Upper, state.NormalizedTime, weight * clips.UpperShare);
        }
        _mixer.EndLayer(_graph->Layers()[layer].Additive);
    }
    // Transitions were already chosen, so values written by the clips can affect them from the
    // next advance on.
    _mixer.WritePose([this](int parameter, float value) { Set(parameter, value); });
}

void Animator::QueueSignal(int layer, Signal which)
{
    // The moment is recorded now, so a signal for leaving still tells of the old state when it is
    // sent after the change.
    for (const OwnSignals& own : _signals)
        if (own.Definition == _layers[layer].States.back().Definition)
            _pendingSignals.push_back({own.Signals.get(), which, CurrentState(layer)});
}

void Animator::SendSignals()
{
    // The queue is emptied before the first handler runs. A handler that calls `Play` therefore
    // queues for the next sending and does not disturb this loop.
    for (const PendingSignal& pending : std::exchange(_pendingSignals, {}))
        if (StateSignals* signals = pending.Signals.Get())
            (signals->*pending.Which).Execute(pending.Info);
}
}
