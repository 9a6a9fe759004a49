/*
 * Checks a described state graph once on loading and turns its names into hashes and indices, so
 * that playing it needs no search for states, clips or parameters by name. A controller either
 * holds the graph itself or has a base and only replaces clips of it; `Graph` follows the bases to
 * the one that holds the states. Whatever does not fit throws `std::invalid_argument` with what
 * was expected and what was found.
 */
#include "Engine/Animation/AnimatorController.h"

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Animation/StateSignals.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/NameHash.h"
#include "Engine/Base/Text.h"

namespace Engine
{
DESCRIBE(AnimatorController::Parameter, FIELD(Name), FIELD(Kind), FIELD(Default));
DESCRIBE(AnimatorController::Transition, FIELD(To), FIELD(When), FIELD(ExitTime), FIELD(Duration));
DESCRIBE(AnimatorController::BlendPoint, FIELD(Clip), FIELD(At));
DESCRIBE(AnimatorController::State, FIELD(Name), FIELD(Clip), FIELD(Blend), FIELD(BlendBy), FIELD(Speed),
         FIELD(SpeedBy), FIELD(Signals), FIELD(Transitions));
DESCRIBE(AnimatorController::Layer, FIELD(Name), FIELD(Weight), FIELD(Additive), FIELD(States), FIELD(FromAnyState));
DESCRIBE_TYPE(AnimatorController, Asset, FIELD(_base), FIELD(_clips), FIELD(_parameters), FIELD(_layers));

namespace
{
[[noreturn]] void Refuse(std::string_view expected, std::string_view found)
{
    throw std::invalid_argument(Format("expected {0}, found \"{1}\"", expected, found));
}

template <class Named>
int IndexOf(const std::vector<Named>& all, std::string_view name, std::string_view expected)
{
    const auto found = std::ranges::find(all, name, &Named::Name);
    if (found == all.end())
        Refuse(expected, name);
    return static_cast<int>(found - all.begin());
}

bool IsEqual(double value, double threshold)
{
    return value == threshold;
}
bool IsUnequal(double value, double threshold)
{
    return value != threshold;
}
bool IsAbove(double value, double threshold)
{
    return value > threshold;
}
bool IsBelow(double value, double threshold)
{
    return value < threshold;
}

// Tried in this order by `ParseCondition`, which takes the first sign that occurs in the text.
constexpr std::pair<std::string_view, bool (*)(double, double)> Comparisons[] = {
    {"==", IsEqual}, {"!=", IsUnequal}, {">", IsAbove}, {"<", IsBelow}};
}

const AnimatorController& AnimatorController::Graph() const
{
    // Ends only because `OnLoaded` refuses bases that form a circle.
    return _base ? _base->Graph() : *this;
}

ClipsByName AnimatorController::Clips() const
{
    if (!_base)
        return _clips;
    // Starts from the base's clips and replaces values under names that exist there. No name is
    // added, so the indices stored in the graph still fit the result.
    ClipsByName clips = _base->Clips();
    for (const auto& [name, clip] : _clips)
        if (clips.Contains(name))
            clips[name] = clip;
    return clips;
}

void AnimatorController::OnLoaded()
{
    std::vector<const AnimatorController*> chain;
    // Must run before the first call of `Graph`, which would not return from a circle.
    for (const AnimatorController* link = this; link; link = link->_base.Get())
    {
        if (std::ranges::count(chain, link) > 0)
            Refuse("a base that does not lead back to itself", link->Address());
        chain.push_back(link);
    }
    // Readers go through `Graph` and would pass over layers or parameters given here, so they are
    // refused.
    if (_base && (!_layers.empty() || !_parameters.empty()))
        Refuse("only clips beside a base", _layers.empty() ? "Parameters" : "Layers");
    for (const auto& [name, clip] : _clips)
        Graph().ClipIndex(name);

    for (Parameter& parameter : _parameters)
        parameter.Hash = NameHash(parameter.Name);
    for (Layer& layer : _layers)
    {
        // The animator starts each layer in its first state and does not check that there is one.
        if (layer.States.empty())
            Refuse("a layer with states", layer.Name);
        for (State& state : layer.States)
            Resolve(state, layer);
        for (Transition& transition : layer.FromAnyState)
            Resolve(transition, layer);
    }
}

void AnimatorController::Resolve(State& state, const Layer& layer) const
{
    state.Hash = NameHash(state.Name);
    // A single clip is treated as a blend with one point, which replaces any blend given beside
    // it. The animator then has one case to handle.
    if (!state.Clip.empty())
        state.Blend = {{state.Clip}};
    for (BlendPoint& point : state.Blend)
        point.ClipIndex = ClipIndex(point.Clip);
    // The animator finds the neighbours of a value by binary search, which needs this order. Equal
    // places are allowed.
    if (!std::ranges::is_sorted(state.Blend, {}, &BlendPoint::At))
        Refuse("a state whose blend is in the order of At", state.Name);
    // A lone clip needs no parameter, so its `BlendBy` is not looked up.
    if (state.Blend.size() > 1)
        state.BlendByIndex = ParameterIndex(state.BlendBy);
    if (!state.SpeedBy.empty())
        state.SpeedByIndex = ParameterIndex(state.SpeedBy);
    for (Transition& transition : state.Transitions)
        Resolve(transition, layer);
}

void AnimatorController::Resolve(Transition& transition, const Layer& layer) const
{
    // The index counts within this layer, so a transition cannot lead to another. States further
    // down may be named, as only their names are read.
    transition.StateIndex = IndexOf(layer.States, transition.To, "a state of the same layer");
    // Keeps a second loading from adding the same conditions again.
    transition.Conditions.clear();
    for (const std::string& text : transition.When)
        transition.Conditions.push_back(ParseCondition(text));
}

AnimatorController::Condition AnimatorController::ParseCondition(std::string_view text) const
{
    for (const auto& [sign, compare] : Comparisons)
    {
        const size_t at = text.find(sign);
        if (at == text.npos)
            continue;
        // For "Speed > 2" the sign is found at 6, the text after it gives the threshold 2, and the
        // trimmed text before it names the parameter "Speed".
        const std::optional<double> threshold = Text::ParseDouble(text.substr(at + sign.size()));
        if (!threshold)
            Refuse("a condition such as \"Speed > 2\"", text);
        return {ParameterIndex(Text::Trim(text.substr(0, at))), compare, *threshold};
    }
    // No comparison was found, so this is a bare name, and an exclamation mark in front can only
    // negate. "IsArmed" holds when the value is not 0, and "!IsArmed" when it is 0. A trigger is
    // tested in the same way.
    const bool isNegated = text.starts_with('!');
    return {ParameterIndex(text.substr(isNegated ? 1 : 0)), isNegated ? IsEqual : IsUnequal, 0};
}

int AnimatorController::ParameterIndex(std::string_view name) const
{
    return IndexOf(_parameters, name, "a parameter of the controller");
}

int AnimatorController::ClipIndex(const std::string& name) const
{
    if (!_clips.Contains(name))
        Refuse("a clip of the controller", name);
    return _clips.IndexOf(name);
}
}
