#include "Client/Missions/Event/Race/EventRaceCityMissionSystem.h"

#include "Client/Missions/Event/Race/EventRaceMission.h"
#include "Client/Missions/Event/Race/EventRaceMissionPoint.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"

namespace Game
{
EventRaceCityMissionSystem::EventRaceCityMissionSystem(EventRaceSystemParams params)
    : EventRaceSystem(std::move(params), MissionType::EventRaceCity, EventKind::RaceCity)
{
}

void EventRaceCityMissionSystem::RegisterToMission(EventSession& mission)
{
    const auto start = std::ranges::find(_params.StartPoints, ZoneOf(*mission.Event()),
                                         [](const Ref<EventRaceMissionPoint>& one) { return one->MissionZoneName(); });
    mission.Register();
    Activate(mission);
    Play(std::static_pointer_cast<EventRaceMission>(mission.shared_from_this()), (*start)->Track())
        .AddTo(mission.Disposables());
}

/// It belongs to the mission, so whatever ends that ends this at its next wait.
Task<> EventRaceCityMissionSystem::Play(std::shared_ptr<EventRaceMission> mission, Ref<EventRaceTrackPoint> track)
{
    // Of a race that was called off meanwhile the model may say nothing more. The server does.
    const Task<> started = WaitUntil([mission] {
        const EventModel& event = *mission->Event();
        return event.State().Value() >= EventStates::Started || event.ServerUtcTimeNow() >= event.StartUtcTime();
    });
    co_await started;
    const auto asked = AskToRace(mission);
    if (const std::optional<EventStartInfoData> start = co_await asked)
    {
        const auto ridden = Ride(mission, track, start->Queue);
        co_await ridden;
    }
    DisposeMission(*mission);
}
}
