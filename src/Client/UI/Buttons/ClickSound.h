#pragma once

#include "Engine/Canvas/Pointer.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// Makes a row, a tab or a switch click like a button. Put it before that control, whose click may take the object
/// away. What starts from "controls/MainButton" sounds by itself.
class ClickSound final : public Component, public IPressHandler
{
    OBJECT_TYPE(ClickSound)

    /// The sound alone, for a key that has no button.
    static void Play();

    void OnPointerClick(const PointerEvent&) override;
};
}
