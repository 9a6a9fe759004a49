#pragma once

#include "Client/Missions/Event/EventSystemBase.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Game
{
class BikeUiProvider;
struct EventResultRow;
class EventRaceMission;
class EventRaceMissionPoint;
class EventRaceMissionUI;
class EventRaceTrackPoint;
class MarkerPointTracker;

struct EventRaceSystemParams
{
    EventWorld World;
    std::vector<Ref<EventRaceMissionPoint>> StartPoints;
    Ref<EventRaceMissionUI> Ui;
    Ref<Game::BikeUiProvider> BikeUiProvider;
    Ref<Game::MarkerPointTracker> MarkerPointTracker;
};

/// What both races have in common: their start points, and the ride from the grid to the result.
class EventRaceSystem : public EventSystemBase
{
public:
    struct Finish
    {
        std::shared_ptr<IMission> Mission;
        /// From 1.
        int Place = 0;
    };

    [[nodiscard]] Disposable Init();

    /// The player is in the result.
    Observable<Finish> RaceComplete() const { return _raceComplete; }
    Observable<> OnLocalPlayerCheckPointPassed() const { return _onLocalPlayerCheckPointPassed; }

    /// The one that the player is in, or null.
    std::shared_ptr<const EventRaceMission> Race() const;
    /// Other gates are the next ones now, or none.
    Observable<> NextGatesChanged() const { return _nextGatesChanged; }

protected:
    using Riders = std::vector<EventStartInfoData::Participant>;

    EventRaceSystem(EventRaceSystemParams params, MissionType type, const EventKind& kind);

    std::string ZoneOf(const EventModel& event) const final;
    std::shared_ptr<EventSession> CreateMission(std::shared_ptr<EventModel> event) final;
    void OnEventCanceled(EventSession& mission) final;

    /// None if the server calls the race off, refuses the player or does not answer, of which the player is told.
    Task<std::optional<EventStartInfoData>> AskToRace(std::shared_ptr<EventRaceMission> mission);
    /// The own place on the grid, from 1; 0 for one who is not in the queue.
    int OwnPlace(const Riders& riders) const;
    /// Lasts from the grid to the result.
    Task<> Ride(std::shared_ptr<EventRaceMission> mission, Ref<EventRaceTrackPoint> track, Riders riders);
    /// Ends when the countdown may begin.
    virtual Task<> WaitForRiders(std::shared_ptr<EventRaceMission>, Riders) { return {}; }
    /// Tells how the last race has ended, or that it was called off; none if there was nothing to tell.
    const WindowLease<>& Verdict() const { return _verdict; }

    const EventRaceSystemParams _params;

private:
    Task<> RideToTheLine(std::shared_ptr<EventRaceMission> mission, Ref<EventRaceTrackPoint> track, Riders riders);
    Task<std::optional<EventResultData>> FetchResult(std::shared_ptr<EventRaceMission> mission);
    void Display(EventRaceMission& mission, DisposableGroup& riding);
    void LeadFromGateToGate(const EventRaceMission& mission, const EventRaceTrackPoint& track, DisposableGroup& riding);
    std::vector<EventResultRow> ResultRows(const std::shared_ptr<EventRaceMission>& mission, EventResultData result);
    /// It closes with the world. The bike stops, as it would roll on from the line into a house.
    void Conclude(const WindowLease<>& verdict);

    WindowLease<> _verdict;
    ReactiveCommand<Finish> _raceComplete;
    ReactiveCommand<> _onLocalPlayerCheckPointPassed;
    ReactiveCommand<> _nextGatesChanged;
};
}
