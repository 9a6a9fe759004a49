#pragma once

#include <string>

/// The call stack that follows each `Log::Info` line, for finding out who wrote it.
namespace Game::ReducedCallStack
{
/// True while the environment variable VARNHOLT_LOG_STACKS is set; on a terminal the stacks would bury the lines.
bool IsEnabled();
/// The caller's frames, one a line, without those of logging and of the task library.
std::string Capture();
}
