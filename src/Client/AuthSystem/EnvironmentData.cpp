/*
 * Lists the fields of the environment settings and of their nested records for the engine's type
 * descriptions.
 */
#include "Client/AuthSystem/EnvironmentData.h"

namespace Game
{
DESCRIBE(LocalGameServerPorts, FIELD(RealtimePort), FIELD(WWWPort));
DESCRIBE(FeedbackMailbox, FIELD(Host), FIELD(Port), FIELD(Address), FIELD(TrustedCertificates));
DESCRIBE_TYPE(EnvironmentData, Engine::Asset, FIELD(MetaLink), FIELD(LocalGameServer), FIELD(SkipsAdverts),
              FIELD(Feedback));
}
