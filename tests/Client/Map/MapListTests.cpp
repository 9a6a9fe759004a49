/*
 * Checks the order of the map's activity list for each way of sorting. Every entry joins an
 * activity, which gives the identifier and place, with an offer, which gives pay and lifetime. The
 * activity's own reward and time left are 0 throughout, so the expected orders can come only from
 * the offer.
 */
#include "Client/UI/MapWindow/MapMissionsScroller.h"
#include "Shared/User/IMapActivity.h"

#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;

namespace
{
struct Errand final : IMapActivity
{
    Errand(std::string id, float metres) : Id(std::move(id)), Metres(metres) {}

    std::string ID() const override { return Id; }
    int Reward() const override { return 0; }
    Vector3 Position() const override { return Vector3::Forward * Metres; }
    Observable<> Expired() const override { return {}; }
    double TimeLeft() const override { return 0; }

    std::string Id;
    float Metres;
};

MapActivityEntry Entry(const std::string& id, float metres, std::optional<int> pay, std::optional<int> seconds)
{
    MapActivityEntry entry{.Activity = std::make_shared<Errand>(id, metres)};
    // Without pay the offer keeps its default reward, and such an entry is expected last by
    // reward.
    if (pay)
        entry.Offer.BaseReward = RewardMoney{"soft", *pay};
    entry.Offer.LifeSeconds = seconds;
    return entry;
}

TEST(MapList, BeginsWithWhatIsTrackedAndEndsWithWhatNeverExpires)
{
    // The input order matches none of the expected ones. Expiring, for example, goes 30, 45 and 60
    // seconds, then the entry without a limit.
    const std::vector entries{Entry("far", 900, 50, 30), Entry("near", 5, 10, 60),
                              Entry("lasting", 40, 200, std::nullopt), Entry("unpaid", 70, std::nullopt, 45)};
    const auto idsIn = [&](MapListOrder order, const std::optional<std::string>& tracked = {}) {
        std::vector<std::string> ids;
        for (const MapActivityEntry& entry : Sorted(entries, order, Vector3::Zero, tracked))
            ids.push_back(entry.Activity->ID());
        return ids;
    };
    EXPECT_THAT(idsIn(MapListOrder::Closest), ElementsAre("near", "lasting", "unpaid", "far"));
    EXPECT_THAT(idsIn(MapListOrder::HighestReward), ElementsAre("lasting", "far", "near", "unpaid"));
    EXPECT_THAT(idsIn(MapListOrder::Expiring), ElementsAre("far", "unpaid", "near", "lasting"));
    EXPECT_THAT(idsIn(MapListOrder::Closest, "far"), ElementsAre("far", "near", "lasting", "unpaid"));
}
}
