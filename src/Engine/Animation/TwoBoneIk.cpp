#include "Engine/Animation/TwoBoneIk.h"

#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE_TYPE(TwoBoneIk, Component, FIELD(_tip), FIELD(_target), FIELD(_hint), FIELD(_weight), FIELD(_turnsTip));

namespace
{
void Aim(Transform& joint, Vector3 from, Vector3 to)
{
    const Vector3 origin = joint.Position();
    joint.SetRotation(Quaternion::FromTo(from - origin, to - origin) * joint.Rotation());
}
}

void TwoBoneIk::Solve()
{
    if (!_tip || !_tip->Parent() || !_tip->Parent()->Parent())
        return;
    const std::array<Transform*, 3> joints = {_tip->Parent()->Parent(), _tip->Parent(), _tip.Get()};

    // A joint that no animation has written since still holds the last result, which must not be built upon.
    for (size_t index = 0; index < joints.size(); ++index)
    {
        if (joints[index]->LocalRotation() == _turns[index].After)
            joints[index]->SetLocalRotation(_turns[index].Before);
        else
            _turns[index].Before = joints[index]->LocalRotation();
    }

    const bool reaches = _target && _weight > 0;
    if (reaches)
        Reach(*joints[0], *joints[1], *joints[2]);
    for (size_t index = 0; index < joints.size(); ++index)
    {
        if (reaches)
            joints[index]->SetLocalRotation(Slerp(_turns[index].Before, joints[index]->LocalRotation(), _weight));
        _turns[index].After = joints[index]->LocalRotation();
    }
}

void TwoBoneIk::Reach(Transform& upper, Transform& middle, Transform& tip) const
{
    const Vector3 root = upper.Position();
    const Vector3 goal = _target->Position();
    const Vector3 direction = (goal - root).Normalized();
    if (direction == Vector3::Zero)
        return;
    const float upperLength = Distance(root, middle.Position());
    const float lowerLength = Distance(middle.Position(), tip.Position());
    const float distance = Distance(root, goal);

    Aim(upper, tip.Position(), goal);
    Vector3 bend = ProjectOnPlane((_hint ? _hint->Position() : middle.Position()) - root, direction).Normalized();
    if (bend == Vector3::Zero)
        bend = Perpendicular(direction);

    // The law of cosines gives where the middle joint lies along the way to the goal, and how far beside it.
    const float along =
        Math::Clamp((distance * distance + upperLength * upperLength - lowerLength * lowerLength) / (2 * distance),
                    -upperLength, upperLength);
    const float beside = std::sqrt(std::max(0.0f, upperLength * upperLength - along * along));

    // Swinging the whole limb into the plane of the bend first keeps the middle joint a hinge.
    const float swing = SignedAngle(ProjectOnPlane(middle.Position() - root, direction).Normalized(), bend, direction);
    upper.SetRotation(Quaternion::FromAngleAxis(swing, direction) * upper.Rotation());
    Aim(upper, middle.Position(), root + direction * along + bend * beside);
    Aim(middle, tip.Position(), goal);
    if (_turnsTip)
        tip.SetRotation(_target->Rotation());
}
}
