#pragma once

// Small components for scenes and overlays that are for testers.

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Engine
{
class Label;
}

namespace Game
{
/// A stopwatch. Its object is active from `StartTimer` on, and switches itself off before.
class DebugScreenTimer final : public Component
{
    OBJECT_TYPE(DebugScreenTimer)

    void StartTimer();

private:
    void OnCreated() override;
    void OnFrame() override;

    /// On the same object.
    Ref<Label> _text;
    /// Game time; 0 while it does not run.
    float _startTime = 0;
};

/// Keeps what only authors need to see out of the game: its object switches itself off.
class HideIfProductionBuild final : public Component
{
    OBJECT_TYPE(HideIfProductionBuild)

private:
    void OnEnabled() override { GetSceneObject().SetActive(false); }
};
}
