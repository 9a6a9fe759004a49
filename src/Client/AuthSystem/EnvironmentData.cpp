#include "Client/AuthSystem/EnvironmentData.h"

namespace Game
{
DESCRIBE(LocalGameServerPorts, FIELD(RealtimePort), FIELD(WWWPort));
DESCRIBE_TYPE(EnvironmentData, Engine::Asset, FIELD(MetaLink), FIELD(LocalGameServer), FIELD(SkipsAdverts));
}
