/*
 * Connects the points in the city with the stunt mission system, from the offer to the reward.
 * Once the tutorial allows it, each change of the missions rebuilds the points; a bike that stops
 * at one gets an offer, and accepting it starts the mission. When the system tells of the end, a
 * window with the rewards or the reason of failure opens. What belongs to the points and to the
 * reward window is held in groups of their own, because they are replaced while this object lives
 * on.
 */
#include "Client/StuntMissionSystem/StuntMissionPointsController.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/ShowMissionRewards.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionPointView.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "WebContent/Content.h"

namespace Game
{
void StuntMissionPointsController::Init()
{
    const Params& given = InputParams();
    given.StuntMissionSystem->OnCompleted()
        .Subscribe([this](CompleteType status) { OnMissionCompleted(status); })
        .AddTo(Disposables());
    given.StuntMissionSystem->StartRefused()
        .Subscribe([] { GetNotificationWindow()->ErrorNotifier("quest_start_failed"); })
        .AddTo(Disposables());
    // StartWith gives a first refresh without waiting for a change, and the sampling turns several
    // changes within one frame into a single rebuild.
    given.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .SwitchToLatest(
            [missions = given.UserStuntMissions] { return missions->AllMissions().OnChanged().StartWith(); })
        .SampleAtEndOfFrame()
        .Subscribe([this] { Refresh(); })
        .AddTo(Disposables());
    AtDispose([this] {
        _pointDisposables.Clear();
        _rewardWindowDisposable.Clear();
    });
}

void StuntMissionPointsController::Refresh()
{
    // Disposing the old points hides them, so a point for which no mission is found below stays
    // hidden.
    _pointDisposables.Clear();
    for (const Ref<StuntMissionPointView>& point : InputParams().Points)
        if (const auto mission = InputParams().StuntMissionSystem->Find(point->MissionData()->MissionId()))
            Show(*point, mission);
}

void StuntMissionPointsController::Show(StuntMissionPointView& point,
                                        const std::shared_ptr<StuntMissionWrapper>& mission)
{
    const Params& given = InputParams();
    point.Init({mission, given.Tracker, given.Content, given.ActiveMissionObserver}).AddTo(_pointDisposables);
    // Either event withdraws an offer that is still open: the rider leaves, or the mission
    // expires.
    const Observable<> isGone = point.OnBikeExit().AsUnit().Merge(mission->Expired());
    // A new stop replaces the offer of the one before. The captured pointer keeps the mission
    // alive while its offer is open, as OnMissionRequested takes only a reference.
    point.OnBikeStopped()
        .SwitchToLatest([this, mission, isGone] { return OnMissionRequested(*mission).TakeUntil(isGone); })
        .When(true)
        .Subscribe([this, mission] { InputParams().StuntMissionSystem->StartMission(mission->ID()); })
        .AddTo(_pointDisposables);
}

Observable<bool> StuntMissionPointsController::OnMissionRequested(const StuntMissionWrapper& mission) const
{
    const Params& given = InputParams();
    // The state is asked again at each stop, since it may have changed after the point was shown.
    if (mission.MetaModel().State() != StuntMissionState::STATE_AVAILABLE)
        return {};
    // Only one mission can run at a time; during another the rider gets a notice with the reason
    // instead of an offer.
    if (!given.ActiveMissionObserver->HasActiveMission())
        return OfferMission(given.Windows, given.Tutorial, mission.AsOffer(*given.Content->UiSettings));
    GetNotificationWindow()->InfoNotifier(given.ActiveMissionObserver->RefusalPhrase());
    return {};
}

void StuntMissionPointsController::OnMissionCompleted(CompleteType status)
{
    // On success the system must still hold its active mission, which is dereferenced here. None
    // opens no window, and every status other than Canceled is put down to too few points.
    if (status == CompleteType::Success)
        OpenRewardWindow(*InputParams().StuntMissionSystem->ActiveMission().Value());
    else if (status != CompleteType::None)
        InputParams().Windows->Show<MissionFailureWindow>(
            {.Mission = {StuntMissionWrapper::TitleCode},
             .FailureReasonCode = status == CompleteType::Canceled ? "quest_failscreen_reson_cancel"
                                                                   : "quest_failscreen_reson_fewpoints"});
}

void StuntMissionPointsController::OpenRewardWindow(const StuntMissionModel& mission)
{
    const Params& given = InputParams();
    const std::string likes(given.Content->UiSettings->LikeMoneyCode);
    // GetMainReward gives the base likes without asking whether the base was reached, so this
    // belongs to a success only.
    std::vector<MissionRewardLine> lines{{"quest_hud_stunter_basereward", likes, mission.GetMainReward()},
                                         {"quest_reward_pointsbonus", likes, mission.GetBonusReward()}};
    if (const int soft = mission.MissionData().baseRewardSoft; soft > 0)
        lines.push_back({StuntMissionWrapper::FeeCode, std::string(given.Content->UiSettings->SoftMoneyCode), soft});
    // Lets go of what an earlier reward window left before the group is used again. The lines are
    // complete before Pay is called, so they show the mission as it ended.
    _rewardWindowDisposable.Clear();
    ShowMissionRewards(given.Windows, given.MoneyViews, StuntMissionWrapper::TitleCode, std::move(lines),
                       given.StuntMissionSystem->Pay(), _rewardWindowDisposable);
}
}
