#include "MetaNetwork/RetryPause.h"

#include "Engine/Base/Random.h"
#include "Engine/Tasks/Waits.h"

#include <algorithm>

namespace Game
{
using namespace Engine;

Task<> RetryPause(int failureCount)
{
    constexpr float LongestPauses[] = {0.5f, 1, 2, 4};
    const size_t index = std::clamp<size_t>(failureCount, 1, std::size(LongestPauses)) - 1;
    return RealDelay(Random::Shared().Range(0.0f, LongestPauses[index]));
}
}
