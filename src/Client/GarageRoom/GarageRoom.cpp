#include "Client/GarageRoom/GarageRoom.h"

namespace Game
{
DESCRIBE_TYPE(GarageRoom, Component);
}
