#pragma once

#include "Engine/Base/NameHash.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Animator;
}

namespace Game
{
/// A value for a parameter of an animator. Two are equal if they are for the same parameter.
template <class T>
struct AnimatorParameter
{
    RECORD(AnimatorParameter)

    int Hash() const { return NameHash(Name); }
    bool operator==(const AnimatorParameter& other) const { return Name == other.Name; }

    std::string Name;
    T Value{};
};

/// Poses a bike and its rider together, by giving both animators the same parameters.
class TestBikeWithCharacterAnimatorsController final : public Component
{
    OBJECT_TYPE(TestBikeWithCharacterAnimatorsController)

    void SetAnimatorsBoolParameters() const;
    void SetAnimatorsFloatParameters() const;
    void SetAnimatorsIntParameters() const;

private:
    template <class T, class Setter>
    void SetOnBoth(const std::vector<AnimatorParameter<T>>& parameters, Setter set) const;

    Ref<Animator> _bikeAnimator;
    Ref<Animator> _characterAnimator;
    std::vector<AnimatorParameter<bool>> _boolParameters;
    std::vector<AnimatorParameter<float>> _floatParameters;
    std::vector<AnimatorParameter<int>> _intParameters;
};
}
