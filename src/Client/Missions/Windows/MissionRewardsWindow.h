#pragma once

#include "Client/Missions/Windows/MissionRewardLine.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class MetaMoneyView;
class RewardClaim;
enum class PayState;
class MissionRewardView;
class MissionTotalRewardView;
class VideoAdBonusRewardView;

struct MissionRewardsWindowParams
{
    /// A phrase key.
    std::string MissionTitleCode;
    /// From the top down; at least one.
    std::vector<MissionRewardLine> Rewards;
    /// What becomes of it; none if it is paid already.
    std::shared_ptr<RewardClaim> Claim;
    /// Held back while the window is up, so that it counts up where the player sees it. May be none.
    Ref<MetaMoneyView> SoftMoneyView;
    /// "Garage" and "next" in place of "OK" and the close button.
    bool IsCampaignMission = false;
    /// Asked once the pay is there, as only then the next is open. May be empty.
    std::function<bool()> HaveNextMission;
    /// The phrase key of what the player is told besides. May be empty.
    std::string EndingCode;
};

/// What the player has taken from the reward window.
struct TakenMissionReward
{
    /// The total of the first line's currency, as it was shown.
    RewardMoney Money;
    bool IsVideoWatched = false;
};

/// Lists what a mission pays and tells how far that has come, and offers more for an advert. It pays nothing: the
/// mission's system does, and the server adds the advert's share.
class MissionRewardsWindow final : public TypedWindow<MissionRewardsWindow, MissionRewardsWindowParams>
{
    OBJECT_TYPE(MissionRewardsWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }

    Observable<> OnGarageButtonClicked() const { return ForThisShowing<Unit>(_onGarageButtonClicked); }
    Observable<> OnNextButtonClicked() const { return ForThisShowing<Unit>(_onNextButtonClicked); }
    /// The advert is over, watched to its end or not.
    Observable<> OnVideoWatched() const { return ForThisShowing<Unit>(_onVideoWatched); }
    /// Fires once when the player leaves the window, by whichever button, after that button's own stream.
    Observable<TakenMissionReward> OnAddReward() const { return ForThisShowing<TakenMissionReward>(_onAddReward); }

    bool IsOpenedFromCampaign() const { return InputParams().IsCampaignMission; }
    /// 1 until an advert has been watched.
    float Multiplier() const;
    /// Whichever button leads on.
    TutorialTarget NextButtonTutorialTarget() const;

private:
    void Init() override;
    void OnCloseButtonClicked() override { Leave(); }
    void InitButtons();
    void InitRewards();
    void InitVideoOffer();
    void ShowPay(PayState state);
    void OnAdvertOver(bool isWatched);
    void Leave(ReactiveCommand<>* choice = nullptr);

    Ref<Label> _missionTitleText;
    Ref<Label> _endingText;
    Ref<MissionRewardView> _rewardView;
    Ref<SceneObject> _rewardViewAnchor;
    Ref<MissionTotalRewardView> _missionTotalRewardView;
    Ref<SceneObject> _totalAnchor;
    /// Holds the totals and their title.
    Ref<SceneObject> _total;
    /// That the pay is late, or why it was refused.
    Ref<Label> _payText;
    DisposableSlot _payPhrase;
    Ref<VideoAdBonusRewardView> _advertView;
    Ref<TweenAnimation> _rewardIncreasedState;
    Ref<TweenAnimation> _notRewardIncreasedState;
    Ref<Button> _exitButton;
    Ref<Button> _okButton;
    Ref<Button> _garageButton;
    Ref<Button> _nextButton;

    std::vector<Ref<MissionRewardView>> _rewardViews;
    Ref<MissionTotalRewardView> _firstTotalView;
    /// What the day allows an advert to add.
    int _advertBonus = 0;
    TakenMissionReward _taken;
    bool _hasAdvert = false;
    bool _hasLeft = false;
    ReactiveCommand<> _onGarageButtonClicked;
    ReactiveCommand<> _onNextButtonClicked;
    ReactiveCommand<> _onVideoWatched;
    ReactiveCommand<TakenMissionReward> _onAddReward;
};
}
