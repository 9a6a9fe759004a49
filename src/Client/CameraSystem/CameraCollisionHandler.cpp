#include "Client/CameraSystem/CameraCollisionHandler.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"

namespace Game
{
DESCRIBE_TYPE(CameraCollisionHandler, Component, FIELD(_layerMask), FIELD(_minDistance), FIELD(_sideOffset),
              FIELD(_collisionSmoothTime), FIELD(_resetToNormalSmoothTime));

namespace
{
/// The camera's own place and the corners of its near plane, in its own axes.
std::array<Vector3, 5> ClipPoints(const Camera& camera)
{
    const float up = camera.Near * std::tan(Math::Radians(camera.FieldOfView / 2));
    const float right = up * camera.PixelSize().X / camera.PixelSize().Y;
    const float ahead = camera.Near;
    return {{{}, {-right, up, ahead}, {right, up, ahead}, {-right, -up, ahead}, {right, -up, ahead}}};
}
}

void CameraCollisionHandler::Init()
{
    Streams::EveryLateFrame().Subscribe([this] { LateTick(); }).AddTo(Disposables());
}

void CameraCollisionHandler::Snap()
{
    _cameraVelocity = {};
    InputParams().Camera->GetTransform().SetLocalPosition(FindFreePlace().value_or(Vector3::Zero));
}

void CameraCollisionHandler::LateTick()
{
    Transform& camera = InputParams().Camera->GetTransform();
    const std::optional<Vector3> freePlace = FindFreePlace();
    camera.SetLocalPosition(SmoothDamp(camera.LocalPosition(), freePlace.value_or(Vector3::Zero), _cameraVelocity,
                                       freePlace ? _collisionSmoothTime : _resetToNormalSmoothTime, Time::Delta()));
}

std::optional<Vector3> CameraCollisionHandler::FindFreePlace() const
{
    const Camera& camera = *InputParams().Camera;
    const Transform& desired = *camera.GetTransform().Parent();
    const Vector3 target = InputParams().Target->Position();

    float freeDistance = Math::Infinity;
    bool isLeftBlocked = false;
    bool isRightBlocked = false;
    for (const Vector3 point : ClipPoints(camera))
    {
        const Vector3 way = desired.PointToWorld(point) - target;
        if (const auto hit = Physics::CastRay({target, way.Normalized()}, way.Length(), {.Layers = _layerMask}))
        {
            freeDistance = std::min(freeDistance, hit->Distance);
            isLeftBlocked |= point.X < 0;
            isRightBlocked |= point.X > 0;
        }
    }
    if (freeDistance == Math::Infinity)
        return std::nullopt;

    const float distance = std::max(_minDistance, freeDistance - camera.Near);
    const float shift = _sideOffset * static_cast<float>(isLeftBlocked - isRightBlocked);
    return desired.PointToLocal(MoveTowards(target, desired.Position(), distance)) + Vector3::Right * shift;
}
}
