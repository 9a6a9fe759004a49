#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"
#include "Engine/Tween/Tweens.h"

namespace Game
{
/// Writes a text into the target's label, letter by letter.
class TweenScrambleText final : public ConfigurableTweenGroupElement
{
    OBJECT_TYPE(TweenScrambleText)

    void SetEndValue(std::string text) { _endValueString = std::move(text); }

private:
    Tween InstantiateTween(SceneObject& target) override;

    std::string _endValueString;
    bool _richTextEnabled = false;
    ScrambleMode _scrambleMode = ScrambleMode::None;
    /// Used by the mode "Custom".
    std::string _scrambleChars;
};
}
