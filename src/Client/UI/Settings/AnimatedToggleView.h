#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Engine
{
class Toggle;
}

namespace Game
{
/// A switch that slides, "templates/controls/Switch".
class AnimatedToggleView final : public Component
{
    OBJECT_TYPE(AnimatedToggleView)

    /// Shows `isOn` at once, and calls back whenever the player flips it, until the handle is disposed.
    [[nodiscard]] Disposable Init(bool isOn, std::function<void(bool isOn)> onValueChanged);
    /// Sets it without a call back.
    void SetValue(bool isOn) const;

private:
    Ref<Toggle> _toggle;
    Ref<TweenAnimation> _onState;
    Ref<TweenAnimation> _offState;
};
}
