/*
 * Turns the streams of the player's deeds into handlers and passes them to `DailyTaskSystem`,
 * which finds the tasks they count for. All subscriptions are made in the constructor and share
 * one group, which `Dispose` clears. Distance alone is gathered, in `_distanceTravelled`, and sent
 * as a sum by `FlushDistanceChanges`; the other deeds are passed on as they come.
 */
#include "Client/DailyTask/DailyTaskWatcher.h"

#include "Client/DailyTask/DailyTaskHandlers.h"
#include "Client/DailyTask/DailyTaskSystem.h"
#include "Client/DailyTask/DailyTaskWindow.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionSystem.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Engine/Base/Math.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "WebContent/Content.h"

namespace Game
{
DailyTaskWatcher::DailyTaskWatcher(const PlayerDeeds& deeds, DailyTaskSystem& system, const UserDailyTasks& tasks,
                                   const Content& content)
    : _system(system), _tasks(tasks)
{
    WatchMissions(deeds);
    WatchEvents(deeds);
    WatchRide(deeds, content);
}

void DailyTaskWatcher::WatchMissions(const PlayerDeeds& deeds)
{
    deeds.MissionFinished
        .Subscribe([this](const MissionResult& end) {
            // Both casts are tried at each end of a mission, and one of another kind fails both
            // and reports nothing. A delivery is judged by `IsWon`, a show by the text of its
            // result.
            const auto delivery = std::dynamic_pointer_cast<const DeliveryMission>(end.Mission);
            if (delivery && end.IsWon())
                _system.TryReportDailyTask(DeliveryMissionDailyTaskHandler(*delivery));
            const auto show = std::dynamic_pointer_cast<const StuntMissionWrapper>(end.Mission);
            if (show && end.Result == EnumText(CompleteType::Success))
                _system.TryReportDailyTask(StuntMissionDailyTaskHandler(show->Model()->GetBonusRewardCount()));
        })
        .AddTo(_disposables);
    deeds.FastTrackEnded.Filter([](const PlayerDeeds::FastTrackRun& run) { return run.IsSuccess; })
        .Subscribe([this] { _system.TryReportDailyTask(SimpleDailyTaskHandler(TaskType::FastTrackMissionTask, 1)); })
        .AddTo(_disposables);
}

void DailyTaskWatcher::WatchEvents(const PlayerDeeds& deeds)
{
    deeds.RaceFinished
        .Subscribe([this](const PlayerDeeds::Race& race) {
            using enum RaceDailyTaskHandler::RaceType;
            // A deed is always one of the two concrete kinds; `RaceAny` is something that only a
            // task's record asks for.
            _system.TryReportDailyTask(RaceDailyTaskHandler(race.Place, race.IsOnTrack ? RaceOnTrack : RaceInCity));
        })
        .AddTo(_disposables);
    // Both streams carry a bare number, so the type passed along is all that tells a place from a
    // delivered count. Swapping the two would compare a place with a required amount.
    const auto watch = [this](const Observable<int>& finished, EventDailyTaskHandler::EventType type) {
        finished.Subscribe([this, type](int value) { _system.TryReportDailyTask(EventDailyTaskHandler(value, type)); })
            .AddTo(_disposables);
    };
    watch(deeds.MassDeliveryFinished, EventDailyTaskHandler::EventType::EventDelivery);
    watch(deeds.MasteryFinished, EventDailyTaskHandler::EventType::EventMastery);
}

void DailyTaskWatcher::WatchRide(const PlayerDeeds& deeds, const Content& content)
{
    const auto count = [this](const Observable<>& deed, TaskType type) {
        deed.Subscribe([this, type] { _system.TryReportDailyTask(SimpleDailyTaskHandler(type, 1)); })
            .AddTo(_disposables);
    };
    count(deeds.NitroStarted, TaskType::NitroTask);
    count(deeds.EmoticonShown, TaskType::EmoticonTask);
    count(deeds.NearMiss, TaskType::DangerousDriveTask);
    // The window passes the same `AdvertSource` when it shows an advert, so the two uses must keep
    // sharing that constant or its adverts would no longer count.
    count(deeds.AdvertShown.When(DailyTaskWindow::AdvertSource).AsUnit(), TaskType::VideoTask);

    deeds.JumpStarted.Subscribe([this](float seconds) { _system.TryReportDailyTask(JumpDailyTaskHandler(seconds)); })
        .AddTo(_disposables);
    deeds.StuntCompleted
        .Subscribe([this, &content](const std::string& code) {
            // A code that the game data does not know is skipped. The lambda holds `content` by
            // reference, which is why it must outlast the subscriptions.
            if (const WebContent::Stunts* stunt = content.Stunts.Find(code))
                _system.TryReportDailyTask(StuntDailyTaskHandler(*stunt));
        })
        .AddTo(_disposables);
    deeds.MoneyChanged
        .Subscribe([this](const UserMoney::BalanceChange& change) {
            // Only a rise counts: going from 450 to 500 reports 50, while going from 500 to 450
            // gives -50 and reports nothing. Spending does not take back progress.
            if (const int gain = change.NewAmount - change.OldAmount; gain >= 1)
                _system.TryReportDailyTask(MoneyDailyTaskHandler(change.Code, gain));
        })
        .AddTo(_disposables);

    deeds.Ridden.Subscribe([this](float metres) { IncrementDistance(metres); }).AddTo(_disposables);
    deeds.Leaving.Subscribe([this] { FlushDistanceChanges(); }).AddTo(_disposables);
    deeds.IsGarageOpen
        .Subscribe([this](bool isOpen) {
            // Closing the garage starts the sum afresh, so a remainder too small for the flush at
            // opening is not carried into the next ride.
            if (isOpen)
                FlushDistanceChanges();
            else
                _distanceTravelled = 0;
        })
        .AddTo(_disposables);
}

void DailyTaskWatcher::IncrementDistance(float metres)
{
    const auto asksForDistance = [](const auto& entry) {
        return !entry.Value->Rewarded() && entry.Value->IsOfType(TaskType::DistanceTask);
    };
    // The first open distance task decides only when to flush; the report is still offered to each
    // task of that type. Without such a task the metres are not gathered at all.
    const auto task = std::ranges::find_if(_tasks.Tasks(), asksForDistance);
    if (task == _tasks.Tasks().end())
        return;
    _distanceTravelled += metres;
    // With 900 of 1000 metres reported, 100 more trigger the flush; with a target of 5000 it comes
    // at 500. At 997 of 1000 the target is reached after 3 metres, but the flush refuses until
    // more than 5 have gathered.
    const bool isReached = _distanceTravelled + static_cast<float>((*task).Value->CurrentCount()) >=
                           static_cast<float>((*task).Value->TargetCount());
    if (isReached || _distanceTravelled >= LongestUnreported)
        FlushDistanceChanges();
}

void DailyTaskWatcher::FlushDistanceChanges()
{
    if (_distanceTravelled <= DistanceStep)
        return;
    // The sum is zeroed before the report goes out, so the same metres cannot be sent twice. What
    // rounding adds or drops is not carried over: 12.6 is sent as 13.
    const int metres = Math::RoundToInt(std::exchange(_distanceTravelled, 0));
    _system.TryReportDailyTask(SimpleDailyTaskHandler(TaskType::DistanceTask, metres));
}
}
