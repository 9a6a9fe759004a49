#include "Client/CameraSystem/CameraCollisionHandler.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"

namespace Game
{
DESCRIBE_TYPE(CameraCollisionHandler, Component, FIELD(_layerMask), FIELD(_minDistance), FIELD(_clearDistance),
              FIELD(_sideOffset), FIELD(_collisionSmoothTime), FIELD(_resetToNormalSmoothTime));

namespace
{
/// The share of the subject's sinking in the picture that the camera follows; the rest shows more of the road.
constexpr float TiltShare = 0.35f;
/// In metres. What is no wider opens before the subject, and would only make the camera jump.
constexpr float WidthOfPosts = 1;
/// In metres. From inside a narrower gap, such as that between two houses, one sees little but its walls.
constexpr float WidthOfGaps = 1.6f;
/// Above this cosine a wall stands across the way back. Those of a passage run along it, and leave the camera its room.
constexpr float AcrossCosine = 0.5f;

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
    TiltToSubject();
}

void CameraCollisionHandler::LateTick()
{
    Transform& camera = InputParams().Camera->GetTransform();
    const std::optional<Vector3> freePlace = FindFreePlace();
    camera.SetLocalPosition(SmoothDamp(camera.LocalPosition(), freePlace.value_or(Vector3::Zero), _cameraVelocity,
                                       freePlace ? _collisionSmoothTime : _resetToNormalSmoothTime, Time::Delta()));
    TiltToSubject();
}

void CameraCollisionHandler::TiltToSubject()
{
    Transform& camera = InputParams().Camera->GetTransform();
    if (!InputParams().Camera->Subject)
        return;
    const Vector3 subject = camera.Parent()->PointToLocal(InputParams().Camera->Subject->Position());
    const auto degreesDown = [](Vector3 way) { return Math::Degrees(std::atan2(-way.Y, way.WithY(0).Length())); };
    const float angle = degreesDown(subject - camera.LocalPosition());
    const float steeper = std::max(0.f, angle - degreesDown(subject));
    // Without the road the subject soon comes to the middle, and does not jump there.
    const float tilt = _showsRoad ? TiltShare * steeper : std::max(0.f, std::min(2 * steeper, angle));
    camera.SetLocalRotation(Quaternion::FromAngleAxis(tilt, Vector3::Right));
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
        if (const auto hit = FindWall({target, way.Normalized()}, way.Length()))
        {
            freeDistance = std::min(freeDistance, hit->Distance);
            isLeftBlocked |= point.X < 0;
            isRightBlocked |= point.X > 0;
        }
    }
    const Vector3 back = desired.Position() - target;
    const Vector3 across = desired.Right() * WidthOfGaps;
    const auto isAcross = [&](const std::optional<CastHit>& wall) {
        return wall && Dot(wall->Normal, -back.Normalized()) > AcrossCosine;
    };
    // Into a gap one sees farther than to the walls beside it, but not so to a plain wall at a slant.
    const auto wallBehind = FindWall({target, back.Normalized()}, back.Length());
    const float depth = wallBehind ? wallBehind->Distance : back.Length();
    // The subject is seldom before the middle of a gap.
    for (const float share : {0.25f, 0.5f, 0.75f})
    {
        const auto leftWall = FindWall({target - across * share, back.Normalized()}, back.Length());
        const auto rightWall = FindWall({target + across * (1 - share), back.Normalized()}, back.Length());
        if (isAcross(leftWall) && isAcross(rightWall) && depth > std::max(leftWall->Distance, rightWall->Distance))
            freeDistance = std::min({freeDistance, leftWall->Distance, rightWall->Distance});
    }
    if (freeDistance == Math::Infinity)
        return std::nullopt;

    const float distance = std::max(_minDistance, freeDistance - camera.Near);
    const float shift = _sideOffset * static_cast<float>(isLeftBlocked - isRightBlocked);
    const Vector3 place = MoveTowards(target, desired.Position(), distance);
    return desired.PointToLocal(place + Vector3::Up * FreeHeightAbove(place, distance)) + Vector3::Right * shift;
}

float CameraCollisionHandler::FreeHeightAbove(Vector3 place, float distance) const
{
    if (distance >= _clearDistance)
        return 0;
    const float height = _clearDistance - distance;
    const float margin = 2 * InputParams().Camera->Near;
    const auto ceiling = FindWall({place, Vector3::Up}, height + margin);
    return ceiling ? std::max(0.f, ceiling->Distance - margin) : height;
}

std::optional<CastHit> CameraCollisionHandler::FindWall(const Ray& ray, float length) const
{
    for (const CastHit& hit : Physics::CastRayAll(ray, length, {.Layers = _layerMask}))
        if (const Vector3 size = hit.Collider->WorldBounds().Size; std::max(size.X, size.Z) > WidthOfPosts)
            return hit;
    return std::nullopt;
}
}
