#pragma once

#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"

namespace Engine
{
class ParticleEmitter;
class Sprite;
}

namespace Game
{
/// The fire out of one exhaust. It grows when nitro starts, streams behind the bike's way and swings with the steering.
class NitroVfxRibbonsController final : public Component
{
    OBJECT_TYPE(NitroVfxRibbonsController)

    void SetColor(Color color) const;
    void SetActivity(bool isActive);
    /// Below 0 the rider steers to the left.
    void SetDirection(int direction) { _direction = direction; }
    void SetVelocity(Vector3 velocity);

private:
    void OnFrame() override;
    void OnDisabled() override;

    /// Points backwards; its size is the flame's.
    Ref<Transform> _flame;
    /// What takes the fire's colour, and all that runs while nitro burns.
    std::vector<Ref<Visual>> _tinted;
    std::vector<Ref<ParticleEmitter>> _emitters;

    bool _isActive = false;
    int _direction = 0;
    float _size = 0;
    float _swing = 0;
    Vector3 _velocity;
};

/// The nitro of a bike's skin: a flame on each exhaust, and a trace of little shapes behind the rear wheel.
class NitroVfxController final : public Component, public INitroVfxController
{
    OBJECT_TYPE(NitroVfxController)

    struct TrailPair
    {
        RECORD(TrailPair)

        /// The name in the looks of the game data.
        std::string Shape;
        Ref<Sprite> Icon;
        /// Seconds of its way that each is drawn out to.
        float Stretch = 0;
    };

    void UpdateFire(Color color) override;
    /// A shape that is not listed hides the trace.
    void UpdateShape(const std::string& traceShape, Color traceColor) override;
    void SetIntensity(bool isActive) override;
    void SetDirection(int direction) override;
    void SetVelocity(Vector3 velocity) override;
    bool IsBurning() const { return _isBurning; }

private:
    /// Made at the first call: most bikes of a room never burn any.
    const std::vector<Ref<NitroVfxRibbonsController>>& Flames();

    Ref<PlayerBikeSkin> _skin;
    Ref<NitroVfxRibbonsController> _flameTemplate;
    Ref<ParticleEmitter> _trail;
    std::vector<TrailPair> _trails;

    std::vector<Ref<NitroVfxRibbonsController>> _flames;
    Color _fireColor;
    bool _hasShape = false;
    bool _isBurning = false;
};
}
