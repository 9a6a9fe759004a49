/*
 * Shows a running mission from the offer it began with, plus values that change.
 * MissionPanel::Init fills the fixed part once, leaves out facts that the countdown or the lines
 * replace, and creates one MissionPanelLineView for each line from a pool. Each line then asks its
 * own functions again on a timer. The cancel button leads to a question in a window of its own,
 * and the mission's callback runs after a confirmed answer. What is created here is tied to the
 * disposables of the panel or line.
 */
#include "Client/Missions/Offer/MissionPanel.h"

#include "Client/Missions/Offer/MissionWindowWidgetFactory.h"
#include "Client/Missions/Windows/MissionCancelWindow.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(MissionPanelLineView, Component, FIELD(_icon), FIELD(_caption), FIELD(_value), FIELD(_bar));
DESCRIBE_TYPE(MissionPanel, Component, FIELD(_title), FIELD(_description), FIELD(_time), FIELD(_timer),
              FIELD(_baseReward), FIELD(_bonusReward), FIELD(_facts), FIELD(_lineTemplate), FIELD(_lines),
              FIELD(_cancelButton));

namespace
{
template <class... Facts>
bool IsAnyOf(const MissionWindowWidget& fact)
{
    return (std::holds_alternative<Facts>(fact) || ...);
}

/// The countdown and the lines tell these better while the mission runs.
bool IsOutdated(const MissionWindowWidget& fact)
{
    return IsAnyOf<DurationWidgetParams, EndPointsWidgetParams, FastTrackDepthWidgetParams,
                   BikeDeliveryMissionCheckPointsWidgetParams>(fact);
}

/// The panel is too narrow for a third reward beside two others, so that one gets a line.
MissionWindowWidget AsLine(const MissionWindowWidget& fact)
{
    const auto* reward = std::get_if<BonusRewardWidgetParams>(&fact);
    // The change of type also changes the place: the factory puts the first kind below its reward
    // anchor and the simple one among the custom widgets. Other facts pass through unchanged.
    return reward ? BonusRewardSimpleWidgetParams{reward->Money, reward->CaptionCode} : fact;
}
}

void MissionPanelLineView::Init()
{
    IconBinding::Show(*_icon, InputParams().Icon).AddTo(Disposables());
    _caption->GetSceneObject().SetActive(!InputParams().CaptionCode.empty());
    // Tests whether there is a function, not what it returns, so a share of 0 still shows an empty
    // bar.
    _bar->GetSceneObject().SetActive(bool(InputParams().Share));
    Client()
        .LocalizationSystem->Localize(_caption, InputParams().CaptionCode, {InputParams().Number})
        .AddTo(Disposables());
    // StartWith brings the first Show at once; without it the value would wait for the first tick.
    Streams::Interval(1).StartWith().Subscribe([this] { Show(); }).AddTo(Disposables());
}

void MissionPanelLineView::Show() const
{
    _value->SetText(InputParams().Value());
    if (InputParams().Share)
        _bar->SetValue(InputParams().Share());
}

void MissionPanel::Init()
{
    const MissionOffer& offer = InputParams().Offer;
    offer.Name.ShowIn(*_title).AddTo(Disposables());
    Client().LocalizationSystem->Localize(_description, offer.DescriptionCode).AddTo(Disposables());
    ShowReward(*_baseReward, offer.BaseReward);
    ShowReward(*_bonusReward, offer.BonusReward);
    // Without a function there is no limit, and the timer is then never initialised.
    _time->SetActive(bool(InputParams().TimeLeft));
    if (InputParams().TimeLeft)
        _timer->Init({InputParams().TimeLeft}).AddTo(Disposables());

    for (const MissionWindowWidget& fact : offer.Widgets)
        if (!IsOutdated(fact))
            _facts->Create(offer.BonusReward ? AsLine(fact) : fact).AddTo(Disposables());
    for (const MissionPanelLine& line : InputParams().Lines)
        Client().TemplatePool->Get(_lineTemplate, line, _lines.Get()).AddTo(Disposables());
    _cancelButton->Clicked().Subscribe([this] { AskToCancel(); }).AddTo(Disposables());
}

void MissionPanel::ShowReward(MoneyView& view, const std::optional<RewardMoney>& reward)
{
    // An amount of 0 hides the view just as a missing reward does, for the base reward too.
    const bool isShown = reward && reward->Amount > 0;
    view.GetSceneObject().SetActive(isShown);
    if (isShown)
        view.Init(*reward).AddTo(Disposables());
}

void MissionPanel::AskToCancel()
{
    const auto question =
        Client().WindowManager->Show<MissionCancelWindow>({InputParams().Offer.Name, InputParams().PopupId});
    question.OnClosed()
        .Subscribe([question, reject = InputParams().OnRejectCallback] {
            // Closing the question without confirming calls nothing, and the mission runs on.
            if (question->IsConfirmed() && reject)
                reject();
        })
        .AddTo(Disposables());
    // Ties the question to the panel, so that it does not stay open once the panel is gone.
    question.AddTo(Disposables());
}
}
