/*
 * Plays its tween and asks to be taken when the bike enters, but listens only while switched on.
 */
#include "Client/Collectables/RepeatableCollectableView.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Game
{
DESCRIBE_TYPE(RepeatableCollectableView, Component, FIELD(_id), FIELD(_code), FIELD(_detector), FIELD(_takenGroup));

void RepeatableCollectableView::SetAvailable(bool isAvailable)
{
    // Also before switching on, so that repeated calls leave one subscription.
    _watching.Clear();
    GetSceneObject().SetActive(isAvailable);
    if (!isAvailable)
        return;
    _watching = _detector->OnBikeEnter().Subscribe([this] {
        RestartSafe(_takenGroup);
        _takeRequested.Execute(_id);
    });
}
}
