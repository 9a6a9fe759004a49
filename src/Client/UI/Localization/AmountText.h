#pragma once

#include <cstdint>
#include <string>

namespace Game
{
/// How money, points and whatever else can grow large is written: "12,500". A phrase writes "{0:N0}".
std::string AmountText(int64_t amount);
}
