/*
 * Builds one tween from the settings and passes each operation on to it. `InitIfNeeded` asks the
 * derived kind for the bare tween, and `CreateTween` adds easing, direction, delay and loops. A
 * kind refuses unsuitable settings by throwing, which ends in the log and leaves the step without
 * a tween.
 */
#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_DERIVED(ConfigurableTweenGroupElement, TweenGroupElement, FIELD(_duration), FIELD(_delay), FIELD(_easeType),
                 FIELD(_easeCurve), FIELD(_loops), FIELD(_typeLoop), FIELD(_ignoreTimescale), FIELD(_instant),
                 FIELD(_isFrom), FIELD(_isStartRandomPosition));

void ConfigurableTweenGroupElement::InitIfNeeded()
{
    // A refused tween stays inactive, so the next call tries again and logs again.
    if (_tween.IsActive())
        return;
    try
    {
        _tween = CreateTween(Target());
    }
    catch (const std::invalid_argument& refusal)
    {
        Log::Error(refusal.what(), this);
    }
}

Tween ConfigurableTweenGroupElement::CreateTween(SceneObject& target)
{
    Tween tween = InstantiateTween(target);
    ApplyEasing(tween);
    // Kinds that cannot run from an end value take the other branch even when `_isFrom` is set.
    if (_isFrom && CanRunFrom())
        tween.From(IsRelative());
    else
        tween.SetRelative(IsRelative());
    // Wrapped before the loops are set, so the delay is part of each loop: a delay of 0.5 and a
    // duration of 1 make loops of 1.5 seconds.
    if (_delay > 0)
        tween = TweenSequence().AppendInterval(_delay).Append(tween);
    // Paused, because making the tween must not start it; the play methods do that.
    tween.SetOwner(&target).SetUnscaledTime(_ignoreTimescale).SetLoops(_loops, _typeLoop).Pause();
    return tween.OnStopped([this] { OnPaused(); });
}

void ConfigurableTweenGroupElement::ApplyEasing(const Tween& tween) const
{
    if (_easeType == Ease::CustomCurve)
        tween.SetEase(_easeCurve);
    else
        tween.SetEase(_easeType);
}

void ConfigurableTweenGroupElement::PlayInternal()
{
    _tween.Play();
    CompleteIfInstant();
}

void ConfigurableTweenGroupElement::PlayForwardInternal()
{
    _tween.PlayForward();
    CompleteIfInstant();
}

void ConfigurableTweenGroupElement::PlayBackwardsInternal()
{
    _tween.PlayBackwards();
    CompleteIfInstant();
}

void ConfigurableTweenGroupElement::RestartInternal()
{
    _tween.Restart();
    // `Duration()` includes the delay, so the random point can fall within it.
    if (_isStartRandomPosition)
        _tween.GoTo(Random::Shared().Range(0.0f, Duration()), true);
    CompleteIfInstant();
}

void ConfigurableTweenGroupElement::CompleteIfInstant()
{
    if (_instant)
        _tween.Complete();
}

void ConfigurableTweenGroupElement::RefuseChoice(const std::string& choice) const
{
    // Must be reached from within `CreateTween`, where `InitIfNeeded` catches it.
    throw std::invalid_argument(Format("{0} is not supported in {1}", choice, GetType()->Desc.Name));
}

void ConfigurableTweenGroupElement::RefuseTarget(const SceneObject& target, const std::type_info& needed) const
{
    throw std::invalid_argument(
        Format("{0} needs a {1} on {2}", GetType()->Desc.Name, ObjectType::NameOf(needed), target.Path()));
}
}
