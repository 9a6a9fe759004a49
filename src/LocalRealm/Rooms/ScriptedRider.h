#pragma once

#include "LocalRealm/Events/IEventHost.h"
#include "LocalRealm/Rooms/Room.h"
#include "LocalRealm/Rooms/Round.h"

namespace LocalRealm
{
/// Company for one who plays alone: rides a round for ever, and tells the room of it as a client would.
class ScriptedRider final : public RoomMember
{
public:
    /// As often as a client sends its pose.
    static constexpr float StepSeconds = 0.33f;

    /// `index` of `count` chooses the round and the place on it, `person` the name and the looks. The realtime id is
    /// `index` + 1. The rounds must outlive it.
    ScriptedRider(Room& room, std::span<const Round> rounds, int index, int count, int person);

    RiderIdentity Identity() const;
    /// Registers for the event, and scores from its start on.
    void Play(const RivalPart& part);
    /// Moves on by `StepSeconds`. `now` is in Unix seconds.
    void Step(int64_t now);

    void Deliver(std::string_view) override {}
    void OnNewcomer() override;

private:
    void SendRegistration();
    template <class Payload>
    void Send(Game::Realtime::PlayerComponentId component, const Payload& payload);

    Room& _room;
    int _person;
    const Round& _round;
    /// Metres along the round.
    float _distance;
    /// Of the latest event; it stays registered for that until the next.
    std::optional<RivalPart> _part;
    int _score = 0;
};
}
