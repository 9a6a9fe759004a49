#include "Client/Tutorial/TutorialDependencies.h"

#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(TutorialDependencies, Component, FIELD(_deliveryMissionStart), FIELD(_deliveryMissionEnd));
}
