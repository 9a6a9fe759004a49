#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Shared/User/RewardMoney.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
/// A fixed amount, such as a reward, with the icon of its currency.
class MoneyView : public ClientInitializableComponent<RewardMoney>
{
    GAME_COMPONENT(MoneyView, RewardMoney)

private:
    void Init() override;

    Ref<Label> _amountText;
    Ref<Image> _icon;
};

/// Gives the image the currency's icon. For a currency that the game data does not know it stays as it is.
[[nodiscard]] Disposable LoadMoneyIcon(Image& icon, std::string_view moneyCode);
}
