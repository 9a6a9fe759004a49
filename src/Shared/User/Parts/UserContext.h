#pragma once

#include "Shared/User/Sections/Profile.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class UserContext final : public UserPart<ContextDiff>
{
public:
    explicit UserContext(const UserServices& services);

    /// The call id that the server last confirmed.
    int RpcId() const { return _rpcId; }

private:
    void Apply(const ContextDiff& section) override { _rpcId = section.rpcId; }

    int _rpcId = 0;
};
}
