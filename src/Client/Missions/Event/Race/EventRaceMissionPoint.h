#pragma once

#include "Client/Missions/Event/EventStartPoint.h"

namespace Engine
{
class Label;
}

namespace Game
{
class DataRelatedTimer;
class EventRaceTrackPoint;

/// Where the riders of a race gather, "templates/events/RacePoint". It enlists those who stand in its zone on a bike
/// that the race admits: for the city just before the start, and for a circuit, to which they leave, at the start.
class EventRaceMissionPoint final : public EventStartPoint
{
    GAME_COMPONENT(EventRaceMissionPoint, EventStartPointParams)

    static constexpr float SecondsBeforeNextQueue = 30;

    /// None for a race that is ridden elsewhere.
    Ref<EventRaceTrackPoint> Track() const { return _track; }
    /// Fires when the own rider is here on a bike that the race does not admit, with the types that it does.
    Observable<std::vector<std::string>> OnPlayerBikeIsNotValid() const { return _onPlayerBikeIsNotValid; }

private:
    void Init() override;
    void ShowPhase(EventStates state) override;
    void OnTick() override;

    std::span<const std::string> RequiredBikeTypes() const;
    void UpdateRequiredBikeTypes();
    bool IsPlayerWaiting() const;
    bool IsBikeAdmitted() const override;
    void TellIfBikeIsNotValid();
    void RefuseIfBusy() const;

    Ref<EventRaceTrackPoint> _track;
    Ref<Label> _typeRequiredText;
    Ref<DataRelatedTimer> _timer;

    EventStates _lastEventState = EventStates::Unknown;
    /// Real time.
    std::optional<double> _lastBikeValidationTime;
    ReactiveCommand<std::vector<std::string>> _onPlayerBikeIsNotValid;
    DisposableSlot _typesText;
};
}
