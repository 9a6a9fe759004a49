/*
 * Fills the view of one reward tier from its model: points, progress bar, shortage, reward and a
 * look chosen by state. It does not subscribe to the model, so a change shows only once the owner
 * calls `Init` again, and presses are merely passed on.
 */
#include "Client/DailyTask/DailyProgressView.h"

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"

namespace Game
{
DESCRIBE_TYPE(DailyProgressView, Component, FIELD(_progressBar), FIELD(_pointsText), FIELD(_shortageText),
              FIELD(_reward), FIELD(_looks), FIELD(_cantTakeRewardHintTween), FIELD(_actionButton));

void DailyProgressView::Init()
{
    const DailyProgressItem& tier = *InputParams().Model;
    _pointsText->SetText(AmountText(tier.Content().PointsRequired));
    _progressBar->SetValue(tier.Ratio());
    // A shortage below zero is shown as 0.
    Client()
        .LocalizationSystem->Localize(_shortageText, "dailyquest_err_needpointd", {std::max(0, tier.PointsShortage())})
        .AddTo(Disposables());
    _reward->Init({std::string(tier.Content().MoneyType), tier.Content().MoneyAmount}).AddTo(Disposables());
    _looks.ShowAtOnce(tier.State());
}

Observable<> DailyProgressView::OnClick() const
{
    return _actionButton->Clicked();
}
}
