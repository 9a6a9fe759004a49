#pragma once

#include <string>

namespace Game::TimeSpanExtensions
{
/// The two largest units in the current language, marked up: "2d 5h", "3h 0min", "1min 30s", "59s". A negative time
/// counts as none.
std::string LocalizedShortTimeFormat(double seconds);
/// "01:15", for a column of times or a clock that runs.
std::string ClockFormat(int seconds);
}
