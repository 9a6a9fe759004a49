#include "Client/AuthSystem/EnvironmentData.h"

namespace Game
{
DESCRIBE_TYPE(EnvironmentData, Engine::Asset, FIELD(MetaLink));
}
