#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/OrderedMap.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
namespace Tools
{
class Timer;
}

/// Moves the garage's bike camera up to a slot, in real time. At the end of a use the camera is back where it began.
class LobbyCameraController final : public InitializableComponent<>
{
    GAME_COMPONENT(LobbyCameraController, Unit)

    /// None if the scene has none for it.
    Ref<Transform> AnchorFor(std::string_view slotCode) const;
    // Each delivers when the move is over, and never if another replaces it. Without an anchor the camera goes back.
    Observable<> Align(std::string_view slotCode);
    Observable<> Align(Vector3 position, Quaternion rotation);
    void Reset() { Align(_initialPosition, _initialRotation); }

private:
    void Init() override;

    /// Carries the camera.
    Ref<Transform> _cameraAnchor;
    OrderedMap<std::string, Ref<Transform>> _alignments;
    float _alignmentDurationSec = 0.6f;
    /// From time to way, both 0..1.
    Curve _alignmentCurve;
    Ref<Tools::Timer> _timer;

    Vector3 _initialPosition;
    Quaternion _initialRotation;
};
}
