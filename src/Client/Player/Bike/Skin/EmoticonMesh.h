#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Sprite;
class Visual;
}

namespace Game
{
class TweenAnimation;

/// The emoticon over a bike. It faces the camera, and is there for as long as its tween runs.
class EmoticonMesh final : public Component
{
    OBJECT_TYPE(EmoticonMesh)

    /// Replaces the one before. The address is loaded as it stands: check one that came from another player.
    void Show(const std::string& emoticonAddress);
    void Hide();
    bool IsShowing() const;

private:
    void OnDisabled() override { Hide(); }
    void Appear(const Sprite& picture);
    void FaceCamera();

    Ref<Visual> _meshRenderer;
    Ref<TweenAnimation> _showTween;

    DisposableGroup _showing;
};
}
