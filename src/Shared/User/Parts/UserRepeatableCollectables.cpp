/*
 * Records when each returning pick-up was last taken and announces accepted takes. The stored
 * times come from `Apply`, not from `Collect`, which only raises `Collected`.
 */
#include "Shared/User/Parts/UserRepeatableCollectables.h"

#include "Shared/User/Calls/Goals.h"
#include "Shared/User/ListPolicies.h"

namespace Game
{
void UserRepeatableCollectables::Apply(const CollectablesDiff& section)
{
    const bool hasChanged = Upsert(
        _models, section.repeatableCollectables,
        [](const auto& model, const auto& entry) { return model->Id == entry.id; },
        [](const auto& entry) { return std::make_shared<RepeatableCollectableModel>(entry.id); },
        [](const auto& model, const auto& entry) { model->CollectedTime = entry.collectedTimestamp; });
    // A section that changes nothing stays silent.
    if (hasChanged)
        _updated.Execute();
}

RpcCall UserRepeatableCollectables::Collect(int id, const std::string& code)
{
    const RpcCall call = Call(Calls::CollectableRepeatableTake, {id, code}, {"reward", "bonus_" + code});
    // Listeners hear of a take only after the server's success; a failed or refused one raises
    // nothing.
    return Then(call, [this, id, code](const RpcResult& result) {
        if (result.Succeeded())
            _collected.Execute({id, code});
    });
}
}
