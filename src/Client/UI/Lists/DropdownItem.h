#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Toggle.h"

namespace Game
{
/// Gives a row of a drop-down list the look of its toggle's state, also when that is set without notification.
class DropdownItem final : public Component
{
    OBJECT_TYPE(DropdownItem)

private:
    void OnEnabled() override;
    void OnDisabled() override { _watch.Clear(); }

    Ref<Toggle> _toggle;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _notSelectedTween;

    DisposableSlot _watch;
};
}
