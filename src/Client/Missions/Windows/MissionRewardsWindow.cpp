#include "Client/Missions/Windows/MissionRewardsWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/Missions/Windows/MissionRewardViews.h"
#include "Client/Missions/Windows/VideoAdBonusRewardView.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MetaMoneyView.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/BackKey.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(MissionRewardsWindow, Window, FIELD(_missionTitleText), FIELD(_endingText), FIELD(_rewardView),
              FIELD(_rewardViewAnchor), FIELD(_missionTotalRewardView), FIELD(_totalAnchor), FIELD(_total),
              FIELD(_payText), FIELD(_advertView), FIELD(_rewardIncreasedState), FIELD(_notRewardIncreasedState),
              FIELD(_exitButton), FIELD(_okButton), FIELD(_garageButton), FIELD(_nextButton));

namespace
{
/// The day may allow less than the multiplier promises.
std::vector<MissionRewardLine> KeepWithin(int bonus, std::vector<MissionRewardLine> raised,
                                          const std::vector<MissionRewardLine>& lines)
{
    for (size_t line = 0; line < lines.size(); ++line)
    {
        const int part = std::min(raised[line].MoneyAmount - lines[line].MoneyAmount, bonus);
        raised[line].MoneyAmount = lines[line].MoneyAmount + part;
        bonus -= part;
    }
    return raised;
}
}

void MissionRewardsWindow::Init()
{
    if (InputParams().Rewards.empty())
        throw std::invalid_argument("expected at least one reward line for " + InputParams().MissionTitleCode);

    Localize(_missionTitleText, InputParams().MissionTitleCode);
    const std::string& ending = InputParams().EndingCode;
    _endingText->GetSceneObject().SetActive(!ending.empty());
    if (!ending.empty())
        Localize(_endingText, ending);
    InitButtons();
    InitRewards();
    InitVideoOffer();
    const std::shared_ptr<RewardClaim> claim = InputParams().Claim;
    if (claim)
        claim->ShowInWindow().AddTo(Disposables());
    const Observable<PayState> pay = claim ? Observable(claim->State()) : Streams::Return(PayState::Paid);
    pay.Subscribe([this](PayState state) { ShowPay(state); }).AddTo(Disposables());

    AtDispose([this] {
        _payPhrase.Clear();
        Client().Analytics->SendRewardsWindowInteraction(_taken.IsVideoWatched, _taken.Money.Code, _taken.Money.Amount);
    });
    if (const Ref<MetaMoneyView> balance = InputParams().SoftMoneyView)
        balance->Lock().AddTo(Disposables());
}

float MissionRewardsWindow::Multiplier() const
{
    return _taken.IsVideoWatched ? Client().Content->VideoAdSettings->RewardMultiplier : 1;
}

TutorialTarget MissionRewardsWindow::NextButtonTutorialTarget() const
{
    return _nextButton->GetSceneObject().IsActive() ? _nextButton : _okButton;
}

void MissionRewardsWindow::InitButtons()
{
    const bool isCampaign = IsOpenedFromCampaign();
    _exitButton->GetSceneObject().SetActive(!isCampaign);
    _okButton->GetSceneObject().SetActive(!isCampaign);
    _garageButton->GetSceneObject().SetActive(isCampaign);

    _hasLeft = false;
    OnClick(_okButton, [this] { Leave(); });
    // The key goes to windows with a close button, and takes the reward also without one.
    if (isCampaign)
        BackKey::Pressed(BackKey::Level::Windows)
            .Filter([this] { return IsInteractable(); })
            .Subscribe([this] {
                Input::UseUp("Cancel");
                Leave();
            })
            .AddTo(Disposables());
    OnClick(_garageButton, [this] { Leave(&_onGarageButtonClicked); });
    OnClick(_nextButton, [this] { Leave(&_onNextButtonClicked); });
}

void MissionRewardsWindow::InitRewards()
{
    TemplatePool& pool = *Client().TemplatePool;
    _rewardViews.clear();
    for (const MissionRewardLine& line : InputParams().Rewards)
    {
        MissionRewardView& view = pool.Get(_rewardView, line, _rewardViewAnchor.Get());
        view.AddTo(Disposables());
        _rewardViews.emplace_back(&view);
    }

    const std::vector<RewardMoney> totals = TotalsOf(InputParams().Rewards);
    for (const RewardMoney& total : totals)
    {
        MissionTotalRewardView& view = pool.Get(_missionTotalRewardView, total, _totalAnchor.Get());
        view.AddTo(Disposables());
        if (total == totals.front())
            _firstTotalView = &view;
    }
    _taken = {totals.front()};
    RestartEither(false, _rewardIncreasedState, _notRewardIncreasedState);
}

void MissionRewardsWindow::InitVideoOffer()
{
    UserVideoAdsController& adverts = Client().User->VideoAdsController();
    _advertBonus = adverts.MissionAdvertBonus(_taken.Money.Code, _taken.Money.Amount);
    _hasAdvert = Client().Tutorial->IsAllowedOnStep(TutorialIndex::Nitro) && _advertBonus > 0 &&
                 adverts.GetAdvertState() != AdvertState::Unavailable;
    _advertView->Watched()
        .SwitchToLatest([this, &adverts] {
            _hasAdvert = false;
            _advertView->GetSceneObject().SetActive(false);
            return adverts.ShowMissionAdvert(_taken.Money.Code, _taken.Money.Amount, "MissionRewardsWindow");
        })
        .Subscribe([this](bool isWatched) { OnAdvertOver(isWatched); })
        .AddTo(Disposables());
    _advertView->Init(_taken.Money).AddTo(Disposables());
}

void MissionRewardsWindow::ShowPay(PayState state)
{
    const bool isRefused = state == PayState::Refused;
    _rewardViewAnchor->SetActive(!isRefused);
    _total->SetActive(!isRefused);
    _payText->GetSceneObject().SetActive(isRefused || state == PayState::OnItsWay);
    const LocalizationSystem& phrases = *Client().LocalizationSystem;
    if (isRefused)
        _payPhrase = phrases.Localize(_payText, "{0}", {InputParams().Claim->Refusal()});
    else if (state == PayState::OnItsWay)
        _payPhrase = phrases.Localize(_payText, "reward_on_its_way");

    // Between two missions of a campaign no advert is offered.
    const bool isPaid = state == PayState::Paid;
    const bool leadsOn =
        IsOpenedFromCampaign() && isPaid && InputParams().HaveNextMission && InputParams().HaveNextMission();
    _nextButton->GetSceneObject().SetActive(leadsOn);
    _advertView->GetSceneObject().SetActive(_hasAdvert && !isRefused && !leadsOn &&
                                            (isPaid || !IsOpenedFromCampaign()));
}

void MissionRewardsWindow::OnAdvertOver(bool isWatched)
{
    if (isWatched)
    {
        _taken.IsVideoWatched = true;
        const std::vector<MissionRewardLine> raised =
            KeepWithin(_advertBonus, AfterAdvert(InputParams().Rewards, Multiplier()), InputParams().Rewards);
        _taken.Money = TotalsOf(raised).front();
        for (size_t line = 0; line < raised.size(); ++line)
            _rewardViews[line]->PlayRewardedAnimation(raised[line].MoneyAmount);
        _firstTotalView->PlayRewardedAnimation(_taken.Money.Amount);
        RestartEither(true, _rewardIncreasedState, _notRewardIncreasedState);
    }
    _onVideoWatched.Execute();
}

void MissionRewardsWindow::Leave(ReactiveCommand<>* choice)
{
    if (std::exchange(_hasLeft, true))
        return;
    // A listener may end this showing, and begin another with the same object.
    const WindowLease<MissionRewardsWindow> showing(this);
    if (choice)
        choice->Execute();
    if (showing)
        _onAddReward.Execute(_taken);
    showing.Close();
}
}
