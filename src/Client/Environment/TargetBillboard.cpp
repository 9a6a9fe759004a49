/*
 * Turns an object towards a target on request, and enters the city variant with the current
 * manager. The manager sets the target and calls `UpdateVisual` for billboards that need it;
 * nothing here turns by itself.
 */
#include "Client/Environment/TargetBillboard.h"

#include "Client/Environment/GamePlayTargetBillboardsManager.h"
#include "Engine/Rendering/Visuals/Visibility.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_DERIVED(TargetBillboardBase, Component, FIELD(_canMove), FIELD(_lockX), FIELD(_lockY), FIELD(_lockZ),
                 FIELD(_invertDirection));
DESCRIBE_TYPE(GamePlayTargetBillboard, TargetBillboardBase);

void TargetBillboardBase::SetTarget(Ref<Transform> target)
{
    _lookTarget.SetValue(target);
    if (!target)
        GetTransform().SetLocalRotation(Quaternion::Identity);
}

void TargetBillboardBase::UpdateVisual()
{
    if (!_lookTarget.Value())
        return;
    const Vector3 towards = (_lookTarget.Value()->Position() - Position()).Normalized();
    // With the default locks only the yaw follows the target: a camera high above leaves X and Z
    // at their angles from creation.
    GetTransform().SetRotation(LockAxes(Quaternion::LookRotation(_invertDirection ? -towards : towards)));
}

Quaternion TargetBillboardBase::LockAxes(Quaternion rotation) const
{
    const Vector3 angles = rotation.ToEuler();
    return Quaternion::FromEuler(_lockX ? _initialAngles.X : angles.X, _lockY ? _initialAngles.Y : angles.Y,
                                 _lockZ ? _initialAngles.Z : angles.Z);
}

bool GamePlayTargetBillboard::IsShowing() const
{
    return IsRunning() && (!_visual || IsVisible(*_visual));
}

void GamePlayTargetBillboard::OnStarted()
{
    _visual = GetSceneObject().FindBelow<MeshVisual>(Inactive::Include);
    // Set even when there is no manager yet, since the manager's `Init` looks for this flag to
    // take in billboards that started before it.
    _hasStarted = true;
    if (auto* manager = GamePlayTargetBillboardsManager::Current())
        manager->Add(*this);
}

void GamePlayTargetBillboard::OnDestroyed()
{
    if (auto* manager = GamePlayTargetBillboardsManager::Current())
        manager->Remove(*this);
}
}
