#pragma once

#include "Engine/Tasks/Task.h"

namespace Game
{
/// Between two attempts at what has failed so many times in a row: a real time drawn from 0 to 0.5 s, then to 1, 2 and
/// at most 4 s. So a server that is in trouble, or comes back, is not asked by all its players at once.
Engine::Task<> RetryPause(int failureCount);
}
