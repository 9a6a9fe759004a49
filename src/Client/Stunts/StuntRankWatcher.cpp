/*
 * Turns two streams of riding results into delayed reward calls, held by one group so that a
 * single Clear stops both.
 */
#include "Client/Stunts/StuntRankWatcher.h"

#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
StuntRankWatcher::StuntRankWatcher(Ref<UserDiffHandler> client, const Observable<StuntsResult>& jumps,
                                   const Observable<DangerousResult>& nearMisses)
{
    // Filtered before the delay, so an unranked jump starts no wait and costs no call.
    jumps.Filter([](const StuntsResult& jump) { return jump.StuntRank != nullptr; })
        .Delay(StuntDelay)
        .Subscribe([client](const StuntsResult& jump) {
            // The lambda keeps its own Ref, as it runs long after the constructor has returned.
            client->Rpc(Calls::StuntPerformed, {jump.Points}, {"reward", "stunt_rang"});
        })
        .AddTo(_controllerDisposable);
    nearMisses.Delay(DangerousDelay)
        .Subscribe([client](const DangerousResult& nearMiss) {
            client->Rpc(Calls::DrivingPerformed, {nearMiss.VisualSpeed}, {"reward", "stunt_dangerousdriving"});
        })
        .AddTo(_controllerDisposable);
}
}
