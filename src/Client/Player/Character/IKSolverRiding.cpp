/*
 * Bends a rider's pose to the bike after the animator has posed him. Each late frame it moves the
 * seat above the hips, picks a target for the left foot, and then solves the feet and the hands. A
 * limb's weight comes from a clip's curve, and the stunt settings can switch it off. `Init` solves
 * once at once, so the first pose already fits.
 */
#include "Client/Player/Character/IKSolverRiding.h"

#include "Engine/Animation/Animator.h"
#include "Engine/Animation/TwoBoneIk.h"
#include "Runtime/Build/Consts.h"

namespace Game
{
DESCRIBE_TYPE(IKSolverRiding, Component, FIELD(_ikConstraintLeftHand), FIELD(_ikConstraintRightHand),
              FIELD(_ikConstraintLeftFoot), FIELD(_ikConstraintRightFoot), FIELD(_seat), FIELD(_standingSeat),
              FIELD(_leftFootTarget));

namespace
{
constexpr AnimatorKey FootDown = "FootDown";

/// Metres by which a foot half way to the ground swings out and up, to clear the bike.
constexpr Vector3 FootArc{-0.08f, 0.06f, 0};
}

void IKSolverRiding::Init()
{
    Disposables().Clear();
    AtDispose([this] {
        // A rider who leaves the bike must not keep a stunt's settings or hips that are shifted to
        // its seat.
        _stuntIKSettings = {};
        _seat->SetLocalPosition(_standingSeat);
    });
    Solve();
}

void IKSolverRiding::OnLateFrame()
{
    if (const Ref<Animator> animator = InputParams().Animator;
        animator && animator->IsEnabled() && !animator->IsWaiting())
        Solve();
}

void IKSolverRiding::Solve()
{
    const auto& [animator, bike] = InputParams();
    if (!animator || !bike.IsComplete())
        return;
    // A limb that the stunt does not use gets weight 0, whatever the clip says.
    const auto weight = [&](bool isUsed, AnimatorKey parameter) { return isUsed ? animator->GetFloat(parameter) : 0; };
    const auto reach = [](TwoBoneIk& limb, Ref<Transform> target, float firmness) {
        limb.SetTarget(target);
        limb.SetWeight(firmness);
        limb.Solve();
    };

    // Hips go first because the limbs hang from them. The point is made local to this object, the
    // parent of `_seat`; weight 0 leaves the standing place and 1 reaches the bike's.
    const Vector3 seat = GetTransform().PointToLocal(bike.Pelvis->Position());
    _seat->SetLocalPosition(Lerp(_standingSeat, seat, weight(_stuntIKSettings.UsePelvisIK, Consts::HashPelvisCurve)));

    Ref<Transform> leftFoot = bike.LeftFoot;
    if (const float down = animator->GetFloat(FootDown); down > 0)
    {
        // The sine is 0 at both ends, so the foot leaves the peg and lands exactly on target. Half
        // way, at 0.5, it is 1 and adds the whole arc: 8 cm sideways and 6 cm up, in the rider's
        // axes.
        const Vector3 arc = GetTransform().DirectionToWorld(FootArc) * std::sin(down * Math::Pi);
        _leftFootTarget->SetPose(Lerp(leftFoot->Position(), bike.Ground->Position(), down) + arc,
                                 Slerp(leftFoot->Rotation(), bike.Ground->Rotation(), down));
        leftFoot = _leftFootTarget;
    }
    reach(*_ikConstraintLeftFoot, leftFoot, weight(_stuntIKSettings.UseLeftFootIK, Consts::HashLeftFootCurve));
    reach(*_ikConstraintRightFoot, bike.RightFoot, weight(_stuntIKSettings.UseRightFootIK, Consts::HashRightFootCurve));
    reach(*_ikConstraintLeftHand, bike.LeftHandle, weight(_stuntIKSettings.UseLeftHandIK, Consts::HashLeftHandCurve));
    reach(*_ikConstraintRightHand, bike.RightHandle,
          weight(_stuntIKSettings.UseRightHandIK, Consts::HashRightHandCurve));
}
}
