#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Engine/Animation/Animator.h"

namespace Game
{
/// Clips by the names of those they replace.
using ClipOverrides = ClipsByName;

/// Marks a state that ends a stunt.
class StuntEndStateMachineTrigger final : public StateSignals
{
    OBJECT_TYPE(StuntEndStateMachineTrigger)
};

/// Marks a state that holds a stunt's pose.
class StuntDemoTrigger final : public StateSignals
{
    OBJECT_TYPE(StuntDemoTrigger)
};

/// Marks a state that starts a stunt.
class SuntStartStateMachineTrigger final : public StateSignals
{
    OBJECT_TYPE(SuntStartStateMachineTrigger)

    int StuntID() const { return _stuntID; }
    /// Seconds; 1 without a clip.
    float StateDuration() const;

private:
    int _stuntID = 0;
    Ref<AnimationClip> _clip;
    float _stateSpeed = 1;
};

/// Tells a skin's animator what the bike does (see `AnimatorParameters`), and is the way in for stunts. Bike and rider
/// each have one. Switched off, it reports no stunt; switched on again, the rider gets on anew.
class BikeAnimationController final : public BikeFx
{
    GAME_COMPONENT(BikeAnimationController, BikeFxParams)

    /// None on a skin that is not animated; then nothing here has an effect.
    Ref<Animator> GetAnimator() const { return _animator; }
    bool IsActive() const { return _animator && _animator->IsEnabled(); }
    /// Either way the animator starts afresh. One that is off holds the pose that fits the bike at this moment.
    void SetAnimatorActive(bool isActive);

    /// For this use of the skin: the farther it is from the camera, the less often it is posed.
    void SpareEffort() { _sparesEffort = true; }
    /// Counts for this use of the skin; none keeps the template's controller.
    void SetAnimatorOverrideController(Ref<AnimatorController> controller);
    /// Lets `OverrideClips` work, until the skin is disposed.
    void CreateWrapper() { _takesOverrides = true; }
    /// Names that the controller lacks are ignored.
    void OverrideClips(const ClipOverrides& overrides);

    void SetStuntButton(int stuntButton);
    void InterruptStunt();
    /// Fires when a state with a `StuntEndStateMachineTrigger` is entered.
    Observable<StateMoment> StuntFinished() const { return _stuntFinished; }

    void PlayGetOnBikeAnimation();
    void TriggerRareIdle();
    void SetGearSwitch();
    void SetInAir(bool isInAir);

protected:
    void Init() override;
    void OnEnabled() override;
    void OnDisabled() override { _stuntTriggers.Clear(); }
    void OnDestroyed() override;

private:
    void OnLateFrame() override;
    void WatchStuntEnds();
    void WriteParameters();
    void Fire(AnimatorKey trigger);

    Ref<Animator> _animator;
    /// Seconds between two invitations to fidget.
    float _rareIdleDelay = 5;

    ReactiveCommand<StateMoment> _stuntFinished;
    DisposableGroup _stuntTriggers;
    bool _takesOverrides = false;
    bool _sparesEffort = false;
};
}
