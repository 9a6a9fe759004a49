#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
/// The latest lines of the log, the newest on top, for as long as its object is active.
class LogConsole final : public Component
{
    OBJECT_TYPE(LogConsole)

private:
    void OnCreated() override;
    void OnEnabled() override { _shownLineCount = -1; }
    void OnDestroyed() override { _close.Clear(); }
    void OnLateFrame() override;

    Ref<Label> _lines;
    Ref<Button> _closeButton;

    int _shownLineCount = -1;
    DisposableSlot _close;
};
}
