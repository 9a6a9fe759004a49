#pragma once

#include "Client/Audio/AudioEmitter.h"

namespace Game
{
class BikeColliderDetector;

/// Plays only while the own bike is inside a trigger.
class TriggerAudioEmitter final : public RandomSoundEmitter
{
    OBJECT_TYPE(TriggerAudioEmitter)

protected:
    void OnEnabled() override;

private:
    Ref<BikeColliderDetector> _bikeColliderDetector;
};
}
