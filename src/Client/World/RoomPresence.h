#pragma once

#include "Runtime/Initializable.h"

namespace Game
{
class IPlayer;
class RealtimeClient;
class User;

struct RoomPresenceParams
{
    Ref<IPlayer> Player;
    Ref<Game::User> User;
    Ref<RealtimeClient> Room;
};

/// Keeps the room told where the local player is, how the bike moves, and how both look; also after a reconnect.
class RoomPresence final : public Initializable<RoomPresenceParams>
{
    INITIALIZABLE(RoomPresence, RoomPresenceParams)

private:
    void Init() override;
    void Introduce() const;
    void ReportMotion() const;
};
}
