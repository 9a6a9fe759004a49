#pragma once

#include "Client/Rewards/BonusFactory.h"
#include "Client/UI/Rewards/CoinsFlyEffectPreset.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Shared/User/RpcCall.h"

namespace Engine
{
class Image;
}

namespace Game
{
class MoneyViews;
class TweenAnimation;
class UIVfxEffect;

struct ReceivedRewardWindowParams
{
    RewardInfoData RewardData;
};

/// Celebrates a reward. To close it is to take it.
class ReceivedRewardWindow final : public TypedWindow<ReceivedRewardWindow, ReceivedRewardWindowParams>
{
    OBJECT_TYPE(ReceivedRewardWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return _isStaged; }

private:
    void Init() override;

    // One in the dialog, and one on the stage.
    std::vector<Ref<Label>> _nameRewardLabels;
    std::vector<Ref<Label>> _belongingLabels;
    /// What the labels stand in; hidden for a reward that belongs to nothing.
    std::vector<Ref<SceneObject>> _belongings;
    Ref<Image> _stuntCategoryIcon;
    /// Holds the tile of a reward without a stage.
    Ref<SceneObject> _mountRootPoint;
    Ref<TweenAnimation> _stageLook;
    Ref<TweenAnimation> _dialogLook;
    Ref<UIVfxEffect> _rewardEffect;

    /// A bike, or what it wears, is shown at its full size.
    bool _isStaged = false;
};

/// Shows the reward, and makes the call that claims it once the player has taken it. If the server agrees, coins fly to
/// `balances`, which count up when they have arrived. Tells whether it has. For `thing` see `RewardClaim`.
Task<bool> ClaimReward(RewardInfoData reward, Ref<MoneyViews> balances, WindowCoinsFlyEffectType flight,
                       std::function<RpcCall()> claim, std::string thing);
}
