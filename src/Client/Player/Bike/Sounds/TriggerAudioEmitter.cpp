/*
 * Starts the sound on the detector's enter event and stops it on its exit event, with both
 * subscriptions made on enabling.
 */
#include "Client/Player/Bike/Sounds/TriggerAudioEmitter.h"

#include "Client/Player/Bike/BikeColliderDetector.h"

namespace Game
{
DESCRIBE_TYPE(TriggerAudioEmitter, RandomSoundEmitter, FIELD(_bikeColliderDetector));

void TriggerAudioEmitter::OnEnabled()
{
    _bikeColliderDetector->OnBikeEnter().Subscribe([this] { Play(); }).AddTo(Disposables());
    _bikeColliderDetector->OnBikeExitEvenCrashed().Subscribe([this] { Stop(); }).AddTo(Disposables());
}
}
