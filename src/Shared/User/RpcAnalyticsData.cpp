#include "Shared/User/RpcAnalyticsData.h"

namespace Game
{
RpcAnalyticsData::RpcAnalyticsData(std::string eventName, std::string itemId, Mission activeMission)
    : RpcAnalyticsData(std::move(eventName), std::move(activeMission), {MoneyChange{.ItemId = std::move(itemId)}})
{
}

RpcAnalyticsData::RpcAnalyticsData(std::string eventName, Mission activeMission, std::vector<MoneyChange> decomposition)
    : EventName(std::move(eventName)), ActiveMission(std::move(activeMission)),
      MoneyChangeDecomposition(std::move(decomposition))
{
}
}
