#pragma once

#include "LocalRealm/Events/IEventHost.h"
#include "LocalRealm/Rooms/RaceRide.h"
#include "LocalRealm/Rooms/Room.h"

namespace LocalRealm
{
/// Company for one who plays alone: rides a round for ever, and tells the room of it as a client would. For a race it
/// goes to the grid, and back when that is over.
class ScriptedRider final : public RoomMember
{
public:
    /// As often as a client sends its pose.
    static constexpr float StepSeconds = 0.33f;

    /// `index` of `count` chooses the round and the place on it, `person` the name and the looks. The realtime id is
    /// `index` + 1. The rounds must outlive it.
    ScriptedRider(Room& room, std::span<const Round> rounds, int index, int count, int person);
    /// The same person as `other`, who only races.
    ScriptedRider(Room& room, int index, const ScriptedRider& other);

    RiderIdentity Identity() const;
    /// Whether it is over the line of the race that it rides, and so the room has heard.
    bool HasArrived() const { return _race && _race->IsThrough(); }
    /// Registers for the event, and scores from its start on. In a race that has set off before `now`, in Unix seconds,
    /// it is where it would be by then.
    void Play(const RivalPart& part, int64_t now);
    /// Moves on by `StepSeconds`. `now` is in Unix seconds.
    void Step(int64_t now);

    void Deliver(std::string_view) override {}
    void OnNewcomer() override;

private:
    void SendRegistration();
    int ScoreAt(int64_t now) const;
    void ShowProgress(int64_t now);
    Round::Place Ride(int64_t now);
    /// Metres to the right of the round by which it passes whoever is in the way.
    float WantedSwerve(const Round::Place& place) const;
    void Swerve(Round::Place& place);
    template <class Payload>
    void Send(Game::Realtime::PlayerComponentId component, const Payload& payload);

    Room& _room;
    int _person;
    /// Null for one who only races.
    const Round* _round = nullptr;
    /// Metres along the round.
    float _distance = 0;
    /// Metres to the right of the round.
    float _swerve = 0;
    /// The part that it takes in the latest event; it stays registered for that until the next.
    std::optional<RivalPart> _part;
    int _score = 0;
    std::optional<RaceRide> _race;
};
}
