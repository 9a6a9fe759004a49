#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
struct CameraDistanceCullerParams
{
    Ref<Transform> CameraTransform;
};

/// Keeps an object switched on only while the camera is near it. The first look comes one period after `Init`.
class CameraDistanceCuller final : public InitializableComponent<CameraDistanceCullerParams>
{
    GAME_COMPONENT(CameraDistanceCuller, CameraDistanceCullerParams)

protected:
    void Init() override;

private:
    /// What is measured to, and switched.
    Ref<Transform> _anchor;
    float _visibilityCheckPeriodSec = 1;
    /// Metres.
    float _visibilityThresholdUnits = 50;
};
}
