#pragma once

#include "Client/Player/PlayerBase.h"

namespace Game
{
/// The player of this device; a world has one. It rides the equipped bike and tells the room all that others see of it.
class LocalPlayer final : public PlayerBase
{
public:
    explicit LocalPlayer(Ref<PlayerFactories> factories) : PlayerBase(NetworkType::Local, factories) {}

    void SyncCustomizationParams(int bikeId, int frontColorId, int middleColorId, int rearColorId, int flagId) override;

private:
    struct Look
    {
        int BikeId = 0;
        int FrontColorId = 0;
        int MiddleColorId = 0;
        int RearColorId = 0;
        int FlagId = 0;
    };

    void Bind(NetworkPlayer& networkPlayer, DisposableGroup& binding) override;
    int WantedBikeId() const override;
    void PublishLook() const;

    /// Kept for the next network player.
    Look _look;
};
}
