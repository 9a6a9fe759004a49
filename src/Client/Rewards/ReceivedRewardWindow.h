#pragma once

#include "Client/Rewards/BonusFactory.h"
#include "Client/UI/Rewards/CoinsFlyEffectPreset.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
class MoneyViews;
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
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    Ref<Label> _nameRewardLabel;
    Ref<Label> _belongingLabel;
    /// Holds the reward's tile, which leads to its preview.
    Ref<SceneObject> _mountRootPoint;
    Ref<UIVfxEffect> _rewardEffect;
};

/// Shows the reward, and makes the call that claims it once the player has taken it. If the server agrees, coins fly to
/// `balances`, which count up when they have arrived. Tells whether it has.
Task<bool> ClaimReward(RewardInfoData reward, Ref<MoneyViews> balances, WindowCoinsFlyEffectType flight,
                       std::function<RpcCall()> claim);
}
