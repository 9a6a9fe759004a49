#include "Client/Player/LocalPlayer.h"

#include "Client/Player/PlayerFactories.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"

namespace Game
{
void LocalPlayer::Bind(NetworkPlayer& networkPlayer, DisposableGroup& binding)
{
    if (!IsPutAway())
        RespawnBike();
    SetUserActiveState(UserActiveState().Value());
    Factories().World().User->Username().Subscribe([this] { PublishLook(); }).AddTo(binding);
    if (!WiredStunts().IsEmpty())
        networkPlayer.SyncStunt().ChangeEquippedStunt(WiredStunts());
    Streams::EveryFrame().Subscribe([this] { SyncTransforms(false); }).AddTo(binding);
}

int LocalPlayer::WantedBikeId() const
{
    return Factories().World().User->Bikes().EquippedBikeId().Value();
}

void LocalPlayer::SyncCustomizationParams(int bikeId, int frontColorId, int middleColorId, int rearColorId, int flagId)
{
    _look = {bikeId, frontColorId, middleColorId, rearColorId, flagId};
    PublishLook();
}

void LocalPlayer::PublishLook() const
{
    if (const Ref<NetworkPlayerCustomizationParams> room = CustomizationParams())
        room->UpdateParams(_look.BikeId, _look.RearColorId, _look.MiddleColorId, _look.FrontColorId, _look.FlagId,
                           Factories().World().User->Username().Value());
}
}
