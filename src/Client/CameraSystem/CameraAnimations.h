#pragma once

#include "Engine/Animation/StateSignals.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Animator;
}

namespace Game
{
class IPlayer;

/// Marks the state of a camera's animator that plays a jump.
class CameraJumpStateMachineTrigger final : public StateSignals
{
    OBJECT_TYPE(CameraJumpStateMachineTrigger)
};

struct CameraAnimationsParams
{
    Ref<IPlayer> Player;
};

/// Tells a camera's animator what the bike does, for a rig that is keyed instead of moved by reactions.
class CameraAnimations final : public InitializableComponent<CameraAnimationsParams>
{
    GAME_COMPONENT(CameraAnimations, CameraAnimationsParams)

    static constexpr const char* StuntRampTag = "StuntRamp";
    static constexpr int BaseLayerIndex = 1;

    void SetJumpWeight(float weight) const;
    void SetLandWeight(float weight) const;
    void SetBaseLayerWeight(float weight) const;

protected:
    void Init() override;

private:
    Ref<Animator> _animator;
};
}
