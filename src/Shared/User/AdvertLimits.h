#pragma once

#include <string_view>

namespace Game
{
class Content;
struct VideoAdsDiff;

/// What adverts may still add to rewards in that currency today; 0 for one that they don't pay.
int AdvertBonusLeft(const Content& content, const VideoAdsDiff& today, std::string_view moneyCode);
}
