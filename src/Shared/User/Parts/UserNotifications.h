#pragma once

#include "Engine/Reactive/ReactiveDictionary.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Sections/Profile.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// Which notifications the player allows, and when.
class UserNotifications final : public UserPart<NotificationsDiff>
{
public:
    class AllowancePair
    {
    public:
        explicit AllowancePair(int contentId) : _contentId(contentId) {}

        int ContentId() const { return _contentId; }
        const ReadOnlyProperty<bool>& IsAllowed() const { return _isAllowed; }

    private:
        friend UserNotifications;

        int _contentId;
        ReactiveProperty<bool> _isAllowed;
    };

    explicit UserNotifications(const UserServices& services);

    /// Whether any are.
    bool IsAllowed() const { return _isAllowed; }
    // The allowed hours, in seconds after the start of the day.
    int From() const { return _from; }
    int To() const { return _to; }
    /// Keyed by the id of the notification in the game data.
    const ReactiveDictionary<int, std::shared_ptr<AllowancePair>>& AllowanceMap() const { return _allowanceMap; }

    bool IsSetTo(bool isAllowed, const OrderedMap<int, bool>& allowanceMap, int from, int to) const;
    RpcCall UpdateBatch(bool isAllowed, const OrderedMap<int, bool>& allowanceMap, int from, int to);

private:
    void Apply(const NotificationsDiff& section) override;

    bool _isAllowed = false;
    int _from = 0;
    int _to = 0;
    ReactiveDictionary<int, std::shared_ptr<AllowancePair>> _allowanceMap;
};
}
