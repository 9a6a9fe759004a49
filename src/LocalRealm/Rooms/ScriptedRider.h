#pragma once

#include "LocalRealm/Rooms/Room.h"

namespace LocalRealm
{
/// Company for one who plays alone: rides a round for ever, and tells the room of it as a client would.
class ScriptedRider final : public RoomMember
{
public:
    /// As often as a client sends its pose.
    static constexpr float StepSeconds = 0.33f;

    /// `index` of `count` chooses the name, the pace and the place on the round, which needs a length.
    ScriptedRider(Room& room, int64_t id, int index, int count, std::vector<Engine::Vector3> round);

    /// Moves on by `StepSeconds`.
    void Step();

    void Deliver(std::string_view) override {}
    void OnNewcomer() override;

private:
    Engine::Vector3 OnCorners(float distance) const;
    Engine::Vector3 PlaceAt(float distance) const;
    Engine::Vector3 HeadingAt(float distance) const;
    float CurvatureAt(float distance) const;
    void Ride(float seconds);
    void SendMotion();
    template <class Payload>
    void Send(Game::Realtime::PlayerComponentId component, const Payload& payload);

    Room& _room;
    int _index;
    std::vector<Engine::Vector3> _round;
    float _length = 0;
    /// Metres along the round, and metres a second.
    float _distance = 0;
    float _speed = 0;
};
}
