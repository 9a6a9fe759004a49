#include "Client/UI/Notices/SettleAndTell.h"

#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Settle.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
namespace
{
Task<bool> Follow(UserDiffHandler& server, RpcCall call, std::function<bool()> isDone, std::string failureKey,
                  std::function<void()> report)
{
    const Task<bool> settled = Settle(server, call, std::move(isDone));
    const bool isMade = co_await settled;
    if (!isMade)
        GetNotificationWindow()->ErrorNotifier(failureKey);
    else if (report)
        report();
    co_return isMade;
}
}

Task<bool> SettleAndTell(UserDiffHandler& server, RpcCall call, std::function<bool()> isDone, std::string failureKey,
                         std::function<void()> report)
{
    return Detached(Follow(server, std::move(call), std::move(isDone), std::move(failureKey), std::move(report)));
}
}
