#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
struct Reverb
{
    /// How loud the echoes are, 0..1.
    float Level = 0;
    /// Seconds until the echoes have died away.
    float DecaySeconds = 1.5f;
};

/// While the listener is inside this sphere, sounds with a place in the world echo.
class ReverbZone : public Component
{
    OBJECT_TYPE(ReverbZone)

    /// The echoes of the zone that is strongest there.
    static Reverb At(Vector3 position);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    /// Metres: full strength within the first, none beyond the second.
    float _minDistance = 10;
    float _maxDistance = 15;
    Reverb _reverb{.Level = 0.5f};
};
}
