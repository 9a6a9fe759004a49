#include "Workshop/Yards/TestBikeWithCharacterAnimatorsController.h"

#include "Engine/Animation/Animator.h"

namespace Game
{
template <>
DESCRIBE(AnimatorParameter<bool>, FIELD(Name), FIELD(Value));
template <>
DESCRIBE(AnimatorParameter<float>, FIELD(Name), FIELD(Value));
template <>
DESCRIBE(AnimatorParameter<int>, FIELD(Name), FIELD(Value));
DESCRIBE_TYPE(TestBikeWithCharacterAnimatorsController, Component, FIELD(_bikeAnimator), FIELD(_characterAnimator),
              FIELD(_boolParameters), FIELD(_floatParameters), FIELD(_intParameters));

template <class T, class Setter>
void TestBikeWithCharacterAnimatorsController::SetOnBoth(const std::vector<AnimatorParameter<T>>& parameters,
                                                         Setter set) const
{
    for (const AnimatorParameter<T>& parameter : parameters)
        for (const Ref<Animator>& animator : {_bikeAnimator, _characterAnimator})
            ((*animator).*set)(parameter.Hash(), parameter.Value);
}

void TestBikeWithCharacterAnimatorsController::SetAnimatorsBoolParameters() const
{
    SetOnBoth(_boolParameters, &Animator::SetBool);
}

void TestBikeWithCharacterAnimatorsController::SetAnimatorsFloatParameters() const
{
    SetOnBoth(_floatParameters, &Animator::SetFloat);
}

void TestBikeWithCharacterAnimatorsController::SetAnimatorsIntParameters() const
{
    SetOnBoth(_intParameters, &Animator::SetInt);
}
}
