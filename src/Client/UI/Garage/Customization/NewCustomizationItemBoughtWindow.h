#pragma once

#include "Client/Looks/CustomizationItem.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class LookCard;
class UIVfxEffect;

/// Celebrates a look that was just bought.
class NewCustomizationItemBoughtWindow final : public TypedWindow<NewCustomizationItemBoughtWindow, CustomizationItem>
{
    OBJECT_TYPE(NewCustomizationItemBoughtWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    Ref<LookCard> _card;
    /// A nitro look serves every bike.
    Ref<SceneObject> _hideWhenNitroType;
    Ref<Button> _confirmButton;
    Ref<UIVfxEffect> _rewardEffect;
};
}
