/*
 * Registers the pole component with its cable points as described field.
 */
#include "Client/City/ZeltTelegraphPole.h"

namespace Game
{
DESCRIBE_TYPE(ZeltTelegraphPole, Component, FIELD(CablePoints));
}
