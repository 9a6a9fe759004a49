#pragma once

#include "Client/Looks/CustomizationItem.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class LookCard;
class UIVfxEffect;

/// Celebrates a look that was just bought, which the bike in the room wears.
class NewCustomizationItemBoughtWindow final : public TypedWindow<NewCustomizationItemBoughtWindow, CustomizationItem>
{
    OBJECT_TYPE(NewCustomizationItemBoughtWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

private:
    void Init() override;

    Ref<LookCard> _card;
    Ref<Button> _confirmButton;
    Ref<UIVfxEffect> _rewardEffect;
};
}
