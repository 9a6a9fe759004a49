/*
 * Turns an arrow towards the tracked target, and hides it while there is none or while the player
 * can see a watched one anyway. The tracker's stream replaces the target through SetTargetObject;
 * the end of this use passes null there, which lets go of the target and hides the arrow.
 */
#include "Client/Missions/GpsArrow.h"

#include "Client/Missions/IMission.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Rendering/Camera.h"

namespace Game
{
DESCRIBE_TYPE(GpsArrow, Component, FIELD(_arrow), FIELD(_tilt));

void GpsArrow::Init()
{
    InputParams()
        .MarkerPointTracker->GpsTarget()
        .Subscribe([this](const MarkerPointTracker::Target& target) { SetTargetObject(target); })
        .AddTo(Disposables());
    AtDispose([this] { SetTargetObject(nullptr); });
}

void GpsArrow::SetTargetObject(std::shared_ptr<const IGpsArrowTarget> target)
{
    _target = std::move(target);
    _arrow->GetSceneObject().SetActive(_target != nullptr);
    // Done at once, so that the arrow does not first show the direction of the previous target.
    OnFrame();
}

bool GpsArrow::IsInTheWay(const IGpsArrowTarget& target, const Camera& camera)
{
    // A target that is not watched keeps its arrow even in plain view.
    if (!target.IsWatched())
        return false;
    // To the middle and to both sides, so that a lamp post on the way hides nobody.
    constexpr float Height = 1;
    constexpr float Side = 1.5f;
    const Transform& eye = camera.GetTransform();
    const Vector3 middle = target.GpsArrowTargetPosition() + Vector3::Up * Height;
    static const LayerMask walls = LayerMask::FromStored({"Building", "Terrain"});
    const auto isSeen = [&](float side) {
        const Vector3 way = middle + eye.Right() * side - eye.Position();
        // The ray ends at the target, so a wall behind it does not count.
        return !Physics::CastRay({eye.Position(), way.Normalized()}, way.Length(), {.Layers = walls});
    };
    // One clear line of the three is enough. The camera's own check is needed too, as a target
    // behind it can also have a clear line.
    return camera.Sees(middle) && (isSeen(0) || isSeen(Side) || isSeen(-Side));
}

void GpsArrow::OnFrame()
{
    if (!_target)
        return;
    const Camera* eye = GetSceneObject().FindAbove<Camera>();
    // With no camera above this object, the arrow stays visible.
    _arrow->GetSceneObject().SetActive(!eye || !IsInTheWay(*_target, *eye));
    const Quaternion towards = Quaternion::LookRotation(_target->GpsArrowTargetPosition() - _arrow->Position());
    // The tilt is applied after the turn towards the target, about this object's right axis and
    // not the arrow's own.
    _arrow->SetRotation(Quaternion::FromAngleAxis(-_tilt, GetTransform().Right()) * towards);
}
}
