/*
 * Registers `StateSignals` as a kind of asset, with no fields listed.
 */
#include "Engine/Animation/StateSignals.h"

namespace Engine
{
DESCRIBE_TYPE(StateSignals, Asset);
}
