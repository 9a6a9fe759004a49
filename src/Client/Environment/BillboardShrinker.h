#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class GamePlayTargetBillboard;

/// Shrinks the billboard of its object as the camera comes close, so that one over the road never fills the picture.
class BillboardShrinker final : public Component
{
    OBJECT_TYPE(BillboardShrinker)

private:
    void OnCreated() override;
    void OnFrame() override;

    /// Metres from which it has its full size.
    float _fullSizeDistance = 12;

    Ref<GamePlayTargetBillboard> _billboard;
};
}
