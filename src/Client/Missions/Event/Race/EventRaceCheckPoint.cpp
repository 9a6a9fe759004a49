/*
 * Switches a gate together with its "Look" child, and hands on the bike detector's signal
 * unfiltered; CheckpointRoute drops the passings of gates that are not active.
 */
#include "Client/Missions/Event/Race/EventRaceCheckPoint.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(EventRaceCheckPoint, Component, FIELD(_interactScores), FIELD(_nextCheckPoints));

void EventRaceCheckPoint::SetActive(bool isActive)
{
    _isActive.SetValue(isActive);
    GetSceneObject().FindChild("Look")->SetActive(isActive);
}

Observable<> EventRaceCheckPoint::Passed() const
{
    return GetSceneObject().Find<BikeColliderDetector>()->OnBikeEnter().AsUnit();
}
}
