/*
 * Derives the camera's vertical field of view from its pixel size, on enabling and in each frame.
 */
#include "Client/CameraSystem/CameraWidthKeeper.h"

#include "Engine/Base/Math.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(CameraWidthKeeper, Component, FIELD(_fieldOfView));

void CameraWidthKeeper::Fit() const
{
    constexpr float UsualAspect = 16 / 9.0f;
    Camera& camera = *Ref(GetSceneObject().Find<Camera>());
    const Vector2 size = camera.PixelSize();
    // At 1024 by 768 this is 1.33; at 16:9 or wider it stays 1. The inner `max` prevents a
    // division by a zero width.
    const float widening = std::max(1.0f, UsualAspect * size.Y / std::max(size.X, 1.0f));
    // Width grows with the tangent of the half angle, not with the angle. Starting from
    // `_fieldOfView` keeps repeated calls from adding up.
    camera.FieldOfView = 2 * Math::Degrees(std::atan(std::tan(Math::Radians(_fieldOfView / 2)) * widening));
}
}
