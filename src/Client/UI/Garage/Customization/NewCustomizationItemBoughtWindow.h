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
    /// Names the bike that the look is for. A nitro look is for all.
    Ref<SceneObject> _hiddenForNitro;
    Ref<Button> _confirmButton;
    Ref<UIVfxEffect> _rewardEffect;
};
}
