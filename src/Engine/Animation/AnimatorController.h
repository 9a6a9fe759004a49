#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
class AnimationClip;
class StateSignals;

using ClipsByName = OrderedMap<std::string, Ref<AnimationClip>>;

/// The states of an animator and the ways between them; see docs/animation.md. A faulty one is refused at load.
class AnimatorController : public Asset
{
    OBJECT_TYPE(AnimatorController)

    enum class ParameterKind
    {
        Float,
        Int,
        Bool,
        Trigger, ///< stays set until a transition uses it
    };

    struct Parameter
    {
        RECORD(Parameter)

        std::string Name;
        ParameterKind Kind = ParameterKind::Float;
        /// 1 for a bool that starts true.
        double Default = 0;

        int Hash = 0;
    };

    struct Condition
    {
        int ParameterIndex;
        bool (*Compare)(double value, double threshold);
        double Threshold;
    };

    struct Transition
    {
        RECORD(Transition)

        std::string To;
        /// All must hold: "Jump", "!InAir", "Speed > 2", "Speed < 2", "Stunt == 1", "Stunt != 1".
        std::vector<std::string> When;
        /// Not before the state has run this far; 1 is the end of its clip.
        float ExitTime = 0;
        /// Seconds of cross-fade.
        float Duration = 0.2f;

        int StateIndex = 0;
        std::vector<Condition> Conditions;
    };

    struct BlendPoint
    {
        RECORD(BlendPoint)

        std::string Clip;
        /// The value of the parameter at which this clip is shown alone.
        float At = 0;

        int ClipIndex = 0;
    };

    struct State
    {
        RECORD(State)

        std::string Name;
        /// A name of `Clips`. A state without clips leaves the pose to the layers below.
        std::string Clip;
        /// Instead of one clip: several in step, mixed by the parameter `BlendBy`; in the order of `At`.
        std::vector<BlendPoint> Blend;
        std::string BlendBy;
        float Speed = 1;
        /// A parameter that multiplies the speed.
        std::string SpeedBy;
        std::vector<Ref<StateSignals>> Signals;
        /// The first that holds is taken.
        std::vector<Transition> Transitions;

        int Hash = 0;
        std::optional<int> BlendByIndex;
        std::optional<int> SpeedByIndex;
    };

    struct Layer
    {
        RECORD(Layer)

        std::string Name;
        float Weight = 1;
        /// Its clips are offsets to the layers below, instead of replacing them.
        bool Additive = false;
        /// The first is where the layer starts.
        std::vector<State> States;
        /// Tried before a state's own transitions, in every state but the one they lead to.
        std::vector<Transition> FromAnyState;
    };

    /// The controller whose parameters and layers apply: this one, or the last of its bases.
    const AnimatorController& Graph() const;
    const std::vector<Parameter>& Parameters() const { return Graph()._parameters; }
    const std::vector<Layer>& Layers() const { return Graph()._layers; }
    /// The graph's clips in their order, with the replacements of this controller.
    ClipsByName Clips() const;

    void OnLoaded();

private:
    void Resolve(State& state, const Layer& layer) const;
    void Resolve(Transition& transition, const Layer& layer) const;
    Condition ParseCondition(std::string_view text) const;
    int ParameterIndex(std::string_view name) const;
    int ClipIndex(const std::string& name) const;

    /// With a base, a controller only replaces clips of it.
    Ref<AnimatorController> _base;
    ClipsByName _clips;
    std::vector<Parameter> _parameters;
    std::vector<Layer> _layers;
};

using AnimatorParameterKind = AnimatorController::ParameterKind;
DESCRIBE_ENUM(AnimatorParameterKind, Float, Int, Bool, Trigger)
}
