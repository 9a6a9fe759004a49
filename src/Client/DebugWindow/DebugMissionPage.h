#pragma once

#include "Client/DebugWindow/DebugPage.h"
#include "Engine/Base/Vector3.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
/// Starts a mission right before the rider, in the place of whatever mission is running.
class DebugMissionPage final : public DebugPage
{
    OBJECT_TYPE(DebugMissionPage)

    void Init() override;
    void OnWorldUnloaded() override;

private:
    void AddControls();
    void FillMechanisms();
    Task<> StartFollowMission();
    void StartDeliveryMission();
    /// False in the garage too.
    bool HasRider() const;
    void CancelAnyCurrentMission() const;
    /// So many metres before the rider, at the same height.
    Vector3 GetTargetPosition(float distance) const;

    /// The side task of deliveries.
    Ref<DropDown> _deliveryDrop;

    Ref<DebugActionAbstract> _followButton;
    /// What was begun in the present world, and ends with it.
    DisposableGroup _disposable;
};
}
