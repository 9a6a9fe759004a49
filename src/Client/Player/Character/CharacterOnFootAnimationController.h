#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Animator;
}

namespace Game
{
class CharacterMotor;

struct CharacterOnFootAnimationControllerParams
{
    Ref<Animator> CharacterAnimator;
    /// Without one the rider stands.
    Ref<Game::CharacterMotor> CharacterMotor;
};

/// While it is switched on, it tells the rider's animator how the rider walks.
class CharacterOnFootAnimationController final : public InitializableComponent<CharacterOnFootAnimationControllerParams>
{
    GAME_COMPONENT(CharacterOnFootAnimationController, CharacterOnFootAnimationControllerParams)

    void TriggerRareIdle();

protected:
    void OnEnabled() override;
    void OnDisabled() override { _rareIdle.Clear(); }

private:
    void OnLateFrame() override;

    /// Seconds between two invitations to fidget.
    float _rareIdleDelay = 5;

    DisposableSlot _rareIdle;
};
}
