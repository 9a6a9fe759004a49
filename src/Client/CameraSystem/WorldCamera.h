#pragma once

#include "Client/CameraSystem/CameraFollow.h"
#include "Engine/Base/OrderedMap.h"

namespace Game
{
class PlayerBike;

enum class CameraModes
{
    Bike,
    Character, ///< on foot
    Ragdoll,   ///< after a crash
};
DESCRIBE_ENUM(CameraModes, Bike, Character, Ragdoll)

/// The views of one mode that the camera button steps through. There is at least one.
struct CameraPresets
{
    RECORD(CameraPresets)

    const CameraPreset& ActivePreset() const { return Presets.at(ActivePresetIndex); }
    void SwitchToNextPreset();

    std::vector<CameraPreset> Presets;
    int ActivePresetIndex = 0;
};

/// The camera of the world: it tells the rig whom to follow, and from where.
class WorldCamera final : public InitializableComponent<CameraFollowParams>
{
    GAME_COMPONENT(WorldCamera, CameraFollowParams)

    Ref<Camera> GetCamera() const { return _follow->GetCamera(); }
    CameraModes CurrentMode() const { return _currentMode; }
    void SetCurrentMode(CameraModes mode);
    const CameraPresets& ActivePresetsCollection() const { return _presetsByMode.At(_currentMode); }
    /// Each mode remembers its own.
    void SwitchToNextPreset();

protected:
    void Init() override;

private:
    void OnLocalBikeChanged(Ref<PlayerBike> bike);
    /// The rider who is off the bike, else the bike, which must be there.
    void UpdateTarget();

    Ref<CameraFollow> _follow;
    OrderedMap<CameraModes, CameraPresets> _presetsByMode;

    CameraModes _currentMode = CameraModes::Bike;
    DisposableGroup _bikeSubscriptions;
};
}
