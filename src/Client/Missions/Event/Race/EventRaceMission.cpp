/*
 * Holds the state of one race for the own rider. LineUp must come before RaceStart, since it sets
 * the track and the time limit; RaceStart then ties score, laps and clock to the route through one
 * group, and clearing that group ends them together. Places come from the grid first, then from
 * the participant table, and at last from the value kept at the line.
 */
#include "Client/Missions/Event/Race/EventRaceMission.h"

#include "Client/Missions/Event/Race/CheckpointRoute.h"
#include "Client/Missions/Event/Race/EventRaceCheckPoint.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Transform.h"
#include "WebContent/Records/RaceRecords.h"

namespace Game
{
namespace
{
const char* ResetPlayerReason(MissionType type)
{
    return type == MissionType::EventRaceCity ? "event_race_city_mission_started" : "event_race_track_mission_started";
}
}

EventRaceMission::EventRaceMission(const EventWorld& world, MissionType type, std::shared_ptr<EventModel> event)
    : EventSession(world, type, std::move(event))
{
    // Disposing of the mission's resources in mid-race thus closes the gates too.
    Disposable::FromAction([this] { RaceEnd(); }).AddTo(Disposables());
}

void EventRaceMission::LineUp(const EventRaceTrackPoint& track, int place,
                              std::vector<EventStartInfoData::Participant> grid)
{
    _track = &track;
    _grid = std::move(grid);
    // A rider who is missing from the grid comes with place 0 and is counted as the first.
    _gridPlace = std::max(place, 1);
    // The limit runs from the line-up, so waiting for riders and the countdown use up part of it.
    _latestEnd = Time::RealNow() + Event()->Terms().MissionDuration;
    const Transform& position = track.StartPosition(place);
    _world.Player->Reset(position.Position(), position.Rotation(), ResetPlayerReason(Type()));
}

void EventRaceMission::RaceStart()
{
    CheckpointRoute& route = _track->Route();
    _placeAtTheLine.reset();
    _lapsDone.SetValue(0);
    route.ScoresOnPassCheckPoint()
        .Subscribe([this](int scores) {
            SetOwnScore(OwnScore() + scores);
            _checkPointPassed.Execute();
        })
        .AddTo(_racing);
    route.LapCompleted().Subscribe([this] { OnLapCompleted(); }).AddTo(_racing);
    _clock.Start().AddTo(_racing);
    // The route begins last, when the listeners and the clock are ready for the first gate.
    route.Begin().AddTo(_racing);
}

void EventRaceMission::OnLapCompleted()
{
    _clock.CompleteLap();
    _lapsDone.SetValue(_lapsDone.Value() + 1);
    if (!IsCompleted())
        return;
    // Without standings there is no place to keep, and GetPlaceInRace goes on working it out on
    // each call.
    if (RiderCount() > 0)
        _placeAtTheLine = GetPlaceInRace();
    RaceEnd();
}

bool EventRaceMission::IsTimeUp() const
{
    return Event()->State().Value() >= EventStates::Completed || Time::RealNow() >= _latestEnd;
}

int EventRaceMission::Laps() const
{
    return Event()->Race().Laps;
}

int EventRaceMission::GetPlaceInRace() const
{
    if (_placeAtTheLine)
        return *_placeAtTheLine;
    const std::vector<Standing> riders = Standings();
    // As long as the first standing has 0 points the scores say nothing, so the grid decides.
    const bool isOnGrid = !riders.empty() && riders.front().Score == 0;
    return isOnGrid ? PlaceOnGrid(riders) : Participants().GetPlace(_world.Player->NetId());
}

int EventRaceMission::PlaceOnGrid(const std::vector<Standing>& riders) const
{
    // From grid place 3, with the rider of place 1 absent and that of place 2 present, this gives
    // 1 + 1 = 2.
    return 1 + static_cast<int>(std::ranges::count_if(_grid, [&](const EventStartInfoData::Participant& other) {
               return other.Place < _gridPlace && std::ranges::count(riders, other.UserId, &Standing::UserId) > 0;
           }));
}

std::vector<Vector3> EventRaceMission::NextGates() const
{
    std::vector<Vector3> places;
    if (_track)
        for (const Ref<EventRaceCheckPoint>& gate : _track->Route().CurrentActiveCheckPoints().Value())
            places.push_back(gate->GetTransform().Position());
    return places;
}

Vector3 EventRaceMission::GpsArrowTargetPosition() const
{
    const Vector3 rider = _world.Player->WorldPosition();
    const Ref<EventRaceCheckPoint> next = _track ? _track->Route().GetNearestActivePoint(rider) : nullptr;
    // Before the line-up and while no gate is active, the arrow points to the mission's own
    // position.
    return next ? next->GetTransform().Position() : Position();
}

std::string EventRaceMission::AnalyticsLevelName() const
{
    return Type() == MissionType::EventRaceCity ? "race_" + ID() : "";
}
}
