#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Engine
{
class MeshVisual;
}

namespace Game
{
/// Turns its object to face a target whenever it is told to.
class TargetBillboardBase : public Component
{
    RECORD(TargetBillboardBase)

    /// None also turns the object back.
    void SetTarget(Ref<Transform> target);
    const ReadOnlyProperty<Ref<Transform>>& LookTarget() const { return _lookTarget; }
    virtual bool IsShowing() const = 0;
    bool IsNeedToUpdate() const { return _lookTarget.Value() && IsShowing(); }
    void UpdateVisual();
    /// Gives it the angles that the object was created with on the locked axes.
    Quaternion LockAxes(Quaternion rotation) const;

    Vector3 Position() const { return GetTransform().Position(); }
    /// Whether its place can change after it was made.
    bool CanMove() const { return _canMove; }

protected:
    /// An override calls this one.
    void OnCreated() override { _initialAngles = GetTransform().Rotation().ToEuler(); }

private:
    /// A billboard that stands still is turned only while the camera is near.
    bool _canMove = false;
    bool _lockX = true;
    bool _lockY = false;
    bool _lockZ = true;
    /// Its forward axis points away from the target, which is how a panel or a canvas is seen from its front.
    bool _invertDirection = true;

    Vector3 _initialAngles;
    ReactiveProperty<Ref<Transform>> _lookTarget;
};

/// Faces the camera while the player is in the city. It finds the manager that turns it by itself.
class GamePlayTargetBillboard final : public TargetBillboardBase
{
    OBJECT_TYPE(GamePlayTargetBillboard)

    /// True while it runs and the first mesh on or below its object, if there is one, is on the screen.
    bool IsShowing() const override;
    bool HasStarted() const { return _hasStarted; }

private:
    void OnStarted() override;
    void OnDestroyed() override;

    Ref<MeshVisual> _visual;
    bool _hasStarted = false;
};
}
