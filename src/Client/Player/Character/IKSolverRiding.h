#pragma once

#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Bike/Stunts/StuntsSettings.h"

namespace Engine
{
class Animator;
class TwoBoneIk;
}

namespace Game
{
struct IKSolverRidingParams
{
    Ref<Engine::Animator> Animator;
    BikeIkSettings Bike;
};

/// Fits a rider to any bike: the hips to the seat, the hands to the grips and the feet to the pegs. Clips say how
/// firmly, through the parameters "IKWeightHandL", "IKWeightHandR", "IKWeightFootL", "IKWeightFootR" and
/// "IKWeightPelvis"; "FootDown" takes the left foot from its peg to the ground. It rests while the animator does.
class IKSolverRiding final : public InitializableComponent<IKSolverRidingParams>
{
    GAME_COMPONENT(IKSolverRiding, IKSolverRidingParams)

    void SetStuntIKSettings(const StuntIKSettings& settings) { _stuntIKSettings = settings; }
    /// What every late frame does. Nothing happens unless it is initialised with all places of a bike.
    void Solve();

protected:
    void Init() override;

private:
    void OnLateFrame() override;

    /// All four are switched off: they are solved from here, after the hips.
    Ref<TwoBoneIk> _ikConstraintLeftHand;
    Ref<TwoBoneIk> _ikConstraintRightHand;
    Ref<TwoBoneIk> _ikConstraintLeftFoot;
    Ref<TwoBoneIk> _ikConstraintRightFoot;
    /// The parent of the hips, which clips move from there. It is a child of this object.
    Ref<Transform> _seat;
    /// Where that is on a rider who stands.
    Vector3 _standingSeat;
    /// Is moved between peg and ground.
    Ref<Transform> _leftFootTarget;

    StuntIKSettings _stuntIKSettings;
};
}
