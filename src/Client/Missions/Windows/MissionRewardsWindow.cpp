#include "Client/Missions/Windows/MissionRewardsWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/Missions/Windows/MissionRewardViews.h"
#include "Client/Missions/Windows/VideoAdBonusRewardView.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MetaMoneyView.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(MissionRewardsWindow, Window, FIELD(_missionTitleText), FIELD(_rewardView), FIELD(_rewardViewAnchor),
              FIELD(_missionTotalRewardView), FIELD(_totalAnchor), FIELD(_advertView), FIELD(_rewardIncreasedState),
              FIELD(_notRewardIncreasedState), FIELD(_exitButton), FIELD(_okButton), FIELD(_garageButton),
              FIELD(_nextButton));

void MissionRewardsWindow::Init()
{
    if (InputParams().Rewards.empty())
        throw std::invalid_argument("expected at least one reward line for " + InputParams().MissionTitleCode);

    Localize(_missionTitleText, InputParams().MissionTitleCode);
    InitButtons();
    InitRewards();
    InitVideoOffer();

    AtDispose([this] {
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
    _nextButton->GetSceneObject().SetActive(isCampaign && InputParams().HaveNextMission);

    _hasLeft = false;
    OnClick(_okButton, [this] { Leave(); });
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
    const bool leadsOn = IsOpenedFromCampaign() && InputParams().HaveNextMission;
    _advertView->GetSceneObject().SetActive(Client().Tutorial->IsAllowedOnStep(TutorialIndex::Nitro) &&
                                            adverts.GetAdvertState() != AdvertState::Unavailable && !leadsOn);

    _advertView->Watched()
        .SwitchToLatest([this, &adverts] {
            _advertView->GetSceneObject().SetActive(false);
            return adverts.ShowMissionAdvert(_taken.Money.Code, _taken.Money.Amount, "MissionRewardsWindow");
        })
        .Subscribe([this](bool isWatched) { OnAdvertOver(isWatched); })
        .AddTo(Disposables());
    _advertView->Init({}).AddTo(Disposables());
}

void MissionRewardsWindow::OnAdvertOver(bool isWatched)
{
    if (isWatched)
    {
        _taken.IsVideoWatched = true;
        const std::vector<MissionRewardLine> raised = AfterAdvert(InputParams().Rewards, Multiplier());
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
