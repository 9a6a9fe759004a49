#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Label;
}

namespace Game
{
class WorldCamera;

/// A line in the corner of the picture: which build this is, who plays, and by which view of the camera.
class DebugCornerInfo final : public Component
{
    OBJECT_TYPE(DebugCornerInfo)

    void Initialize(std::string userId);
    /// Shows or hides it, with the line of active cheats.
    void SetVisible(bool isVisible) const;
    /// None outside a world.
    void SetCamera(Ref<WorldCamera> camera);

private:
    void OnDestroyed() override { _cameraWatch.Clear(); }
    void UpdateText() const;

    Ref<Label> _infoText;
    Ref<Label> _activeCheatsText;

    std::string _userId = "-";
    Ref<WorldCamera> _camera;
    DisposableSlot _cameraWatch;
};
}
