#pragma once

#include <string>

namespace Game
{
/// The first error that was logged since there were so many lines (`LogHistory::LineCount`), for a start that has
/// failed where nobody waits for the outcome. Empty if there was none.
std::string FirstLoggedError(int linesBefore);
}
