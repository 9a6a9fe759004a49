/*
 * Leaves grouping to `N0`, which also writes no decimals.
 */
#include "Client/UI/Localization/AmountText.h"

#include "Engine/Base/Format.h"

namespace Game
{
std::string AmountText(int64_t amount)
{
    return Engine::Format("{0:N0}", amount);
}
}
