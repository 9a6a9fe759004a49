/*
 * Keeps the player supplied with stunt missions and runs one ride at a time. Refresh waits until a
 * generation is due and no ride is in the way, then has Generate send new missions to the server,
 * and afterwards works out the next wait. A ride goes from StartMission through the server's
 * answer to Begin, which puts all that must end with it into _runDisposables; Finish settles with
 * the server, announces the result and only then clears that group. _mission and _isStarting tie
 * the two halves together, as either holds a generation back.
 */
#include "Client/StuntMissionSystem/StuntMissionSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/IServerTimeSystem.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Seconds by which a generation is late, so that it is not early by the server's clock.
constexpr int64_t SafeTimeCorrection = 10;
}

void StuntMissionSystem::Init()
{
    // Disposal ends a ride without Finish, so no result is announced. The flag is reset by hand
    // because the subscription that would reset it belongs to Disposables(), and left set it would
    // block later starts and generations.
    AtDispose([this] {
        _generateDisposable.Clear();
        _runDisposables.Clear();
        _isStarting = false;
    });
    Refresh();
}

// The offers

int64_t StuntMissionSystem::SecondsToGeneration() const
{
    // Zero or less means due. With the last generation at 1000, a cooldown of 600 and a server
    // time of 1500 it gives 1000 + 600 - 1500 + 10 = 110.
    const Params& given = InputParams();
    return given.MetaModel->LastGenerationTime().Value() +
           Math::TruncateToLong(given.Rider.Content->StuntMissionSettings->GenerationCooldown) -
           given.ServerTime->GetTimeSec() + SafeTimeCorrection;
}

void StuntMissionSystem::Refresh()
{
    // A generation replaces the offers, and those of another world must stay.
    if (!InputParams().Generator->HasZones())
        return;
    // Each branch puts its wait into the same slot and comes back here, so the time is worked out
    // afresh after every wait. The middle one looks at each frame because _mission and _isStarting
    // are plain fields that announce nothing.
    const auto refresh = [this] { Refresh(); };
    if (const int64_t dueIn = SecondsToGeneration(); dueIn > 0)
        _generateDisposable = Streams::Timer(static_cast<float>(dueIn), Clock::Real).Subscribe(refresh);
    else if (_mission || _isStarting)
        _generateDisposable =
            Streams::EveryFrame().First([this] { return !_mission && !_isStarting; }).Subscribe(refresh);
    else
        _generateDisposable = AskForMissions();
}

Task<> StuntMissionSystem::AskForMissions()
{
    const auto asked = AskUntilAnswered(*InputParams().Server, [this] { return Generate(); });
    co_await asked;
    // The refresh fills the slot that this task must have taken by then.
    co_await NextFrame();
    Refresh();
}

// Checks the conditions of Refresh again, since a ride can have started or the due time moved
// before the call is made. The generator is given the ids that are already listed along with the
// count.
RpcCall StuntMissionSystem::Generate()
{
    const Params& given = InputParams();
    if (SecondsToGeneration() > 0 || _mission || _isStarting)
        return RpcCall::NotAllowed();
    std::vector<std::string> listed;
    for (const auto& [missionId, mission] : given.MetaModel->AllMissions())
        listed.push_back(missionId);
    const int count = given.Rider.Content->StuntMissionSettings->GenerationMissionCount;
    return given.MetaModel->AddStuntMissions(given.Generator->GenerateMissions(count, listed));
}

Ref<SceneStuntMissionData> StuntMissionSystem::ZoneOf(const std::string& missionId) const
{
    for (const Ref<SceneStuntMissionData>& zone : InputParams().Zones)
        if (zone->MissionId() == missionId)
            return zone;
    return nullptr;
}

// Needs both halves: an offer whose zone is not among Zones gives null, just as an unknown id
// does. Each call makes a new wrapper without a model, so compare missions by id and not by
// pointer.
std::shared_ptr<StuntMissionWrapper> StuntMissionSystem::Find(const std::string& missionId) const
{
    const auto* mission = InputParams().MetaModel->AllMissions().Find(missionId);
    const Ref<SceneStuntMissionData> zone = ZoneOf(missionId);
    return mission && zone ? std::make_shared<StuntMissionWrapper>(*mission, *zone) : nullptr;
}

/// At once, whenever the server has told of them, and when one expires.
Observable<> StuntMissionSystem::OffersChanged() const
{
    // Each update rebuilds the merged expiries from the current list and drops the old ones. The
    // inner StartWith passes the update itself on; the outer one makes the first list without
    // waiting for an update.
    const Ref<UserStuntMissions> missions = InputParams().MetaModel;
    return missions->Updated().StartWith().SwitchToLatest([missions] {
        std::vector<Observable<>> expiries;
        for (const auto& [missionId, mission] : missions->AllMissions())
            expiries.push_back(mission->Expired());
        return Streams::Merge(expiries).StartWith();
    });
}

Observable<MissionChange> StuntMissionSystem::Changed() const
{
    return ActiveMissionChanged().Merge(OffersChanged()).Map([this] {
        return MissionChange{Type(), _mission ? _mission->ID() : ""};
    });
}

Observable<MissionType> StuntMissionSystem::ChangedCountMissions() const
{
    return OffersChanged().Map([] { return MissionType::Stunt; });
}

Observable<MissionResult> StuntMissionSystem::MissionFinished() const
{
    // This reads _mission when the result fires, which works because Finish executes _onCompleted
    // before it clears the run.
    return OnCompleted().Map([this](CompleteType result) { return MissionResult{_mission, EnumText(result)}; });
}

AnalyticsTask StuntMissionSystem::GetAnalyticsTask() const
{
    return {StuntMissionWrapper::NotReported};
}

// The ride

void StuntMissionSystem::StartMission(const std::string& missionId)
{
    // The flag covers the time between the request and its answer, when _mission is still null and
    // a second call would otherwise get through.
    if (_isStarting || InputParams().Observer->CurrentActiveMission() || !Find(missionId))
        return;
    _isStarting = true;
    const auto onAnswer = [this, missionId](const RpcResult& result) {
        _isStarting = false;
        if (result.Succeeded())
            Begin(missionId);
        else
            _startRefused.Execute();
    };
    InputParams().MetaModel->StartStuntMission(missionId).Completed().Subscribe(onAnswer).AddTo(Disposables());
}

void StuntMissionSystem::Begin(const std::string& missionId)
{
    const Params& given = InputParams();
    const auto* offer = given.MetaModel->AllMissions().Find(missionId);
    // Each can happen while the call is on its way; without a bike the player is in the garage.
    if (!offer || given.Observer->CurrentActiveMission() || !given.Player->Bike().Value())
    {
        given.MetaModel->CancelStuntMission();
        return;
    }

    // Dereferenced below without a check, as StartMission has already found this zone through
    // Find.
    const Ref<SceneStuntMissionData> zone = ZoneOf(missionId);
    const auto model = std::make_shared<StuntMissionModel>((*offer)->MissionData());
    _mission = std::make_shared<StuntMissionWrapper>(*offer, *zone, model);
    const auto controller = std::make_shared<StuntMissionController>(
        model, given.Rider, [zone, player = given.Player] { return zone->Contains(player->WorldPosition()); });
    // The controller only says that the ride is over; whether the base points were reached decides
    // between success and failure.
    controller->OnCompleted()
        .Subscribe([this, model] { Finish(model->HasBasePoints() ? CompleteType::Success : CompleteType::Failure); })
        .AddTo(_runDisposables);
    Disposable::Owning(controller).AddTo(_runDisposables);
    zone->ShowBorder().AddTo(_runDisposables);
    given.Observer->SetActiveMission(_mission, [this] { DropCurrentMissionNotReason(); }).AddTo(_runDisposables);
    // _mission goes first, as setting _activeMission fires Changed, whose listeners are to read an
    // empty id by then. The start keeps the same order: _mission is set well before
    // _activeMission.
    Disposable::FromAction([this] {
        _mission = nullptr;
        _activeMission.SetValue(nullptr);
    }).AddTo(_runDisposables);
    _activeMission.SetValue(model);
    // Comes last, so that listeners find the model, the border and the observer's active mission
    // in place.
    _missionStarted.Execute(_mission);
}

/// False if none is running, or it is already being ended.
bool StuntMissionSystem::Finish(CompleteType result)
{
    // The exchange lets just one caller through: a listener of _onCompleted, or something disposed
    // with the run, may call back in here while _mission is still set.
    if (!_mission || std::exchange(_isFinishing, true))
        return false;
    // The claim is made before the result is announced, so listeners can already read Pay(), and
    // while _activeMission still holds the points.
    if (result == CompleteType::Success)
        _pay = RewardClaim::Follow(
            InputParams().MetaModel->CompleteStuntMission(_activeMission.Value()->RespectPoint().Value()));
    else
        InputParams().MetaModel->CancelStuntMission();
    _onCompleted.Execute(result);
    _runDisposables.Clear();
    _isFinishing = false;
    return true;
}
}
