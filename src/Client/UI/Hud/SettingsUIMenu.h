/*
 * Holds whether the menu panel is shown, as a property that others can watch but only
 * SetVisibility changes.
 */
#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Game
{
/// The panel of the menu.
class SettingsUIMenu final : public Component
{
    OBJECT_TYPE(SettingsUIMenu)

    const ReadOnlyProperty<bool>& IsShown() const { return _isShown; }
    void SetVisibility(bool isActive);

private:
    Ref<TweenAnimation> _show;
    Ref<TweenAnimation> _hide;

    // Changes as the tween starts, not when it ends.
    ReactiveProperty<bool> _isShown;
};
}
