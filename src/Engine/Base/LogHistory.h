#pragma once

#include "Engine/Base/LogSink.h"

#include <string>
#include <vector>

/// The latest lines of the log, for showing them in the program itself. Callable from any thread.
namespace Engine::LogHistory
{
struct Line
{
    LogLevel Level = LogLevel::Info;
    /// The text without mark-up.
    std::string Text;
};

constexpr int Capacity = 200;

/// The newest first.
std::vector<Line> Latest();
/// The count of all lines since the process started, so it tells whether there are new ones.
int LineCount();

/// Less important lines are dropped from now on, until `Loop::Reset`. Errors never are.
void SetLowestLevel(LogLevel level);
}
