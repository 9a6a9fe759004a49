#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Label;
class SceneObject;
}

namespace Game
{
/// A sentence of the tutorial that belongs to a window or a display, for what needs no window of its own.
class TutorialHintView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(TutorialHintView, Unit)

    /// `message` is a phrase key.
    void ShowHint(std::string_view message);
    void HideHint();
    bool IsShown() const;

private:
    void Init() override;

    Ref<Label> _message;
    /// What is shown and hidden.
    Ref<SceneObject> _anchor;

    DisposableSlot _text;
};
}
