#include "Client/Missions/Event/Race/EventRaceTrackMissionSystem.h"

#include "Client/Missions/Event/Race/EventRaceMission.h"
#include "Client/Missions/Event/Race/EventRaceMissionPoint.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"
#include "Client/Missions/Event/Race/IRaceTravel.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Engine/Scene/Transform.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Why the bike is reset on its arrival. The line-up that follows has a reason of its own.
constexpr const char* ResetPlayerReason = "event_race_track_race_started";
}

EventRaceTrackMissionSystem::EventRaceTrackMissionSystem(Params params)
    : EventRaceSystem(params.Race, MissionType::EventRaceTrack, EventKind::RaceTrack), _track(std::move(params))
{
}

Disposable EventRaceTrackMissionSystem::Init()
{
    if (_track.Travel && !_track.Travel->RaceId().empty())
        RaceOnTrack().AddTo(_disposables);
    return EventRaceSystem::Init();
}

// In the city

void EventRaceTrackMissionSystem::RegisterToMission(EventSession& mission)
{
    mission.Register();
    Activate(mission);
    Depart(std::static_pointer_cast<EventRaceMission>(mission.shared_from_this())).AddTo(mission.Disposables());
}

Task<> EventRaceTrackMissionSystem::Depart(std::shared_ptr<EventRaceMission> mission)
{
    const auto asked = AskToRace(mission);
    if (const std::optional<EventStartInfoData> start = co_await asked)
        _track.Travel->GoToTrack(mission->ID(), std::string(mission->Event()->Race().RacePreset), *start);
    else
        DisposeMission(*mission);
}

// On the circuit

Task<> EventRaceTrackMissionSystem::RaceOnTrack()
{
    const auto ready = FirstValue(_track.PlayerReady);
    co_await ready;
    const auto running = _world.User->Events().GetAvailableEvents(EventKind::RaceTrack);
    const auto event = std::ranges::find(running, _track.Travel->RaceId(), &EventModel::ID);
    if (event != running.end() && _track.Track)
    {
        const auto mission = std::static_pointer_cast<EventRaceMission>(
            Offer(*event, _track.Track->GetTransform().Position()).shared_from_this());
        const auto race = Play(mission).AddTo(mission->Disposables());
        // Also if the event is called off.
        co_await WhenEnded(race);
        const auto read = FirstValue(Verdict().OnClosed());
        co_await read;
    }
    _track.Travel->GoHome();
}

Task<> EventRaceTrackMissionSystem::Play(std::shared_ptr<EventRaceMission> mission)
{
    mission->Register();
    Activate(*mission);
    const auto asked = AskToRace(mission);
    const std::optional<EventStartInfoData> start = co_await asked;
    if (!start)
        co_return;
    const Transform& grid = _track.Track->StartPosition(OwnPlace(start->Queue));
    _track.CloseGarageAndSetBikeOnPoint({grid.Position(), grid.Forward()});
    _world.Player->Reset(grid.Position(), grid.Rotation(), ResetPlayerReason);
    const auto ridden = Ride(mission, _track.Track, start->Queue);
    co_await ridden;
}

/// Nobody is waited for longer than the time to load, which ends for all at once. By then the scripted riders are off.
Task<> EventRaceTrackMissionSystem::WaitForRiders(std::shared_ptr<EventRaceMission> mission, Riders riders)
{
    const auto own = FirstValue(_world.Player->WaitUntilBikeAndCharacterReady());
    co_await own;
    if (const Ref<ISyncEventParams> room = _world.Player->EventParams())
        room->ReadyToStartEvent();
    const auto isReady = [room = _world.Realtime](const EventStartInfoData::Participant& rider) {
        return std::ranges::any_of(room->NetworkPlayers(), [&rider](const auto& entry) {
            const NetworkPlayerEventParams& part = entry.Value->Events();
            return part.UUID() == rider.UserId && part.IsReadyToStart();
        });
    };
    const int64_t latestStart = mission->Event()->StartUtcTime() + _world.Content->SettingsRace->TimeToLoad;
    const Task<> gathered = WaitUntil(
        [=] { return mission->Event()->ServerUtcTimeNow() >= latestStart || std::ranges::all_of(riders, isReady); });
    co_await gathered;
}
}
