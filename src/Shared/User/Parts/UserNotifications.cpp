/*
 * Holds the notification settings as the server last sent them and sends new ones in a single
 * batch. `IsSetTo` compares a wanted state with the stored one. `UpdateBatch` changes nothing
 * locally; the stored values are written by `Apply`.
 */
#include "Shared/User/Parts/UserNotifications.h"

#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"

namespace Game
{
UserNotifications::UserNotifications(const UserServices& services) : UserPart(services, &Diff::notifications) {}

void UserNotifications::Apply(const NotificationsDiff& section)
{
    _isAllowed = section.isAllowed;
    _from = section.from;
    _to = section.to;
    // A known kind keeps its `AllowancePair` and only gets a new value, so whoever observes the
    // pair stays connected.
    Upsert(
        _allowanceMap, section.allowanceMap, &AllowanceDiff::contentId,
        [](const auto& entry) { return std::make_shared<AllowancePair>(entry.contentId); },
        [](const auto& pair, const auto& entry) { pair->_isAllowed.SetValue(entry.isAllowed); });
    _updated.Execute();
}

bool UserNotifications::IsSetTo(bool isAllowed, const OrderedMap<int, bool>& allowanceMap, int from, int to) const
{
    // A kind that isn't stored counts as different, even when the wanted value is false.
    const auto isStored = [this](const auto& allowance) {
        const std::shared_ptr<AllowancePair>* stored = _allowanceMap.Find(allowance.Key);
        return stored && (*stored)->IsAllowed().Value() == allowance.Value;
    };
    // Only the kinds in the given map are compared: with 1 and 2 stored, a map with just a
    // matching 1 passes, and so does an empty map.
    return isAllowed == _isAllowed && from == _from && to == _to && std::ranges::all_of(allowanceMap, isStored);
}

RpcCall UserNotifications::UpdateBatch(bool isAllowed, const OrderedMap<int, bool>& allowanceMap, int from, int to)
{
    std::vector<AllowanceDiff> allowances;
    for (const auto& [contentId, isKindAllowed] : allowanceMap)
        allowances.push_back({contentId, isKindAllowed});
    return Call(Calls::UpdateBatch, {isAllowed, allowances, from, to});
}
}
