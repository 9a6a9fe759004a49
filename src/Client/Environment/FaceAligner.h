#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
struct FaceAlignerParams
{
    Ref<Transform> CanvasTransform;
    Ref<Transform> RotationTransform;
    Ref<Transform> CameraTransform;
};

/// Keeps a canvas in the world readable from both sides: seen from behind, its content is turned round.
class FaceAligner final : public InitializableComponent<FaceAlignerParams>
{
    GAME_COMPONENT(FaceAligner, FaceAlignerParams)

private:
    void OnFrame() override;
};
}
