/*
 * Copies the local player's looks and motion onto the network player of the room. `Init` sets up
 * two paths: looks are sent when something they depend on changes, motion is sent every frame.
 * Both paths fetch the network player and the bike anew each time and do nothing while either is
 * missing.
 */
#include "Client/World/RoomPresence.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/IPlayer.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/User.h"

namespace Game
{
void RoomPresence::Init()
{
    // A new network player is among the triggers, so the looks are sent again after a reconnect.
    // Sampling at the end of the frame turns several changes in one frame into a single
    // `Introduce`.
    const auto& [player, user, room] = InputParams();
    Streams::Merge(room->MyNetworkPlayer(), player->Bike(), user->Username(), user->UserCustomization().Updated())
        .SampleAtEndOfFrame()
        .Subscribe([this] { Introduce(); })
        .AddTo(Disposables());
    Streams::EveryFrame().Subscribe([this] { ReportMotion(); }).AddTo(Disposables());
}

void RoomPresence::Introduce() const
{
    const auto& [player, user, room] = InputParams();
    // Returning early loses nothing: when the missing one arrives, the stream in `Init` fires
    // again.
    const Ref<NetworkPlayer> me = room->MyNetworkPlayer().Value();
    const Ref<PlayerBike> bike = player->Bike().Value();
    if (!me || !bike)
        return;

    // A bike without saved customization is shown with the default one.
    const UserCustomization::Bike* painted = user->UserCustomization().FindBike(bike->Id());
    const UserCustomization::Bike look = painted ? *painted : UserCustomization::Bike();
    // The slots are stored front, middle, rear, but `UpdateParams` is given rear, middle, front. A
    // disabled flag is sent as 0.
    const auto [front, middle, rear] = look.SlotsColors;
    me->PlayerCustomization().CustomizationParams().UpdateParams(
        bike->Id(), rear, middle, front, look.FlagDisabled ? 0 : look.FlagId, user->Username().Value());
    me->SyncActiveState().SetInCityState();
}

void RoomPresence::ReportMotion() const
{
    const Ref<NetworkPlayer> me = InputParams().Room->MyNetworkPlayer().Value();
    const Ref<PlayerBike> bike = InputParams().Player->Bike().Value();
    if (!me || !bike)
        return;

    // Position and rotation come from the rigid body, like the rest of the motion, and not from
    // the bike's scene transform.
    const BikePhysics& physics = bike->Physics();
    me->GetTransform().SetPosition(physics.Rigidbody().Position());
    me->GetTransform().SetRotation(physics.Rigidbody().Rotation());
    me->SyncBykePhysicks().UpdateBikePhysics(physics.IsAnyWheelGrounded().Value(), physics.IsRearWheelGrounded().Value(),
                                             physics.LeanAngle(), physics.SteerAngle(), physics.WheeleeVisualAngle(),
                                             physics.Velocity(), physics.IsDrifting().Value());
}
}
