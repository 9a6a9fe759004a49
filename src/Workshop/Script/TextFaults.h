#pragma once

#include "Engine/Canvas/Drawing/DrawOrder.h"

#include <functional>
#include <string>
#include <vector>

namespace Game
{
/// What a reader would stumble over in the texts that are drawn: keys and gaps in place of words, the wrong language,
/// and letters that are cut off, covered, or outside of what holds them. Some of it is meant, such as a player's name.
std::vector<std::string> FindTextFaults(std::string_view language,
                                        const std::function<bool(const Engine::DrawOrder::Item&)>& isLookedAt);
}
