#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Game
{
/// The places that the tutorial needs besides those of the other activities. A world without one has no tutorial.
class TutorialDependencies final : public Component
{
    OBJECT_TYPE(TutorialDependencies)

    Vector3 DeliveryMissionStart() const { return _deliveryMissionStart->Position(); }
    Vector3 DeliveryMissionEnd() const { return _deliveryMissionEnd->Position(); }

private:
    Ref<Transform> _deliveryMissionStart;
    Ref<Transform> _deliveryMissionEnd;
};
}
