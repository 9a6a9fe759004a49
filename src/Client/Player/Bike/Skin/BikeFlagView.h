#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"

namespace Engine
{
class SkinnedVisual;
class Sprite;
}

namespace Game
{
/// The flag on its pole. It hangs while the bike stands, and streams and flutters in the wind of the ride.
class BikeFlagView final : public BikeFx
{
    GAME_COMPONENT(BikeFlagView, BikeFxParams)

    bool IsFlown() const { return GetSceneObject().IsActive(); }
    void SetEnabledState(bool isFlown) { GetSceneObject().SetActive(isFlown); }
    Ref<Sprite> Picture() const { return _picture; }
    void SetFlag(Ref<Sprite> picture);
    /// In km/h; for a flag whose bike has no physics.
    void SetSpeed(float speed) { _wind = Math::Clamp01(speed / _maxSpeedAnimation); }

private:
    void OnFrame() override;

    /// Its bones are a chain from the pole to the free edge.
    Ref<SkinnedVisual> _meshRenderer;
    /// The km/h at which it flutters fully.
    float _maxSpeedAnimation = 50;
    Ref<Sprite> _picture;

    float _wind = 0;
    /// Radians.
    float _phase = 0;
};
}
