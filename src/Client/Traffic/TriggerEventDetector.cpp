/*
 * Joins the enter and stay events of the collider on the same object into one stream, leaving out
 * those whose other collider is null.
 */
#include "Client/Traffic/TriggerEventDetector.h"

#include "Engine/Physics/Collider.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(TriggerEventDetector, Component);

Observable<Ref<Collider>> TriggerEventDetector::TriggerStay() const
{
    Collider& trigger = *GetSceneObject().Find<Collider>();
    return Streams::Merge(trigger.OnTriggerEntered(), trigger.OnTriggerStaying()).Filter([](Ref<Collider> other) {
        return other != nullptr;
    });
}
}
