/*
 * Checks how adverts are loaded, refused and paid for, using a local service that can be told to
 * fail and a dummy that pays without an advert.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/Adverts/AppLovinAdvertSystem.h"
#include "Client/Adverts/DummyAdvertSystem.h"
#include "Engine/Base/Time.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Parts/UserMoney.h"

using namespace Game;
using namespace testing;

namespace
{
struct AdvertTest : Testing::AnalyticsTest
{
    // Must be declared before `Adverts`, which is given a reference to it.
    LocalAdvertService Service;
    /// It has no room to leave: whatever tries to, throws.
    AppLovinAdvertSystem Adverts{Service, Me(), *GameData, Front(), &Analytics, nullptr};
};

TEST_F(AdvertTest, LoadingIsTriedAfterASecondAndThenAfterGrowingPauses)
{
    Service.CanLoad = false;
    const Task<> loading = Adverts.LoadAdvert();
    std::vector<double> pauses;
    // Measures the time from one request to the next in frames of an eighth of a second, hence the
    // tolerance of 0.3. The pause doubles from 1 s up to 64 s and then stays there.
    for (double lastTry = Time::RealNow(); pauses.size() < 8;)
    {
        RunFrames(1, 0.125f);
        if (Service.Requests().size() > pauses.size())
            pauses.push_back(Time::RealNow() - std::exchange(lastTry, Time::RealNow()));
    }
    EXPECT_THAT(pauses, Pointwise(DoubleNear(0.3), {1, 2, 4, 8, 16, 32, 64, 64}));

    Service.CanLoad = true;
    RunFrames(2);
    EXPECT_TRUE(loading.IsDone() && Adverts.IsAdvertReady());
}

TEST_F(AdvertTest, OneThatIsNotLoadedEndsAtOnceAndLeavesThePlayerInTheRoom)
{
    // The result is read without running a frame, so a refusal that took any time would fail here.
    EXPECT_FALSE(FirstValue(Adverts.ShowAdvert({"soft", 100})).Result());
    EXPECT_THAT(Testing::ReportedEvents("video_ads_started"), ElementsAre(Testing::Says(R"({"result": "cancelled"})")));
}

TEST_F(AdvertTest, TheDummyIsPaidWithoutShowingAnything)
{
    DummyAdvertSystem dummy(Front());
    const int before = Me().Money().GetAmount("soft");
    const Task<bool> isPaid = FirstValue(dummy.ShowAdvert({"soft", 100}));
    RunFrames(1, 1);
    EXPECT_TRUE(Await(isPaid));
    EXPECT_EQ(Me().Money().GetAmount("soft"), before + 100);
}
}
