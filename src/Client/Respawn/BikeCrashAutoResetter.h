#pragma once

#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Initializable.h"

namespace Game
{
class CustomRespawner;

struct BikeCrashAutoResetSettings
{
    /// From a crash to its reset: long enough to watch the rider fly.
    float CrashCooldownSec = 2;
    /// From asking for the roadside to being there, so that it is no way to cut a corner.
    float ResetBikeCooldownSec = 3;
};

struct BikeCrashAutoResetterParams
{
    Ref<IPlayer> Player;
    Ref<Game::CustomRespawner> CustomRespawner;
    /// The player drives on.
    Observable<> AnyButtonPressed;
    /// While it says yes, the bike goes to the mission's own points. May be empty.
    std::function<bool()> IsCampaignMissionActive;
    BikeCrashAutoResetSettings Settings;
};

/// Puts the own bike back on the road: a moment after a crash, at once in water or a restricted area, and when the
/// player asks. At most one reset is pending.
class BikeCrashAutoResetter final : public Initializable<BikeCrashAutoResetterParams>, public IBikeResetter
{
    INITIALIZABLE(BikeCrashAutoResetter, BikeCrashAutoResetterParams)

    static constexpr const char* RespawnButtonPressedName = "respawn_button_pressed";
    static constexpr const char* BikeCrashedName = "bike_crashed";
    static constexpr const char* RestrictedAreaReachedName = "restricted_area_reached";
    /// A trigger with this tag is a restricted area, and so is any on the layer "Water".
    static constexpr const char* RestrictedAreaTag = "RestrictedAreaRespawner";

    void ResetBikeSamePlace() override;
    void ResetBikeToInitialState() override;
    void ResetBikeRoadSide() override;
    void StopBikeResetting() override;
    /// The seconds of a countdown that begins, and 0 when it is called off.
    Observable<float> Countdown() const { return _countdown; }
    /// The bike is sent back from where it must not go; true for water.
    Observable<bool> AreaLeft() const { return _areaLeft; }

protected:
    void Init() override;

private:
    void OnCrashedChanged(bool isCrashed);
    void ResetRoadSideAfter(float seconds, const char* reason);
    bool IsCrashed() const;

    ReactiveCommand<float> _countdown;
    ReactiveCommand<bool> _areaLeft;
    DisposableSlot _pendingReset;
    /// Only a reset that the player has asked for has a countdown, and is called off by driving on.
    bool _isRequested = false;
    /// Triggers are told at the end of a frame; those of this one are of the place that the bike has left.
    int64_t _respawnFrame = -1;
};
}
