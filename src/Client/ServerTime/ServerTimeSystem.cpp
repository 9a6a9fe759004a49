#include "Client/ServerTime/ServerTimeSystem.h"

#include "Engine/Base/Time.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
DESCRIBE_TYPE(ServerTimeSystem, Component);

namespace
{
/// The end of the year 9999. Whatever is added to a time up to there cannot overflow.
constexpr int64_t LatestTime = 253'402'300'799;
}

Task<> ServerTimeSystem::SyncTime()
{
    const double sentAt = Time::RealNow();
    const std::optional<int64_t> serverTime = co_await InputParams().Client->RpcForValue<int64_t>(Calls::GetTime);
    if (!serverTime || *serverTime < 0 || *serverTime > LatestTime)
        throw std::runtime_error("Unable to sync server time. Expected Unix seconds, found " +
                                 (serverTime ? std::to_string(*serverTime) : "no answer"));
    // The server has read its clock half a round trip ago.
    _syncLocalTimeSec = static_cast<int64_t>((sentAt + Time::RealNow()) / 2);
    _syncServerTimeSec = *serverTime;
}

int64_t ServerTimeSystem::GetLocalTimeSec()
{
    return static_cast<int64_t>(std::trunc(Time::RealNow()));
}
}
