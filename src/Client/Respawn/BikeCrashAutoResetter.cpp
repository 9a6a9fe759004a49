/*
 * Turns crashes, forbidden triggers, falls and the player's wishes into calls to CustomRespawner.
 * Init wires the streams. Whatever leads to the roadside passes through ResetRoadSideAfter, which
 * notes the rider's place and keeps one timer in `_pendingReset`, while the other two requests
 * respawn at once. StopBikeResetting runs before each new reset and clears both the timer and
 * `_isRequested`.
 */
#include "Client/Respawn/BikeCrashAutoResetter.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"

namespace Game
{
namespace
{
/// A rider below this height has fallen off the world.
constexpr float Abyss = -150;

bool IsRestricted(Ref<Collider> trigger)
{
    // A null trigger is turned away here, which lets IsWater use its argument without a check.
    return trigger && (trigger->GetSceneObject().Tag() == BikeCrashAutoResetter::RestrictedAreaTag ||
                       trigger->GetSceneObject().Layer() == Layers::Named("Water"));
}

/// The summits round a city send the bike back by the same layer, and have nothing to see.
bool IsWater(Ref<Collider> restricted)
{
    return restricted->GetSceneObject().Find<MeshVisual>();
}
}

void BikeCrashAutoResetter::Init()
{
    const Ref<IPlayer> player = InputParams().Player;
    // The height is looked at once a second. Falls are merged in behind the trigger filters, so
    // the frame check does not hold them back.
    const Observable<> fallen = Streams::Interval(1).Filter([player] { return player->WorldPosition().Y < Abyss; });
    player->OnTriggerEntered()
        .Filter(IsRestricted)
        .Filter([this] { return Time::FrameCount() != _respawnFrame; })
        .Map(IsWater)
        .Merge(fallen.Map([] { return false; }))
        .Subscribe([this](bool isWater) {
            ResetRoadSideAfter(0, RestrictedAreaReachedName);
            _areaLeft.Execute(isWater);
        })
        .AddTo(Disposables());
    InputParams()
        .AnyButtonPressed.Filter([this] { return _isRequested; })
        .Subscribe([this] { StopBikeResetting(); })
        .AddTo(Disposables());
    player->IsCrashed().Subscribe([this](bool isCrashed) { OnCrashedChanged(isCrashed); }).AddTo(Disposables());
    // Whoever else has put the bike somewhere, or away, has made the pending reset needless.
    player->Bike()
        .When(nullptr)
        .AsUnit()
        .Merge(player->Respawned().AsUnit())
        .Subscribe([this] { StopBikeResetting(); })
        .AddTo(Disposables());
    player->Respawned().Subscribe([this] { _respawnFrame = Time::FrameCount(); }).AddTo(Disposables());
    // The slot is not among the Disposables, so its timer has to be stopped separately.
    AtDispose([this] { _pendingReset.Clear(); });
}

bool BikeCrashAutoResetter::IsCrashed() const
{
    return InputParams().Player->IsCrashed().Value();
}

void BikeCrashAutoResetter::OnCrashedChanged(bool isCrashed)
{
    // The end of a crash leaves the pending reset alone; a respawn or the loss of the bike calls
    // it off.
    if (isCrashed)
        ResetRoadSideAfter(InputParams().Settings.CrashCooldownSec, BikeCrashedName);
}

void BikeCrashAutoResetter::ResetBikeSamePlace()
{
    StopBikeResetting();
    InputParams().CustomRespawner->RespawnToSamePosition(RespawnButtonPressedName);
}

void BikeCrashAutoResetter::ResetBikeToInitialState()
{
    StopBikeResetting();
    InputParams().CustomRespawner->RespawnToInitialPosition(RespawnButtonPressedName);
}

void BikeCrashAutoResetter::ResetBikeRoadSide()
{
    // After a crash a reset is already on its way. By default it takes 2 seconds, and a request
    // would replace it with one that takes 3.
    if (IsCrashed() || !InputParams().Player->Character().Value())
        return;
    const float seconds = InputParams().Settings.ResetBikeCooldownSec;
    ResetRoadSideAfter(seconds, RespawnButtonPressedName);
    // This has to come after ResetRoadSideAfter, which calls StopBikeResetting: set any earlier,
    // the flag would be cleared again and a countdown of 0 sent out.
    _isRequested = true;
    _countdown.Execute(seconds);
}

void BikeCrashAutoResetter::StopBikeResetting()
{
    _pendingReset.Clear();
    // The flag falls before the 0 is sent, so stopping twice calls off a countdown only once.
    if (std::exchange(_isRequested, false))
        _countdown.Execute(0);
}

void BikeCrashAutoResetter::ResetRoadSideAfter(float seconds, const char* reason)
{
    StopBikeResetting();
    const Ref<PlayerCharacter> rider = InputParams().Player->Character().Value();
    if (!rider)
        return;
    // Place and heading are taken now, so however far the rider slides during the wait, the point
    // is chosen for where the reset was asked for.
    const auto [position, heading] = rider->GetPlayerPositionAndDirection();
    _pendingReset = Streams::Timer(seconds).Subscribe([this, position = position, heading = heading, reason] {
        const Params& params = InputParams();
        // The mission is asked about when the timer fires, so one that ends during the wait no
        // longer decides the place.
        if (params.IsCampaignMissionActive && params.IsCampaignMissionActive())
            params.CustomRespawner->RespawnToSpawnPointOfType(RespawnPointData::PointType::Campaign, reason, position,
                                                              heading);
        else
            params.CustomRespawner->RespawnToClosestRoad(reason, position, heading);
    });
}
}
