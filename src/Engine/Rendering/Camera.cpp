/*
 * Picks the camera for the screen and converts points between the world, the view, pixels and clip
 * space. HalfExtentAt gives the size of the picture at a depth, and the conversions, the
 * visibility test and the clip matrix all build on it. Sees and WorldToClip also share one far
 * end, so what is culled by distance agrees with what the matrix cuts off.
 */
#include "Engine/Rendering/Camera.h"

#include "Engine/Rendering/Presentation.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE_TYPE(Camera, Component, FIELD(FieldOfView), FIELD(Near), FIELD(Far), FIELD(OrthographicSize), FIELD(Priority),
              FIELD(VisibleLayers), FIELD(Background), FIELD(Target), FIELD(Subject));

namespace
{
/// The view distance holds only where there is fog to hide the end.
float ViewEndOf(const Camera& camera)
{
    const bool hasFog = !camera.Background && !camera.OrthographicSize;
    return hasFog ? std::min(camera.Far, Presentation::ViewDistance()) : camera.Far;
}

Vector3 ToView(const Transform& eye, Vector3 world)
{
    return eye.DirectionToLocal(world - eye.Position());
}
}

Camera* Camera::Main()
{
    Camera* best = nullptr;
    for (Camera* camera : Running())
        if (!camera->Target && (!best || camera->Priority >= best->Priority))
            best = camera;
    return best;
}

Vector3 Camera::WorldToScreen(Vector3 world) const
{
    const Vector3 seen = ToView(GetTransform(), world);
    const Vector2 half = HalfExtentAt(seen.Z);
    // Runs from -1 to 1 across the picture. Perspective has no extent at depth 0, so such a point
    // goes to the centre instead of being divided by zero.
    const Vector2 offset = half.Y == 0 ? Vector2::Zero : Vector2{seen.X / half.X, seen.Y / half.Y};
    return Vector3::FromXY(Scale(offset + Vector2::One, PixelSize()) / 2, seen.Z);
}

Vector3 Camera::ScreenToWorld(Vector3 screen) const
{
    const Vector2 size = PixelSize();
    const Vector2 offset = Vector2{screen.X / size.X, screen.Y / size.Y} * 2 - Vector2::One;
    const Vector3 seen = Vector3::FromXY(Scale(offset, HalfExtentAt(screen.Z)), screen.Z);
    return GetTransform().Position() + GetTransform().DirectionToWorld(seen);
}

Ray Camera::ScreenToRay(Vector2 screen) const
{
    const Vector3 origin = ScreenToWorld(Vector3::FromXY(screen, Near));
    return {origin, ScreenToWorld(Vector3::FromXY(screen, Far)) - origin};
}

bool Camera::Sees(Vector3 center, float radius) const
{
    const Vector3 seen = ToView(GetTransform(), center);
    const Vector2 half = HalfExtentAt(seen.Z);
    // Growth of the picture per metre of depth, zero without perspective. It tilts the side
    // planes, so a sphere reaches further along x and y than its radius: at 60 degrees slope.Y is
    // 0.577, and a radius of 1 counts as 1.155.
    const Vector2 slope = HalfExtentAt(1) - HalfExtentAt(0);
    return seen.Z + radius >= Near && seen.Z - radius <= ViewEndOf(*this) &&
           std::abs(seen.X) <= half.X + radius * std::hypot(1.0f, slope.X) &&
           std::abs(seen.Y) <= half.Y + radius * std::hypot(1.0f, slope.Y);
}

Vector2 Camera::PixelSize() const
{
    return Target ? Vector2{static_cast<float>(Target->Width()), static_cast<float>(Target->Height())} : Screen::Size();
}

Matrix4 Camera::WorldToClip() const
{
    const Vector2 half = HalfExtentAt(1);
    const float far = ViewEndOf(*this);
    const float range = far - Near;
    Matrix4 lens;
    lens.At(0, 0) = 1 / half.X;
    lens.At(1, 1) = 1 / half.Y;
    // Depth maps to -1 at Near and to 1 at the far end. With perspective, w takes the depth
    // itself: at Near the z row gives -Near, which divided by a w of Near is -1.
    lens.Columns[2] = OrthographicSize ? Vector4{0, 0, 2 / range, 0} : Vector4{0, 0, (far + Near) / range, 1};
    lens.Columns[3] =
        OrthographicSize ? Vector4{0, 0, -(far + Near) / range, 1} : Vector4{0, 0, -2 * far * Near / range, 0};

    const Quaternion back = GetTransform().Rotation().Inverse();
    return lens * Matrix4::FromPose(back * -GetTransform().Position(), back);
}

Vector2 Camera::HalfExtentAt(float depth) const
{
    const float height = OrthographicSize.value_or(std::tan(Math::Radians(FieldOfView / 2)) * depth);
    const Vector2 size = PixelSize();
    return {height * size.X / size.Y, height};
}
}
