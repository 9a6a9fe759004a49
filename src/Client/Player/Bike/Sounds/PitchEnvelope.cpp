/*
 * Steps a pitch through attack, decay, sustain and release. `Attack` and `Release` pick the stage,
 * `Advance` moves on when its time is up, and `Pitch` reads the current stage's value without
 * changing anything.
 */
#include "Client/Player/Bike/Sounds/PitchEnvelope.h"

namespace Game
{
DESCRIBE(ADSRSettings, FIELD(A), FIELD(ADuration), FIELD(D), FIELD(DDuration), FIELD(S), FIELD(R), FIELD(RDuration));

void PitchEnvelope::Attack()
{
    if (_state == ADSRState::Waiting)
        Enter(ADSRState::A);
}

void PitchEnvelope::Release()
{
    if (_state != ADSRState::Waiting)
        Enter(ADSRState::R);
}

void PitchEnvelope::Advance(const ADSRSettings& settings, float seconds)
{
    // The time is tested before it is added, so a call changes stage at most once. With an
    // `ADuration` of 0.1 and frames of 0.04, the fourth call enters the decay.
    if (_state == ADSRState::A && _timer >= settings.ADuration)
        Enter(ADSRState::D);
    else if (_state == ADSRState::D && _timer >= settings.DDuration)
        Enter(ADSRState::S);
    else if (_state == ADSRState::R && _timer >= settings.RDuration)
        Enter(ADSRState::Waiting);
    _timer += seconds;
}

std::optional<float> PitchEnvelope::Pitch(const ADSRSettings& settings) const
{
    switch (_state)
    {
    case ADSRState::A: return settings.A.Evaluate(_timer);
    case ADSRState::D: return settings.D.Evaluate(_timer);
    case ADSRState::S: return settings.S;
    case ADSRState::R: return settings.R.Evaluate(_timer);
    case ADSRState::Waiting: break;
    }
    return std::nullopt;
}

void PitchEnvelope::Enter(ADSRState state)
{
    _state = state;
    _timer = 0;
}
}
