#include "Client/Missions/Windows/MissionRewardViews.h"

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/CounterUi.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(MissionTotalRewardView, Component, FIELD(_moneyIconImage), FIELD(_counterUi), FIELD(_rewardedTween),
              FIELD(_duration), FIELD(_delay));
DESCRIBE_TYPE(MissionRewardView, Component, FIELD(_titleText), FIELD(_amountView));

void MissionTotalRewardView::Init()
{
    _counterUi->SetValue(InputParams().Amount);
    LoadMoneyIcon(*_moneyIconImage, InputParams().Code).AddTo(Disposables());
    AtDispose([this] { _counterUi->StopCount(); });
}

void MissionTotalRewardView::PlayRewardedAnimation(int newAmount) const
{
    if (newAmount == InputParams().Amount)
        return;
    _counterUi->StartCount(InputParams().Amount, newAmount, _duration, _delay);
    RestartSafe(_rewardedTween);
}

void MissionRewardView::Init()
{
    const auto& [title, code, amount] = InputParams();
    Client().LocalizationSystem->Localize(_titleText, title).AddTo(Disposables());
    _amountView->Init({code, amount}).AddTo(Disposables());
}
}
