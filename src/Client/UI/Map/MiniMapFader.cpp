/*
 * Computes an opacity step by step: a change of the wish to fade starts a delay, and after it the
 * opacity moves evenly to its target.
 */
#include "Client/UI/Map/MiniMapFader.h"

#include "Engine/Base/Math.h"

#include <utility>

namespace Game
{
DESCRIBE(MiniMapFaderSettings, FIELD(UseSpeedTrigger), FIELD(UseTurnTrigger), FIELD(SpeedTrigger), FIELD(Delay),
         FIELD(SpeedFadeDuration), FIELD(TurnFadeDuration), FIELD(TargetTransparency));

float MiniMapFader::Step(float seconds, float kilometersPerHour, bool isSteeringLeft)
{
    const bool isFast = _settings.UseSpeedTrigger && kilometersPerHour > _settings.SpeedTrigger;
    const bool needsToFade = isFast || (_settings.UseTurnTrigger && isSteeringLeft);
    const float target = needsToFade ? _settings.TargetTransparency : 1;
    if (std::exchange(_isTransparent, needsToFade) != needsToFade)
    {
        _timerElapsed = 0;
        // Set once per change, from the opacity reached so far: from 1 to 0.3 in 1 second is 0.7
        // per second, and turning back at 0.65 with 0.5 seconds is 0.7 too.
        _fadeSpeed = std::abs(_alpha - target) / (isFast ? _settings.SpeedFadeDuration : _settings.TurnFadeDuration);
    }

    if (_timerElapsed < _settings.Delay)
        _timerElapsed += seconds;
    else
        _alpha = Math::MoveTowards(_alpha, target, _fadeSpeed * seconds);
    return _alpha;
}
}
