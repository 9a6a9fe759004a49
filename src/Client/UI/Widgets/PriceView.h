#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
struct PriceViewItemParams
{
    std::string MoneyCode;
    int MoneyAmount = 0;
    bool Separator = false;
};

/// An amount with the icon of its currency; without one if the currency is unknown. Red while the player has less.
class PriceViewItem final : public ClientInitializableComponent<PriceViewItemParams>
{
    GAME_COMPONENT(PriceViewItem, PriceViewItemParams)

private:
    void Init() override;

    Ref<Label> _moneyAmount;
    Ref<Image> _moneyIcon;
    /// May be none.
    Ref<SceneObject> _separator;
};

/// A row with one item for each currency. Those between the first and the last show their separator.
class PriceView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(PriceView, Unit)

    struct Price
    {
        std::string MoneyCode;
        int MoneyAmount = 0;
    };

    void Refresh(const std::vector<Price>& prices);

private:
    Ref<PriceViewItem> _viewTemplate;
    Ref<SceneObject> _viewAnchor;
};
}
