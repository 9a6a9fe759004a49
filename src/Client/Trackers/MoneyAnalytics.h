#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/OrderedMap.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class Content;
class IAnalytics;
class UserDiffHandler;
class UserMoney;
struct AnalyticsWorld;
struct RpcAnalyticsData;

/// Reports the money that each remote call has moved: an event for each currency that changed and each item that the
/// call names.
class MoneyAnalytics final : public Object
{
public:
    /// All must outlive it.
    MoneyAnalytics(IAnalytics& analytics, const UserDiffHandler& client, const UserMoney& money, const Content& content,
                   const AnalyticsWorld& world);
    void Dispose() { _disposables.Clear(); }

private:
    using Report = std::function<void(const std::string& itemId, int diff)>;

    void OnAfterApplyUserDiff(const RpcAnalyticsData& data) const;
    void ReportChange(std::string_view moneyCode, const RpcAnalyticsData& data, const Report& report) const;

    IAnalytics& _analytics;
    const UserMoney& _money;
    const Content& _content;
    const AnalyticsWorld& _world;
    OrderedMap<std::string, int> _amountsBefore;
    DisposableGroup _disposables;
};
}
