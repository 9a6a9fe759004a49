#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

namespace Game
{
struct MiniMapFaderSettings
{
    RECORD(MiniMapFaderSettings)

    bool UseSpeedTrigger = false;
    /// A turn to the left, where the mini-map covers the road ahead.
    bool UseTurnTrigger = false;
    /// Km/h that must be exceeded.
    float SpeedTrigger = 100;
    /// Seconds from a change of mind to the start of the fade.
    float Delay = 0.5f;
    /// Seconds; the second one also for coming back.
    float SpeedFadeDuration = 1;
    float TurnFadeDuration = 0.5f;
    float TargetTransparency = 0.3f;
};

/// Lets the road show through the mini-map while the bike is fast or turns.
class MiniMapFader
{
public:
    explicit MiniMapFader(const MiniMapFaderSettings& settings = {}) : _settings(settings) {}

    /// Gives the mini-map's opacity after so many seconds more. The speed is negative in reverse.
    float Step(float seconds, float kilometersPerHour, bool isSteeringLeft);

private:
    MiniMapFaderSettings _settings;
    bool _isTransparent = false;
    float _alpha = 1;
    float _timerElapsed = 0;
    /// Opacity per second.
    float _fadeSpeed = 0;
};
}
