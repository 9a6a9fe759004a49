/*
 * Celebrates a take by listening to the player's state, not to the touch, so it does not depend on
 * the behaviour that made the claim. One view plays a sound and lets money fly for both kinds of
 * collectable; the other shows icon and amount for unique ones only. Each looks the code up in the
 * content first and stays silent if it is not there.
 */
#include "Client/Collectables/CollectableNotices.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
DESCRIBE_TYPE(RepeatableCollectableNotificationView, Component, FIELD(_audioTween));
DESCRIBE_TYPE(UICollectablesNotificationView, Component, FIELD(_iconImage), FIELD(_messageText), FIELD(_moneyImage),
              FIELD(_shownTween));

void RepeatableCollectableNotificationView::Init()
{
    // The two kinds report through separate streams and have separate tables, so each needs its
    // own lookup to find the money code.
    UserCollectables& collectables = Client().User->Collectables();
    collectables.Collected()
        .Subscribe([this](const std::string& code) {
            if (const auto* unique = Client().Content->Collectables.Find(code))
                ShowFlyingMoney(unique->RewardMoneyCode);
        })
        .AddTo(Disposables());
    // This stream carries a whole take, of which only the code is used.
    collectables.RepeatableCollectables()
        .Collected()
        .Subscribe([this](const UserRepeatableCollectables::Take& take) {
            if (const auto* kind = Client().Content->CollectableRepeatableTypes.Find(take.Code))
                ShowFlyingMoney(kind->MoneyCode);
        })
        .AddTo(Disposables());
}

void RepeatableCollectableNotificationView::ShowFlyingMoney(const std::string& moneyCode)
{
    // `_audioTween` may be none, hence the safe variant; the money flies either way.
    RestartSafe(_audioTween);
    Client()
        .WindowManager
        ->Show<CoinsFlyImageEffectWindow>({InputParams().MoneyViews, {moneyCode}, WindowCoinsFlyEffectType::HUD})
        .AddTo(Disposables());
}

void UICollectablesNotificationView::Init()
{
    const Observable<std::string> collected = Client().User->Collectables().Collected();
    collected.Subscribe([this](const std::string& code) { Show(code); }).AddTo(Disposables());
}

// Fills in all parts before the tween restarts, so that the notice does not appear with the
// contents of the take before it. A new take during the tween starts it over with the new
// contents.
void UICollectablesNotificationView::Show(const std::string& collectableCode)
{
    const Content& content = *Client().Content;
    const WebContent::Collectables* collectable = content.Collectables.Find(collectableCode);
    if (!collectable)
        return;
    IconBinding::Show(*_iconImage, content.CollectableTypes, collectable->CollectableTypeCode).AddTo(Disposables());
    IconBinding::Show(*_moneyImage, content.Money, collectable->RewardMoneyCode).AddTo(Disposables());
    // An amount of 50 reads "+50".
    _messageText->SetText(Format("+{0}", collectable->RewardMoneyAmount));
    _shownTween->Restart();
}
}
