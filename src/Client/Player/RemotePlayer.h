#pragma once

#include "Client/Player/PlayerBase.h"

namespace Game
{
/// Another player of the room. It is seen while that player is in the city and has said where; nothing collides with
/// it.
class RemotePlayer final : public PlayerBase
{
public:
    explicit RemotePlayer(Ref<PlayerFactories> factories) : PlayerBase(NetworkType::Remote, factories) {}

    /// Only its owner says how it looks.
    void SyncCustomizationParams(int, int, int, int, int) override {}

private:
    void Bind(NetworkPlayer& networkPlayer, DisposableGroup& binding) override;
    int WantedBikeId() const override;
    void FollowStunts(const NetworkPlayer& networkPlayer, DisposableGroup& binding);
    void Follow();

    /// Lags behind `UserActiveState`.
    bool _isInCity = false;
    bool _isShown = false;
};
}
