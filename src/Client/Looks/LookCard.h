#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Looks/CustomizationItem.h"

namespace Engine
{
class Label;
}

namespace Game
{
/// Says what a look is: "templates/garage/LookCard".
class LookCard final : public ClientInitializableComponent<CustomizationItem>
{
    GAME_COMPONENT(LookCard, CustomizationItem)

private:
    void Init() override;

    Ref<Image> _itemIcon;
    Ref<Label> _itemTitleText;
    Ref<Label> _customizationTypeText;
    // The bike that it is for; both or neither.
    Ref<Image> _bikeIcon;
    Ref<Label> _bikeNameText;
};
}
