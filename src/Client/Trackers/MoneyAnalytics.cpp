/*
 * Finds out what a remote call did to the balances by comparing them on both sides of the user
 * diff. The handler before the diff copies the amounts, and the one after it subtracts them from
 * the current ones, once per currency. The two therefore depend on running in that order around
 * each diff.
 */
#include "Client/Trackers/MoneyAnalytics.h"

#include "Analytics/AnalyticsWorld.h"
#include "Analytics/IAnalytics.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserMoney.h"
#include "WebContent/Content.h"

namespace Game
{
MoneyAnalytics::MoneyAnalytics(IAnalytics& analytics, const UserDiffHandler& client, const UserMoney& money,
                               const Content& content, const AnalyticsWorld& world)
    : _analytics(analytics), _money(money), _content(content), _world(world)
{
    // Must be a copy: `_money` itself will hold the new amounts by the time the other handler
    // reads it.
    client.OnBeforeApplyDiff()
        .Subscribe([this] { _amountsBefore = _money.MoneyValues().Entries(); })
        .AddTo(_disposables);
    client.OnAfterApplyDiff()
        .Subscribe([this](const RpcAnalyticsData& data) { OnAfterApplyUserDiff(data); })
        .AddTo(_disposables);
}

void MoneyAnalytics::OnAfterApplyUserDiff(const RpcAnalyticsData& data) const
{
    if (data.IsEmpty())
        return;
    // The mission that the call names goes before the one active in the world. The local keeps
    // hold of it while the reports pass the bare pointer.
    const RpcAnalyticsData::Mission mission = data.ActiveMission ? data.ActiveMission : _world.ActiveMission();
    const WebContent::UiSettings& codes = *_content.UiSettings;

    ReportChange(codes.SoftMoneyCode, data, [&](const std::string& itemId, int diff) {
        _analytics.SendSoftChange(data.EventName, itemId, diff, mission.get());
    });
    if (codes.HardMoneyCode.empty())
        Log::Error("HardMoneyCode is null. Check content: the settings of the interface must name the currency");
    ReportChange(codes.HardMoneyCode, data,
                 [&](const std::string& itemId, int diff) { _analytics.SendHardChange(data.EventName, itemId, diff); });
    ReportChange(codes.LikeMoneyCode, data, [&](const std::string& itemId, int diff) {
        _analytics.SendLikeChange(data.EventName, itemId, diff, mission.get());
    });
}

void MoneyAnalytics::ReportChange(std::string_view moneyCode, const RpcAnalyticsData& data, const Report& report) const
{
    // A currency that was not in the copy counts as 0, so a first gain of 50 is reported as a
    // change of 50.
    const int* before = _amountsBefore.Find(moneyCode);
    const int total = _money.GetAmount(moneyCode) - (before ? *before : 0);
    // 100 before and 70 now give -30; equal amounts send nothing, whatever items the call lists.
    if (total == 0)
        return;
    for (const MoneyChange& change : *data.MoneyChangeDecomposition)
        report(change.ItemId, change.GetDiff(total));
}
}
