/*
 * Takes a skin from the pool and hangs it below the car, then moves it apart from the car so that
 * it lies on the road. `UpdatePositionAndRotation` does so with one ray below each axle, and
 * `ResetPositionAndRotation` puts the skin back in its place. The skin exists from `Init` until
 * disposal, and most methods do nothing without it.
 */
#include "Client/Traffic/CarView.h"

#include "Client/Traffic/CarSkin.h"
#include "Client/Traffic/CarSpawnSettings.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Runtime/TemplatePool.h"

#include <utility>

namespace Game
{
DESCRIBE_TYPE(CarView, Component, FIELD(_roadLayerMask), FIELD(_maxDistance), FIELD(_rotateSpeed), FIELD(_moveSpeed),
              FIELD(_frontAxle), FIELD(_rearAxle));

void CarView::Init()
{
    const auto& [pool, id, settings] = InputParams();
    // With four skins, ids 0 to 3 are used as they are, while 4 or -1 gives skin 0. An empty list
    // makes `at` throw.
    const CarSkinData& data = settings->CarSkins.at(id >= 0 && id < std::ssize(settings->CarSkins) ? id : 0);
    _skin = &pool->Get(data.CarSkin, {data.Paint}, &GetSceneObject()).AddTo(Disposables());
    _skin->GetTransform().SetLocalPose(Vector3::Zero, Quaternion::Identity);
    // Once disposed, the view must not touch a skin that belongs to the pool again.
    AtDispose([this] { _skin = nullptr; });
}

// Unlike the methods below, this needs an initialised view.
Observable<> CarView::NearMiss() const
{
    return _skin->NearMiss();
}

void CarView::ShowVisual()
{
    if (_skin)
        _skin->ShowVisual();
}

void CarView::HideVisual()
{
    if (_skin)
        _skin->HideVisual();
}

void CarView::UpdatePositionAndRotation()
{
    if (!_skin || !_skin->IsShowing())
        return;
    // Time is summed before the pace is asked, so a look after several skipped frames eases by all
    // of them together.
    _secondsSinceLook += Time::Delta();
    if (!_looks.IsDue(GetTransform().Position()))
        return;
    const float seconds = std::exchange(_secondsSinceLook, 0);
    const auto groundBelow = [this](const Transform& axle) {
        return Physics::CastRay({axle.Position(), Vector3::Down}, _maxDistance, {.Layers = _roadLayerMask});
    };
    const std::optional<CastHit> front = groundBelow(*_frontAxle);
    const std::optional<CastHit> rear = groundBelow(*_rearAxle);
    if (!front || !rear)
        return;

    const Transform& car = GetTransform();
    Transform& skin = _skin->GetTransform();
    // The sum of both normals points midway between them, which tilts the car by the average slope
    // and keeps its heading.
    const Quaternion lying = Quaternion::FromTo(car.Up(), front->Normal + rear->Normal) * car.Rotation();
    // Grows with the square of the distance between the two hits: at 3 m, speed 10 and 0.02 s the
    // skin may move 10 * 9 * 0.02 = 1.8 m.
    const float reach = _moveSpeed * (front->Point - rear->Point).LengthSquared() * seconds;
    skin.SetPose(MoveTowards(skin.Position(), (front->Point + rear->Point) / 2, reach),
                 Approximately(skin.Rotation(), lying) ? lying : Slerp(skin.Rotation(), lying, _rotateSpeed * seconds));
}

void CarView::ResetPositionAndRotation()
{
    if (!_skin)
        return;
    Transform& skin = _skin->GetTransform();
    if (!Approximately(skin.LocalRotation(), Quaternion::Identity) ||
        !Approximately(skin.LocalPosition(), Vector3::Zero))
        skin.SetLocalPose(Vector3::Zero, Quaternion::Identity);
}

void CarView::ShiftSkin(Vector3 offset)
{
    if (_skin)
        _skin->ShiftVisual(offset);
}
}
