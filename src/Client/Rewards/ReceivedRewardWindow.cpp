/*
 * Shows a won reward and sees its claim through. The window presents it at full size if it has a
 * stage, else as a tile in the dialog. `ClaimReward` opens that window, waits until it is closed,
 * makes the call, and for money lets coins fly before it returns. Its group `shown` keeps the
 * window, the lock on the balances and the coins until the coroutine ends.
 */
#include "Client/Rewards/ReceivedRewardWindow.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Rewards/RewardsController.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/UIVfxEffect.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE_TYPE(ReceivedRewardWindow, Window, FIELD(_nameRewardLabels), FIELD(_belongingLabels), FIELD(_belongings),
              FIELD(_stuntCategoryIcon), FIELD(_mountRootPoint), FIELD(_stageLook), FIELD(_dialogLook),
              FIELD(_rewardEffect));

void ReceivedRewardWindow::Init()
{
    const RewardInfoData& reward = InputParams().RewardData;
    const RewardsController& rewards = *Client().RewardsController;
    // The labels of both looks are filled, whichever of them is played below.
    for (const Ref<Label>& label : _nameRewardLabels)
        Localize(label, reward.NameReward);
    for (const Ref<Label>& label : _belongingLabels)
        Localize(label, reward.Belonging);
    for (const Ref<SceneObject>& belonging : _belongings)
        belonging->SetActive(!reward.Belonging.empty());
    IconBinding::Show(*_stuntCategoryIcon, reward.StuntCategoryIcon).AddTo(Disposables());
    // `IsFullScreen` answers with this, so it is false until `Init` gets here.
    _isStaged = rewards.HasStage(reward.Reward);
    RestartEither(_isStaged, _stageLook, _dialogLook);
    if (_isStaged)
        rewards.ShowOnStage(reward.Reward).AddTo(Disposables());
    else
        Client().RewardsController->HandleRewards({reward.Reward}, *_mountRootPoint, true).AddTo(Disposables());
    _rewardEffect->PlayAsDisposable().AddTo(Disposables());
}

// The arguments are taken by value because the coroutine reads them after it has been suspended,
// when a caller's temporaries may be gone.
Task<bool> ClaimReward(RewardInfoData reward, Ref<MoneyViews> balances, WindowCoinsFlyEffectType flight,
                       std::function<RpcCall()> claim, std::string thing)
{
    const ClientServices& client = ClientDependenciesAsset::Instance();
    DisposableGroup shown;
    const auto window = client.WindowManager->Show<ReceivedRewardWindow>({reward}).AddTo(shown);
    const auto taken = FirstValue(window.OnClosed());
    co_await taken;

    const std::string currency = reward.MoneyCode();
    if (!currency.empty())
        balances->ShowCurrency(currency);
    // Locked before the call, so that the balances do not count up on the server's answer while
    // the coins are still to fly.
    balances->Lock().AddTo(shown);
    // The coins below tell that it has come, as long as the player has not left.
    const RpcCall call = RewardClaim::Make(thing, claim, nullptr, shown);
    const RpcResult result = co_await call;
    // The claim hears of it in the same frame, and has to find who celebrates.
    co_await NextFrame();
    // A flag has an empty currency, so it skips the coins even when the claim succeeds; so does
    // money whose claim failed.
    if (result.Succeeded() && !currency.empty())
    {
        const auto coins = client.WindowManager->Show<CoinsFlyImageEffectWindow>({balances, {currency}, flight});
        const auto arrived = FirstValue(coins.AddTo(shown).OnClosed());
        // Returning earlier would dispose `shown`, and with it the coins in flight and the lock.
        co_await arrived;
    }
    co_return result.Succeeded();
}
}
