#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// When each pick-up that comes back was last taken. It lives inside `UserCollectables`.
class UserRepeatableCollectables final : public IUserModel
{
public:
    struct RepeatableCollectableModel
    {
        int Id = 0;
        /// Unix seconds.
        int64_t CollectedTime = 0;
    };

    struct Take
    {
        int Id = 0;
        std::string Code;
    };

    explicit UserRepeatableCollectables(const UserServices& services) : IUserModel(services) {}

    /// Each take that the server has accepted.
    Observable<Take> Collected() const { return _collected; }
    const std::vector<std::shared_ptr<RepeatableCollectableModel>>& Models() const { return _models.Items(); }

    /// `id` names the place, `code` the kind. The cooldown is the caller's to check.
    RpcCall Collect(int id, const std::string& code);
    /// Raises `Updated`, for when a cooldown has ended.
    void PublishChanged() { _updated.Execute(); }

private:
    friend UserCollectables;

    void Apply(const CollectablesDiff& section);

    ReactiveCollection<std::shared_ptr<RepeatableCollectableModel>> _models;
    ReactiveCommand<Take> _collected;
};
}
