#include "Shared/User/Parts/UserCollectables.h"

#include "Runtime/Log.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "WebContent/Content.h"

namespace Game
{
UserCollectables::UserCollectables(const UserServices& services)
    : UserPart(services, &Diff::collectables), _repeatable(services)

{
}

void UserCollectables::Apply(const CollectablesDiff& section)
{
    _repeatable.Apply(section);
    const bool hasChanged = Synchronise(
        _availableCollectables, section.availableCollectables, WhenAbsent::Keep,
        [](const Collectable& taken, const CodeEntry& entry) { return taken.Code == entry.code; },
        [](const CodeEntry& entry) { return Collectable{entry.code}; });
    if (hasChanged)
        _updated.Execute();
}

RpcCall UserCollectables::TakeCollectable(const std::string& collectableCode, const RpcAnalyticsData& analyticsData)
{
    if (!CanTakeCollectable(collectableCode))
    {
        Log::Error("Unable to take collectable with code " + collectableCode);
        return RpcCall::NotAllowed();
    }
    const RpcCall call = Call(Calls::CollectableTake, {collectableCode}, analyticsData);
    return Then(call, [this, collectableCode](const RpcResult& result) {
        if (result.Succeeded())
            _collected.Execute(collectableCode);
    });
}

bool UserCollectables::CanTakeCollectable(std::string_view collectableCode) const
{
    return std::ranges::count(_availableCollectables, collectableCode, &Collectable::Code) == 0;
}

UserCollectables::Progress UserCollectables::GetProgress(std::string_view collectableTypeCode,
                                                         std::string_view districtCode) const
{
    Progress progress;
    for (const WebContent::Collectables* collectable : _content.GetCollectablesInsideDistrict(districtCode))
    {
        if (collectable->CollectableTypeCode != collectableTypeCode)
            continue;
        ++progress.Total;
        if (!CanTakeCollectable(collectable->Code))
            ++progress.Taken;
    }
    return progress;
}
}
