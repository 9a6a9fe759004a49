#pragma once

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

    /// Moves on by `StepSeconds`.
    void Step();

    void Deliver(std::string_view) override {}
    void OnNewcomer() override;

private:
    template <class Payload>
    void Send(Game::Realtime::PlayerComponentId component, const Payload& payload);

    Room& _room;
    int _person;
    const Round& _round;
    /// Metres along the round.
    float _distance;
};
}
