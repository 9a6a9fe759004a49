#include "Shared/Link/RpcIdProvider.h"

#include "Engine/Base/Random.h"

namespace Game
{
namespace
{
constexpr int SessionCount = 1000;
constexpr int IdsPerSession = 100'000;
}

void RpcIdProvider::InjectUser(std::function<int32_t()> confirmedRpcId)
{
    _confirmedRpcId = std::move(confirmedRpcId);
    RestartSession();
}

void RpcIdProvider::RestartSession()
{
    const int step = Engine::Random::Shared().Range(1, SessionCount);
    _sessionId = (_sessionId / IdsPerSession + step) % SessionCount * IdsPerSession;
}

int32_t RpcIdProvider::GetCurrentRpcId() const
{
    // The confirmed id comes from the server, so the sum may wrap but must not overflow.
    return static_cast<int32_t>(int64_t{_sessionId} + (_confirmedRpcId ? _confirmedRpcId() : 0));
}
}
