#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Rendering/ListedComponent.h"

namespace Engine
{
/// How much of the followed object's rotation turns the offsets with it.
enum class FollowMode
{
    World,   ///< the offsets never turn
    Heading, ///< they turn with the object about the vertical
    Locked,  ///< they turn with the object about all axes
};
DESCRIBE_ENUM(FollowMode, World, Heading, Locked)

/// A point of view that draws nothing itself: a `CameraDirector` gives its pose and lens to the real camera.
class VirtualCamera final : public ListedComponent<VirtualCamera>
{
    OBJECT_TYPE(VirtualCamera)

    /// The running one of highest priority; among equals, the one enabled last. Null if none runs.
    static VirtualCamera* Live();

    /// Drops the lag once, after the target was put somewhere else.
    void Snap() { _hasPose = false; }

    int Priority = 0;
    /// Vertical, in degrees.
    float FieldOfView = 60;
    /// How long the picture takes to travel here from the view before; 0 cuts.
    float BlendSeconds = 0;

    /// Without one, the object stays where it is put.
    Ref<Transform> Follow;
    FollowMode Mode = FollowMode::Heading;
    Vector3 Offset{0, 2, -5};
    /// Seconds by which the view lags behind the target's moves, and behind its turns.
    float MoveLag = 0;
    float TurnLag = 0;

    /// Without one, the view turns like the offsets, or keeps its rotation if it follows nothing.
    Ref<Transform> LookAt;
    Vector3 LookOffset;

private:
    friend class CameraDirector;

    void Track(float seconds);
    Quaternion FrameOfTarget() const;

    Vector3 _anchor;
    Quaternion _frame;
    bool _hasPose = false;
};

/// Moves the camera on its object to the live virtual camera, in every late frame.
class CameraDirector final : public Component
{
    OBJECT_TYPE(CameraDirector)

private:
    void OnLateFrame() override;

    Ref<VirtualCamera> _live;
    bool _hasHadView = false;
    /// The view that the blend sets out from, and how much of the blend is done, 0..1.
    Vector3 _fromPosition;
    Quaternion _fromRotation;
    float _fromFieldOfView = 0;
    float _blend = 1;
};
}
