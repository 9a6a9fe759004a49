/*
 * Describes GarageRoom to the type system as a Component, without fields.
 */
#include "Client/Garage/GarageRoom.h"

namespace Game
{
DESCRIBE_TYPE(GarageRoom, Component);
}
