/*
 * Describes the component by the two places it holds.
 */
#include "Client/Tutorial/TutorialDependencies.h"

namespace Game
{
DESCRIBE_TYPE(TutorialDependencies, Component, FIELD(_deliveryMissionStart), FIELD(_deliveryMissionEnd));
}
