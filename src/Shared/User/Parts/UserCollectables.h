#pragma once

#include "Shared/User/Parts/UserRepeatableCollectables.h"
#include "Shared/User/Sections/Goals.h"

namespace Game
{
/// The pick-ups in the city that can be taken once.
class UserCollectables final : public UserPart<CollectablesDiff>
{
public:
    struct Collectable
    {
        std::string Code;
    };

    struct Progress
    {
        int Taken = 0;
        int Total = 0;
    };

    explicit UserCollectables(const UserServices& services);

    /// The code of each take that the server has accepted.
    Observable<std::string> Collected() const { return _collected; }
    /// Those that the player has taken.
    const ReactiveCollection<Collectable>& AvailableCollectables() const { return _availableCollectables; }
    UserRepeatableCollectables& RepeatableCollectables() { return _repeatable; }

    RpcCall TakeCollectable(const std::string& collectableCode, const RpcAnalyticsData& analyticsData = {});
    bool CanTakeCollectable(std::string_view collectableCode) const;
    Progress GetProgress(std::string_view collectableTypeCode, std::string_view districtCode) const;

private:
    void Apply(const CollectablesDiff& section) override;

    ReactiveCollection<Collectable> _availableCollectables;
    ReactiveCommand<std::string> _collected;
    UserRepeatableCollectables _repeatable;
};
}
