/*
 * Gives a real camera the view of whichever virtual camera is live and glides between views on a
 * switch. In each late frame the director looks up the live one, lets it track its target, and
 * writes a mix of its pose and the pose held at the last switch to its own object, and the mixed
 * lens to the `Camera` there. Tracking carries a smoothed anchor and frame from one call to the
 * next; `Snap` makes the next call jump to the target.
 */
#include "Engine/Rendering/VirtualCamera.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/SceneObject.h"

#include <utility>

namespace Engine
{
DESCRIBE_TYPE(VirtualCamera, Component, FIELD(Priority), FIELD(FieldOfView), FIELD(BlendSeconds), FIELD(Follow),
              FIELD(Mode), FIELD(Offset), FIELD(MoveLag), FIELD(TurnLag), FIELD(LookAt), FIELD(LookOffset));
DESCRIBE_TYPE(CameraDirector, Component);

namespace
{
/// The share of the remaining way to go in `seconds`; the same motion at every frame rate.
float CatchUpShare(float lag, float seconds)
{
    // With a lag of 0.5 s, a step of 0.1 s covers 1 - e^-0.2, about 18 %, and two steps of 0.05 s
    // end at the same place. A lag of 0 must not reach the division, and arrives at once.
    return lag > 0 ? 1 - std::exp(-seconds / lag) : 1;
}
}

VirtualCamera* VirtualCamera::Live()
{
    VirtualCamera* best = nullptr;
    for (VirtualCamera* camera : Running())
        if (!best || camera->Priority >= best->Priority)
            best = camera;
    return best;
}

void VirtualCamera::Track(float seconds)
{
    Transform& own = GetTransform();
    if (Follow)
    {
        _anchor = _hasPose ? Lerp(_anchor, Follow->Position(), CatchUpShare(MoveLag, seconds)) : Follow->Position();
        _frame = _hasPose ? Slerp(_frame, FrameOfTarget(), CatchUpShare(TurnLag, seconds)) : FrameOfTarget();
        own.SetPose(_anchor + _frame * Offset, _frame);
    }
    // Lagging behind a pose that is no number would never end.
    _hasPose = Follow && own.Position().IsFinite();
    if (LookAt)
    {
        const Vector3 up = Follow && Mode == FollowMode::Locked ? _frame * Vector3::Up : Vector3::Up;
        own.SetRotation(Quaternion::LookRotation(LookAt->Position() + _frame * LookOffset - own.Position(), up));
    }
}

Quaternion VirtualCamera::FrameOfTarget() const
{
    if (Mode != FollowMode::Heading)
        return Mode == FollowMode::Locked ? Follow->Rotation() : Quaternion::Identity;
    constexpr float ShortestHeading = 0.1f; // pointing straight up or down, the target has none
    const Vector3 heading = Follow->Forward().WithY(0);
    // For a forward of length 1, the limit is met within about 6 degrees of the vertical. The last
    // frame then stays, so that the view does not spin.
    return heading.Length() > ShortestHeading ? Quaternion::LookRotation(heading) : _frame;
}

void CameraDirector::OnLateFrame()
{
    VirtualCamera* live = VirtualCamera::Live();
    Camera* camera = GetSceneObject().Find<Camera>();
    if (!live || !camera)
        return;

    if (live != _live.Get())
    {
        _live = live;
        // Its anchor dates from when it was last tracked, so lagging on from there would sweep the
        // view across the scene.
        live->Snap();
        _blend = std::exchange(_hasHadView, true) ? 0 : 1;
        // Read before this object is moved, so a switch in the middle of a blend sets out from the
        // mixed view last shown.
        _fromPosition = GetTransform().Position();
        _fromRotation = GetTransform().Rotation();
        _fromFieldOfView = camera->FieldOfView;
    }
    live->Track(Time::Delta());

    _blend = live->BlendSeconds > 0 ? std::min(1.0f, _blend + Time::UnscaledDelta() / live->BlendSeconds) : 1;
    const Transform& view = live->GetTransform();
    const float left = Math::SmoothStep(1, 0, _blend);
    if (left > 0)
        GetTransform().SetPose(Lerp(view.Position(), _fromPosition, left), Slerp(view.Rotation(), _fromRotation, left));
    else
        GetTransform().SetPose(view.Position(), view.Rotation());
    camera->FieldOfView = Math::Lerp(live->FieldOfView, _fromFieldOfView, left);
}
}
