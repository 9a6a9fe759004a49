#pragma once

#include "Runtime/InitializableComponent.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class CameraDistanceCuller;
class FaceAligner;
class MoneyView;

/// The sign in the world that says what a check pays, "templates/checks/Sign". It is readable from both sides, and
/// left out from afar. `Init` takes the camera.
class RewardSign final : public InitializableComponent<Ref<Transform>>
{
    GAME_COMPONENT(RewardSign, Ref<Transform>)

    void Show(const RewardMoney& reward);

private:
    void Init() override;

    Ref<MoneyView> _moneyView;
    Ref<Transform> _transformCanvas;
    Ref<Transform> _transformRotatePoint;
    Ref<FaceAligner> _faceAligner;
    Ref<CameraDistanceCuller> _culler;

    DisposableSlot _reward;
};
}
