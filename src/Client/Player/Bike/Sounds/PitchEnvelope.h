#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

namespace Game
{
/// Attack, decay, sustain and release. A curve is the pitch over the seconds of its stage.
struct ADSRSettings
{
    RECORD(ADSRSettings)

    Curve A;
    float ADuration = 0;
    Curve D;
    float DDuration = 0;
    float S = 1;
    Curve R;
    float RDuration = 0;
};

enum class ADSRState
{
    Waiting,
    A,
    D,
    S, ///< lasts until the release
    R,
};

/// A pitch that gear changes play, in place of one that follows the revs.
class PitchEnvelope
{
public:
    /// Call it only while it waits.
    void Attack();
    /// Call it only while it does not wait.
    void Release();
    void Advance(const ADSRSettings& settings, float seconds);
    /// None while it waits.
    std::optional<float> Pitch(const ADSRSettings& settings) const;

private:
    void Enter(ADSRState state);

    ADSRState _state = ADSRState::Waiting;
    float _timer = 0;
};
}
