#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Looks/CustomizationItem.h"
#include "Client/Rewards/RewardModel.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
class TweenAnimation;

/// The look that a reward gives, on its own bike if it has one and else on the equipped one; of a bike its paint. None
/// for money and stunts.
std::optional<CustomizationItem> LookOf(const RewardModelBase& reward, Ref<User> user, const Content& content);

struct RewardViewParams
{
    RewardModelBase Model;
    bool IsClickable = false;
};

/// The tile of a reward of any kind, "templates/rewards/Reward".
class RewardView final : public ClientInitializableComponent<RewardViewParams>
{
    GAME_COMPONENT(RewardView, RewardViewParams)

    Observable<> Clicked() const;

private:
    void Init() override;

    /// Has the mark that says that it can be pressed.
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _moneyAmountText;
    /// The bike that a colour is for.
    Ref<Image> _bikeIconImage;
    Ref<TweenAnimation> _greenState;
    Ref<TweenAnimation> _blueState;
};
}
