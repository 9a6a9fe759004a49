#pragma once

#include "Client/Missions/Event/EventSession.h"
#include "Client/Missions/PointInCity.h"

namespace Game
{
class ZoneOutline;

struct EventStartPointParams
{
    std::shared_ptr<EventModel> EventData;
    EventWorld World;
};

/// Where the events of one zone gather. It is seen only while it has an event, in the colour of that event's phase.
/// Describe a derived class with this one as its base, and start its template from "templates/missions/Point".
class EventStartPoint : public PointInCity<EventStartPointParams>
{
    RECORD(EventStartPoint)
    using Params = EventStartPointParams;

    /// Seconds between two calls of `OnTick`.
    static constexpr float CheckInZoneTimeInterval = 0.5f;
    static constexpr int SecondsBeforeStartToRegister = 2;
    static constexpr float SecondsBeforeNextTryRegistration = 10;

    /// Takes that event in place of the one before, until its model is disposed.
    void Show(const std::shared_ptr<EventModel>& event, const EventWorld& world);

    CityPointKind Kind() const final { return CityPointKind::Event; }
    const std::string& MissionZoneName() const { return _missionZoneName; }
    Vector3 StartPoint() const { return GetTransform().Position(); }
    /// False for a player who is not on the street, and for a point without a `StartZone`.
    bool IsPlayerInStartZone(const IPlayer& player) const;

    /// Fires with the event's id.
    Observable<std::string> OnPlayerRegisterToEvent() const { return _onPlayerRegisterToEvent; }

protected:
    void Init() override;
    void OnCreated() override;
    /// Called every `CheckInZoneTimeInterval` while the event is available.
    virtual void OnTick() = 0;
    /// Called at `Init` and at each change. An override calls this one.
    virtual void ShowPhase(EventStates state);

    /// Whether the player could take part with the present one.
    virtual bool IsBikeAdmitted() const { return true; }

    const EventModel& Event() const { return *InputParams().EventData; }
    const EventWorld& World() const { return InputParams().World; }
    bool IsAboutToStart() const;
    /// Races take nobody who comes after the start.
    bool CanBeJoined() const;
    /// Does nothing if it has asked just now.
    void AskToRegister();
    void SetSeen(bool isSeen) const;

private:
    void TellWhoWaits() const;

    std::string _missionZoneName;
    Ref<ZoneOutline> _startZone;
    /// Played when it comes into sight; may be none.
    Ref<TweenAnimation> _startZoneScaler;
    PointColor _announcedColor = PointColor::Pale;
    PointColor _pendingColor = PointColor::Pink;
    PointColor _startedColor = PointColor::Pink;

    /// Real time.
    std::optional<double> _lastRegistrationTime;
    ReactiveCommand<std::string> _onPlayerRegisterToEvent;
};

/// The gate of an event that admits, or favours, some types of bike. False without a bike.
bool RidesBikeOfType(const IPlayer& player, const Content& content, std::span<const std::string> bikeTypes);
}
