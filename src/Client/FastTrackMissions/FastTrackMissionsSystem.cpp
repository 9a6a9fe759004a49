/*
 * Decides which fast tracks the player can start, and takes one run at a time from start to
 * result. Stored progress and pending claims decide which start points are shown. StartMission
 * fills _mission and ties what the run needs to _run; a full count, the end of time, a drop or a
 * redraw then leads to CompleteMission, which undoes it and reports the result. _mission is the
 * shared state: the start points stay hidden while it is set, and signals about the run are
 * derived from it.
 */
#include "Client/FastTrackMissions/FastTrackMissionsSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/PlayerMissionPointsInteractor.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Transform.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserFastTrackMissions.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
using StartPoint = FastTrackMissionStartPointContent;

void FastTrackMissionsSystem::Init()
{
    const Params& given = InputParams();
    for (const Ref<StartPoint>& root : given.Roots)
    {
        // A start without a record gets no Init. AvailableMissions leaves it out too, so
        // ResetRoots keeps it hidden.
        const WebContent::FastTrackMissions* record = given.Content->FastTrackMissions.Find(root->Code());
        if (!record)
            continue;
        const auto admits = [this, code = root->Code()] { return IsRequiredBikeEquipped(code); };
        root->Init({[record] { return RequiredBikeTypesOf(*record); }, given.User->Bikes().EquippedBikeId().Map(admits),
                    given.Tracker, given.ActiveMissionObserver})
            .AddTo(Disposables());
    }

    UserFastTrackMissions& stored = given.User->FastTrackMissions();
    const auto isOfTrack = [](const std::string& thing) {
        return thing.starts_with(Calls::FastTrackMissionFinish.Name);
    };
    // A claim that begins or ends changes what is available, even when the stored progress does
    // not.
    Streams::Merge(stored.Updated(), RewardClaim::UnderWayChanged().Filter(isOfTrack).AsUnit())
        .StartWith()
        .Subscribe([this] { RefreshStartPoints(); })
        .AddTo(Disposables());
    Redrawn().Subscribe([this] { CompleteMission(FastTrackResult::Type::Cancelled); }).AddTo(Disposables());
    // A new time replaces the timer that waits for the old one.
    stored.RegenerationTime()
        .SwitchToLatest(
            [this] { return Streams::Timer(static_cast<float>(GetRegenerationTimeleftSec()), Clock::Real); })
        .Subscribe([this, &stored] {
            _refresh = AskUntilAnswered(*InputParams().Server, [&stored] { return stored.RefreshMissions(); });
        })
        .AddTo(Disposables());
    // This does not go through CompleteMission, so it reports no result of its own.
    AtDispose([this] {
        _refresh.Clear();
        _run.Clear();
        _mission.SetValue(nullptr);
    });
}

void FastTrackMissionsSystem::OpenStartPoints()
{
    _areStartPointsOpen = true;
    RefreshStartPoints();
}

void FastTrackMissionsSystem::RefreshStartPoints()
{
    // During a run the starts are hidden already, and ResetRoots would also hide the gate that is
    // being ridden to.
    if (!Mission())
        ResetRoots();
    _offersChanged.Execute();
}

/// The pay for a run brings the same tracks once more, and ends no other run.
Observable<> FastTrackMissionsSystem::Redrawn() const
{
    // The value present at subscription is no redraw, so it is skipped.
    return InputParams().User->FastTrackMissions().RegenerationTime().SkipCurrent().AsUnit().SampleAtEndOfFrame();
}

void FastTrackMissionsSystem::ResetRoots() const
{
    const std::vector<std::string> available = AvailableMissions();
    for (const Ref<StartPoint>& root : InputParams().Roots)
    {
        const bool isAvailable = std::ranges::count(available, root->Code()) > 0;
        root->GetSceneObject().SetActive(_areStartPointsOpen && !Mission() && isAvailable);
        root->HideCheckPoints();
    }
}

std::vector<std::string> FastTrackMissionsSystem::AvailableMissions() const
{
    std::vector<std::string> codes;
    for (const auto& mission : InputParams().User->FastTrackMissions().Missions())
    {
        const Ref<StartPoint> root = GetMissionSceneContent(mission->Code());
        // With a route of five steps, a best of 5 leaves nothing to earn, so the track is left
        // out.
        if (root && InputParams().Content->FastTrackMissions.Find(mission->Code()) &&
            mission->PointsReachedCount().Value() < std::ssize(root->Route()) &&
            !RewardClaim::IsUnderWay(FastTrackReward::ThingOf(mission->Code())))
            codes.push_back(mission->Code());
    }
    return codes;
}

int FastTrackMissionsSystem::BestOf(std::string_view code) const
{
    for (const auto& mission : InputParams().User->FastTrackMissions().Missions())
        if (mission->Code() == code)
            return mission->PointsReachedCount().Value();
    return 0;
}

Ref<StartPoint> FastTrackMissionsSystem::GetMissionSceneContent(std::string_view code) const
{
    const auto found = std::ranges::find(InputParams().Roots, code, &StartPoint::Code);
    return found == InputParams().Roots.end() ? nullptr : *found;
}

std::shared_ptr<IMapActivity> FastTrackMissionsSystem::CreateActivity(const std::string& code) const
{
    // The code must be one that AvailableMissions gives, as that has checked that both the start
    // and the record exist.
    return std::make_shared<FastTrackActivity>(code, GetMissionSceneContent(code)->GetTransform().Position(),
                                               InputParams().Content->FastTrackMissions.At(code).BaseRewardAmount);
}

int64_t FastTrackMissionsSystem::GetRegenerationTimeleftSec() const
{
    const Params& given = InputParams();
    // One second is added so that the timer ends after the stated time: with 1000 due and 990 now,
    // it waits 11.
    return given.User->FastTrackMissions().RegenerationTime().Value() - given.ServerTimeSystem->GetTimeSec() + 1;
}

// A run

bool FastTrackMissionsSystem::IsRequiredBikeEquipped(std::string_view code) const
{
    const Params& given = InputParams();
    return PlayerRules::IsFastTrackBike(*given.Content, code, given.User->Bikes().EquippedBikeId().Value());
}

bool FastTrackMissionsSystem::CanStartMission(std::string_view code) const
{
    // Any mission that is active blocks the start, not only a fast track.
    return !InputParams().ActiveMissionObserver->CurrentActiveMission() && IsRequiredBikeEquipped(code) &&
           std::ranges::count(AvailableMissions(), code) > 0;
}

void FastTrackMissionsSystem::StartMission(const std::string& code)
{
    if (!CanStartMission(code))
        return;
    const Params& given = InputParams();
    const Ref<StartPoint> root = GetMissionSceneContent(code);
    const auto mission =
        std::make_shared<FastTrackMission>(given.Content->FastTrackMissions.At(code), BestOf(code), root->Route());

    _mission.SetValue(mission);
    // Must follow SetValue, as it hides the starts only while a run is set, and must precede the
    // ToggleCheckPoints subscription, whose first gate it would hide.
    ResetRoots();
    given.ActiveMissionObserver->SetActiveMission(mission, [this] { DropCurrentMission(); }).AddTo(_run);
    given.Points->Entered<FastTrackMissionCheckPointContent>(CityPointKind::FastTrackCheckPoint)
        .Subscribe([root, mission](const StartPoint::CheckPoint& entered) {
            // A gate of another track or out of turn is ignored. Of two that share an order only
            // the first entered counts, since the count has moved on by the second.
            if (root->IsCurrentCheckPoint(entered, mission->PointsReachedCount().Value()))
                mission->ReachPoint();
        })
        .AddTo(_run);
    mission->PointsReachedCount().Subscribe([root](int points) { root->ToggleCheckPoints(points); }).AddTo(_run);
    const auto done = mission->PointsReachedCount().Filter([mission] { return mission->IsDone(); });
    // Whichever comes first judges the run; clearing _run then drops the other.
    Streams::Merge(done, Streams::Timer(mission->SecondsLeft())).Subscribe([this] { Judge(); }).AddTo(_run);
    // Fired last, so that listeners meet a run that is fully set up.
    _missionStarted.Execute(mission);
}

void FastTrackMissionsSystem::Judge()
{
    const FastTrackMission& mission = *_mission.Value();
    // Asks the stored progress, not the best that the run began with.
    const bool isBetter =
        InputParams().User->FastTrackMissions().CanFinishMission(mission.Code(), mission.PointsReachedCount().Value());
    CompleteMission(isBetter ? FastTrackResult::Type::Succeeded : FastTrackResult::Type::Failed);
}

/// False if there was none to end.
bool FastTrackMissionsSystem::CompleteMission(FastTrackResult::Type type)
{
    // The local copy keeps the run alive for the report below, after _mission has let go of it.
    const std::shared_ptr<FastTrackMission> mission = _mission.Value();
    // If a listener of MissionFinished, or the clearing of _run, asks to drop the mission again,
    // the flag makes that call return false, so the run is not reported twice.
    if (!mission || std::exchange(_isEnding, true))
        return false;
    _missionFinished.Execute({mission, ""});
    _run.Clear();
    _isEnding = false;
    _mission.SetValue(nullptr);
    // Needs _mission to be null already, or the starts would stay hidden.
    ResetRoots();
    _runEnded.Execute({mission->Code(), mission->PointsReachedCount().Value(), mission->Best(), type});
    return true;
}

// Signals

Observable<Ref<IFastTrackRun>> FastTrackMissionsSystem::RunningMission() const
{
    return _mission.Map([](const std::shared_ptr<FastTrackMission>& run) { return Ref<IFastTrackRun>(run.get()); });
}

Observable<MissionChange> FastTrackMissionsSystem::Changed() const
{
    return _mission.SkipCurrent().Map([this] { return MissionChange{Type(), Mission() ? Mission()->ID() : ""}; });
}

Observable<MissionType> FastTrackMissionsSystem::ChangedCountMissions() const
{
    return _offersChanged.Map([this] { return Type(); });
}

Observable<> FastTrackMissionsSystem::ActiveMissionChanged() const
{
    // Fires at the start of a run, at each point, and once more when the run is gone, as the null
    // then yields a single event.
    return _mission.SwitchToLatest([](const std::shared_ptr<FastTrackMission>& run) {
        return run ? run->PointsReachedCount().AsUnit() : Streams::Return(Unit());
    });
}
}
