/*
 * Ties the envelope's fields to their names in serialized text.
 */
#include "Shared/Link/CallEnvelope.h"

namespace Game
{
DESCRIBE(CallEnvelope, FIELD_AS(RpcId, "rpcId"), FIELD_AS(Data, "data"));
}
