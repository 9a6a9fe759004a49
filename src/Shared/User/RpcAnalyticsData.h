#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game
{
class IMissionAnalytics;

/// One item's share in the money that a call moves.
struct MoneyChange
{
    /// As an amount: the item takes the whole change of the currency.
    static constexpr int UseTotalDiff = std::numeric_limits<int>::max();

    int GetDiff(int totalMoneyDiff) const { return Amount == UseTotalDiff ? totalMoneyDiff : Amount; }

    std::string ItemId;
    int Amount = UseTotalDiff;
};

/// Travels with a remote call and is reported after the call's diff was applied.
struct RpcAnalyticsData
{
    using Mission = std::shared_ptr<const IMissionAnalytics>;

    /// The empty record, for which nothing is reported.
    RpcAnalyticsData() = default;
    RpcAnalyticsData(std::string eventName, std::string itemId, Mission activeMission = nullptr);
    RpcAnalyticsData(std::string eventName, Mission activeMission, std::vector<MoneyChange> decomposition);

    bool IsEmpty() const { return !MoneyChangeDecomposition; }

    std::string EventName;
    /// Null stands for whichever mission is active.
    Mission ActiveMission;
    std::optional<std::vector<MoneyChange>> MoneyChangeDecomposition;
};
}
