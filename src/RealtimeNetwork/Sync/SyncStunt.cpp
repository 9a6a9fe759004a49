/*
 * Shares a player's equipped stunts and announces each one shown. The equipment stays in `_state`,
 * whereas a shown stunt is a passing event.
 */
#include "RealtimeNetwork/Sync/SyncStunt.h"

namespace Game
{
DESCRIBE_TYPE(SyncStunt, NetworkContainerComponent);

namespace
{
bool AreEqualInAnyOrder(const SyncStunt::Buttons& a, const SyncStunt::Buttons& b)
{
    // Keys are unique, so equal counts and a match for each entry of `a` suffice.
    return a.Count() == b.Count() && std::ranges::all_of(a, [&](const auto& entry) {
               const std::string* code = b.Find(entry.Key);
               return code && *code == entry.Value;
           });
}
}

void SyncStunt::ShowStunt(int32_t button)
{
    _state.LastStuntId = button;
    Send();
    // Otherwise a later resend would show the stunt again.
    _state.LastStuntId = 0;
}

void SyncStunt::Apply(Realtime::StuntPayload received)
{
    if (!AreEqualInAnyOrder(received.Equipped, _state.Equipped))
    {
        _state.Equipped = std::move(received.Equipped);
        _onEquippedStuntChanged.Execute(_state.Equipped);
    }
    _onShowStunt.Execute(received.LastStuntId);
}
}
