/*
 * Replaces the video by a pause of one second, then claims the reward by a call to the server and
 * gives the outcome of its validation.
 */
#include "Client/Adverts/DummyAdvertSystem.h"

#include "Engine/Tasks/Waits.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
Observable<bool> DummyAdvertSystem::ShowAdvert(const AdvertCustomData& customData)
{
    return ResultStream(Claim(customData));
}

// Takes the reward by value, as it is still needed after the pause, when the caller's object may
// be gone.
Task<bool> DummyAdvertSystem::Claim(AdvertCustomData reward)
{
    constexpr float AdvertSeconds = 1;
    co_await RealDelay(AdvertSeconds);
    _client.Rpc(Calls::VideoAdReward, reward);
    const Task<bool> paid = _client.WaitForValidation();
    co_return co_await paid;
}
}
