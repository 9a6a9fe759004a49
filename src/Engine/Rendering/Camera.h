#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Matrix4.h"
#include "Engine/Base/Ray.h"
#include "Engine/Rendering/ListedComponent.h"
#include "Engine/Scene/Layers.h"

namespace Engine
{
class Texture;

/// Looks along its object's z axis. Of the running cameras without a target, the one of highest priority makes the
/// picture on the screen; among equals, the one enabled last.
class Camera final : public ListedComponent<Camera>
{
    OBJECT_TYPE(Camera)

    /// Null when no camera looks at the screen.
    static Camera* Main();

    /// x and y in pixels from the lower left corner; z is the distance ahead of the camera, negative behind it.
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    Ray ScreenToRay(Vector2 screen) const;
    /// Whether any part of a sphere is in the field of view and between the near and the far plane.
    bool Sees(Vector3 center, float radius = 0) const;

    /// The size of the screen, or of the target.
    Vector2 PixelSize() const;
    /// Leads from the world to the device's clip space, which is where left-handed becomes right-handed.
    Matrix4 WorldToClip() const;

    /// Vertical, in degrees.
    float FieldOfView = 60;
    float Near = 0.2f;
    float Far = 1000;
    /// Half the height seen, in metres; if set, there is no perspective.
    std::optional<float> OrthographicSize;
    int Priority = 0;
    LayerMask VisibleLayers = LayerMask::All();
    /// Takes the place of the sky and switches the fog off.
    std::optional<Color> Background;
    /// A texture to draw into, for overlays and materials to show. Its pixels on the processor's side stay as they are.
    Ref<Texture> Target;
    /// What the picture is of. Whatever throws shadows opens where it would come between this and the camera.
    Ref<Transform> Subject;

private:
    /// Half the width and height seen at a distance.
    Vector2 HalfExtentAt(float depth) const;
};
}
