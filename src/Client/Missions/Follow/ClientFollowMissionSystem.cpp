#include "Client/Missions/Follow/ClientFollowMissionSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Follow/FollowMissionPoint.h"
#include "Client/Missions/Follow/FollowTargetSpawner.h"
#include "Client/Missions/Follow/Pursuit.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/ShowMissionRewards.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/TemplatePool.h"
#include "Shared/Missions/ServerFollowMissionSystem.h"
#include "Shared/User/Parts/UserFollowMissions.h"

namespace Game
{
namespace
{
/// Seconds between two routes to the moving target.
constexpr float RouteInterval = 1;
}

void ClientFollowMissionSystem::Init()
{
    const Params& given = InputParams();
    Streams::Merge(given.Server->Missions().AvailableMissions().OnChanged(), _activeMission,
                   given.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect))
        .SampleAtEndOfFrame()
        .Subscribe([this] { UpdateAvailableMissions(); })
        .AddTo(Disposables());
    given.Leaving.Subscribe([this] { Finish(EnumText(FollowMissionFailureReason::Leave)); }).AddTo(Disposables());
    AtDispose([this] {
        _runDisposables.Clear();
        _aftermath.Clear();
        _activePoints.clear();
        _availableMissions.clear();
    });
}

Observable<MissionChange> ClientFollowMissionSystem::Changed() const
{
    return Streams::Merge(_activeMission, _offersChanged).Map([this] {
        return MissionChange{Type(), Mission() ? Mission()->ID() : ""};
    });
}

Observable<MissionType> ClientFollowMissionSystem::ChangedCountMissions() const
{
    return _offerCount.SkipCurrent().Map([] { return MissionType::Follow; });
}

Observable<> ClientFollowMissionSystem::ActiveMissionChanged() const
{
    return _activeMission.SwitchToLatest([](const std::shared_ptr<ActiveFollowMission>& mission) {
        return (mission ? Streams::Interval(RouteInterval) : Observable<>()).StartWith();
    });
}

AnalyticsTask ClientFollowMissionSystem::GetAnalyticsTask() const
{
    return IsMissionActive() ? AnalyticsTask{Pursuit::AnalyticsTaskName} : AnalyticsTask();
}

int ClientFollowMissionSystem::GetAnalyticsProgress() const
{
    return IsMissionActive() ? _activeMission.Value()->Progress() : 0;
}

// The offers

/// An offer that has not changed keeps its point, as the player may be reading its window.
void ClientFollowMissionSystem::UpdateAvailableMissions()
{
    if (!InputParams().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect))
        return;
    const ServerFollowMissionSystem& server = *InputParams().Server;
    std::vector<Offer> offers;
    for (const FollowMissionGeneratedData& data : server.Missions().AvailableMissions())
    {
        // The server has not yet answered that it is taken.
        const bool isTaken = Mission() && Mission()->ID() == data.Id;
        if (isTaken || !server.IsInThisCity(data))
            continue;
        const auto known = std::ranges::find(_availableMissions, data, &FollowMission::Data);
        offers.push_back(known != _availableMissions.end() ? *known
                                                           : std::make_shared<FollowMission>(server.Settings(), data));
    }
    if (offers != _availableMissions)
        SetOffers(std::move(offers));
}

void ClientFollowMissionSystem::SetOffers(std::vector<Offer> offers)
{
    _availableMissions = std::move(offers);
    std::erase_if(_activePoints,
                  [this](const auto& point) { return !std::ranges::count(_availableMissions, point.first); });
    for (const Offer& mission : _availableMissions)
        if (!_activePoints.contains(mission))
            ShowPoint(mission, _activePoints[mission]);
    _offerCount.SetValue(_availableMissions.size());
    _offersChanged.Execute();
}

void ClientFollowMissionSystem::ShowPoint(const Offer& mission, DisposableGroup& shown)
{
    const Params& given = InputParams();
    FollowMissionPoint& point = given.Pool->Get(
        given.PointTemplate, {given.ActiveMissionObserver, mission->Data().StartPoint}, given.City.Get());
    point.OnBikeStopped()
        .SwitchToLatest([this, mission, &point] { return Ask(*mission).TakeUntil(point.OnBikeExit()); })
        .When(true)
        .Subscribe([this, mission] { ForceMissionStart(mission->ID()); })
        .AddTo(shown);
    point.AddTo(shown);
}

Observable<bool> ClientFollowMissionSystem::Ask(const FollowMission& mission) const
{
    const Params& given = InputParams();
    if (!given.ActiveMissionObserver->HasActiveMission())
        return OfferMission(given.Windows, given.Tutorial,
                            Pursuit::OfferOf(mission, mission.BonusReward(), given.SoftMoneyCode));
    GetNotificationWindow()->InfoNotifier(given.ActiveMissionObserver->RefusalPhrase());
    return {};
}

// The ride

void ClientFollowMissionSystem::ForceMissionStart(const std::string& missionId)
{
    const Params& given = InputParams();
    if (given.ActiveMissionObserver->CurrentActiveMission())
        return;
    const std::optional<FollowMissionGeneratedData> terms = given.Server->StartMission(missionId);
    if (!terms)
        return;
    _start = {given.LocalPlayer->WorldPosition(), given.LocalPlayer->WorldRotation()};
    Ride(*terms);
}

void ClientFollowMissionSystem::Ride(const FollowMissionGeneratedData& terms)
{
    const Params& given = InputParams();
    IFollowTarget& target = given.TargetSpawner->Spawn(terms, *given.LocalPlayer);
    const auto mission = std::make_shared<ActiveFollowMission>(given.Server->Settings(), terms, &target);
    Pursuit::Run(mission, given.LocalPlayer, given.Ui).Subscribe([this] { OnOver(); }).AddTo(_runDisposables);
    given.ActiveMissionObserver->SetActiveMission(mission, [this] { DropCurrentMission(); }).AddTo(_runDisposables);
    Disposable::FromAction([this, mission] {
        mission->Dispose();
        _activeMission.SetValue(nullptr);
    }).AddTo(_runDisposables);
    _activeMission.SetValue(mission);
    _missionStarted.Execute(mission);
}

void ClientFollowMissionSystem::OnOver()
{
    const std::shared_ptr<ActiveFollowMission> mission = _activeMission.Value();
    if (const std::optional<FollowMissionFailureReason> reason = mission->Rules().Failure())
    {
        Finish(EnumText(*reason));
        OfferAgain(mission->Data(), *reason);
        return;
    }
    const RpcCall claim =
        InputParams().Server->SendMissionCompletedCommand(mission, mission->Reward(), mission->Rules().BonusAmount());
    Finish(MissionWon);
    ShowReward(*mission, RewardClaim::Follow(claim));
}

/// The server pays for as many wins as it has stored offers, so a lost ride leaves one for the next try.
void ClientFollowMissionSystem::OfferAgain(const FollowMissionGeneratedData& terms, FollowMissionFailureReason reason)
{
    MissionFailureWindowParams failure = Pursuit::FailureOf(reason);
    failure.CanRepeat = true;
    _aftermath.Clear();
    const auto window = InputParams().Windows->Show<MissionFailureWindow>(std::move(failure));
    window->OnRepeatButtonClicked()
        .Subscribe([this, terms] {
            if (InputParams().ActiveMissionObserver->CurrentActiveMission())
                return;
            InputParams().CustomRespawner->Respawn(_start.Position, _start.Rotation, "");
            Ride(terms);
        })
        .AddTo(_aftermath);
}

void ClientFollowMissionSystem::ShowReward(const ActiveFollowMission& mission, std::shared_ptr<RewardClaim> claim)
{
    const Params& given = InputParams();
    _aftermath.Clear();
    ShowMissionRewards(given.Windows, given.MoneyViews, FollowMission::TitleCode,
                       Pursuit::LinesOf(mission, given.SoftMoneyCode), std::move(claim), _aftermath);
}

/// Reports the end of the running one and removes it; false if there is none, or that is already being done.
bool ClientFollowMissionSystem::Finish(std::string_view result)
{
    if (!IsMissionActive() || std::exchange(_isFinishing, true))
        return false;
    _missionFinished.Execute({Mission(), std::string(result)});
    _runDisposables.Clear();
    _isFinishing = false;
    return true;
}

bool ClientFollowMissionSystem::DropCurrentMission()
{
    return Finish(EnumText(FollowMissionFailureReason::RejectedByUser));
}

void ClientFollowMissionSystem::RejectMission()
{
    if (DropCurrentMission())
        InputParams().Windows->Show<MissionFailureWindow>(
            Pursuit::FailureOf(FollowMissionFailureReason::RejectedByUser));
}
}
