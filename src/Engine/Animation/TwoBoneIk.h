#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
/// Bends an arm or a leg so that its tip lies on a target, in the late frame and on top of the animated pose.
/// The two joints that bend are the tip's parent and grandparent. A target out of reach is pointed at.
class TwoBoneIk : public Component
{
    OBJECT_TYPE(TwoBoneIk)

    void SetTip(Ref<Transform> tip) { _tip = tip; }
    Ref<Transform> Target() const { return _target; }
    void SetTarget(Ref<Transform> target) { _target = target; }
    /// Where the elbow or knee points. Without it the limb bends as it does in the animation.
    void SetHint(Ref<Transform> hint) { _hint = hint; }
    /// 0 leaves the animated pose, 1 holds the target.
    float Weight() const { return _weight; }
    void SetWeight(float weight) { _weight = weight; }

    /// What every late frame does; call it after moving the target later than that.
    void Solve();

private:
    struct Turn
    {
        Quaternion Before;
        Quaternion After;
    };

    void OnLateFrame() override { Solve(); }
    void Reach(Transform& upper, Transform& middle, Transform& tip) const;

    Ref<Transform> _tip;
    Ref<Transform> _target;
    Ref<Transform> _hint;
    float _weight = 1;
    /// Whether the tip also takes the target's rotation.
    bool _turnsTip = true;

    /// The local rotations of the three joints at the last solve.
    std::array<Turn, 3> _turns;
};
}
