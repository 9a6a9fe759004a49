#pragma once

#include "Client/Missions/Event/EventSession.h"
#include "Client/Missions/Event/Race/LapClock.h"

namespace Game
{
class EventRaceTrackPoint;

/// A race, through the city or on a circuit. It counts the own rider's gates and laps, and knows the places of all.
class EventRaceMission final : public EventSession
{
public:
    EventRaceMission(const EventWorld& world, MissionType type, std::shared_ptr<EventModel> event);

    /// Puts the own bike on the grid of that track. `place` counts from 1. Of the grid's riders some may not come.
    void LineUp(const EventRaceTrackPoint& track, int place, std::vector<EventStartInfoData::Participant> grid);
    /// From now on gates and laps count, and the clock runs. All that ends with the last lap, or with the handle.
    void RaceStart();
    void RaceEnd() { _racing.Clear(); }
    /// Whether the event is over, or the race has lasted as long as it may.
    bool IsTimeUp() const;

    int Laps() const;
    const ReadOnlyProperty<int>& LapsDone() const { return _lapsDone; }
    bool IsCompleted() const { return _lapsDone.Value() >= Laps(); }
    const LapClock& Clock() const { return _clock; }
    Observable<> CheckPointPassed() const { return _checkPointPassed; }

    /// From 1. Up to the first gate it is the one on the grid among those who are there, and past the line it stays.
    int GetPlaceInRace() const;
    int RiderCount() const { return static_cast<int>(Standings().size()); }

    /// The places of those that may be passed next.
    std::vector<Vector3> NextGates() const;
    /// Where the next gate stands, while the race is ridden.
    Vector3 GpsArrowTargetPosition() const override;
    std::string AnalyticsLevelName() const override;

private:
    void OnLapCompleted();
    int PlaceOnGrid(const std::vector<Standing>& riders) const;

    Ref<const EventRaceTrackPoint> _track;
    std::vector<EventStartInfoData::Participant> _grid;
    int _gridPlace = 1;
    std::optional<int> _placeAtTheLine;
    /// A time of `Time::RealNow`.
    double _latestEnd = 0;
    LapClock _clock;
    ReactiveProperty<int> _lapsDone;
    ReactiveCommand<> _checkPointPassed;
    DisposableGroup _racing;
};
}
