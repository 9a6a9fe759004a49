#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/Journey.h"
#include "Journeys/Fixture/TailingRider.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/User.h"
#include "WebContent/TestContent.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;

namespace
{
constexpr int Courier = 1;
constexpr int Wasp = 2;
constexpr int Thunderhead = 3;
constexpr int Ironside = 4;

/// What missions bring a player who rides them on that bike where he is by then.
struct Income
{
    int Bike;
    int District;
    const char* Start;
    float SoftPerMinute;
};

/// As the soak below rides them: ten missions in a row in traffic, each time the nearest delivery or pursuit, with the
/// way to it. No upgrade, and nothing of events, checks, tasks and goals, which come on top.
constexpr Income Incomes[] = {
    {Courier, 1, "OldtownStuntRamp/Approach", 197},
    {Wasp, 2, "HarbourRamp1", 429},
    {Ironside, 3, "MarinaRamp1", 509},
};

class Pacing : public Testing::Journey
{
protected:
    static MissionServices& Missions() { return Services().Missions; }

    static std::vector<Vector3> OffersIn(int district)
    {
        std::vector<Vector3> offers;
        for (const auto& delivery : Missions().Deliveries.MissionsOnClient().At(district))
            offers.push_back(delivery->Position());
        for (const auto& pursuit : Missions().Pursuits.AvailableMissions())
            if (Missions().Deliveries.DistrictIdAt(pursuit->Position()) == district)
                offers.push_back(pursuit->Position());
        return offers;
    }

    void AcceptTheNearestOfferIn(int district)
    {
        Vector3 chosen;
        do
        {
            const Vector3 here = Missions().Points->Position();
            std::vector<Vector3> offers = OffersIn(district);
            std::erase(offers, chosen);
            chosen = std::ranges::min(offers, {}, [here](Vector3 offer) { return Distance(offer, here); });
            Play("ride to " + At(chosen));
            // Its time may have run out on the way, or a rider whom a car stopped at its edge has declined it.
        } while (!FailureOf("click AcceptMissionWindow/Accept within 2; pass 1").empty() ||
                 !Missions().Observer->HasActiveMission());
    }

    /// Won or lost.
    void RideTheNearestMissionIn(int district)
    {
        AcceptTheNearestOfferIn(district);
        const std::shared_ptr<IMission> mission = Missions().Observer->CurrentActiveMission();
        const bool isPursuit = Missions().Pursuits.IsMissionActive();
        Testing::TailingRider tail;
        SteeringRider rider({});
        const auto isOver = [&] {
            const Vector3 target = mission->GpsArrowTargetPosition();
            rider.SetGoal(target);
            isPursuit ? tail.Ride(OwnBike(), target) : void(rider.Ride(OwnBike()));
            // Only a won mission stays until its window has closed.
            return Client().WindowManager->TopModalWindow().Value() ||
                   Missions().Observer->CurrentActiveMission() != mission;
        };
        WaitUntil("the mission is over", isOver, 400);
        Play("click 'OK'; pass 1"); // a lost pursuit has it on another button
    }
};

TEST_F(Pacing, SoakMissionsPayAsMeasured)
{
    // The fewer rides, the more it counts whether one is lost.
    const float luck = 0.01f * static_cast<float>(SoakOr(35, 50));
    World = "Varnholt";
    HasTraffic = true;
    Start({.Soft = 0, .Bikes = {Courier, Wasp, Ironside}});
    for (const Income& income : std::span(Incomes).first(SoakOr(std::ssize(Incomes), 1)))
    {
        Client().User->Bikes().EquipBike(income.Bike);
        Play("pass 1");
        Kill();
        Start();
        Play(Format("put at {0}; pass 2", income.Start));
        const double start = TheClock.Date();
        const int before = StoredMoney("soft");
        for (int ride = 0; ride < SoakOr(10, 6); ++ride)
            RideTheNearestMissionIn(income.District);
        const double minutes = (TheClock.Date() - start) / 60;
        const double softPerMinute = (StoredMoney("soft") - before) / minutes;
        std::cout << Format("District {0} pays {1:F0} a minute", income.District, softPerMinute) << std::endl;
        EXPECT_NEAR(softPerMinute, income.SoftPerMinute, luck * income.SoftPerMinute);
    }
}

/// Saves half of the income for the next bike, and spends the rest on whatever is cheapest: an upgrade of the bike, a
/// garage or a stunt.
class Buyer
{
public:
    explicit Buyer(const Content& content) : _content(content)
    {
        for (const WebContent::Garages& garage : content.Garages)
            if (garage.Code != "oldtown")
                AddWish(PriceOf((*garage.GaragePriceSets.begin()).GaragePrices));
        for (const WebContent::Stunts& stunt : content.Stunts)
            AddWish(PriceOf(stunt.StuntPrices));
        Ride(Wasp);
    }

    /// The minutes at which something was bought, from the end of the tutorial until the player has that bike.
    std::vector<double> BuyUntil(int bike)
    {
        std::vector<double> purchases;
        double minutes = 0;
        while (_bike != bike)
        {
            const auto& [price, next] = NextBike();
            const double half = SoftPerMinute() / 2;
            const double untilBike = (price - _saved) / half;
            const double untilWish = _wishes.empty() ? untilBike : (*_wishes.begin() - _purse) / half;
            const double wait = std::min(untilBike, untilWish);
            purchases.push_back(minutes += wait);
            _saved += wait * half;
            _purse += wait * half;
            if (untilBike <= untilWish)
            {
                _saved = 0;
                Ride(next);
            }
            else
            {
                _purse = 0;
                _wishes.erase(_wishes.begin());
            }
        }
        return purchases;
    }

private:
    /// 0 for what costs anything else.
    static int SoftIn(const Price& price) { return price.size() == 1 && price[0].Code == "soft" ? price[0].Amount : 0; }

    void AddWish(const Price& price)
    {
        if (SoftIn(price) > 0)
            _wishes.insert(SoftIn(price));
    }

    /// Nobody upgrades the bike before any more.
    void Ride(int bike)
    {
        _bike = bike;
        for (const int price : std::exchange(_upgrades, {}))
            if (const auto wish = _wishes.find(price); wish != _wishes.end())
                _wishes.erase(wish);
        for (const WebContent::BikeSlotLevels& level : _content.BikeSlotLevels)
            if (const int price = SoftIn(PlayerRules::SlotLevelPrice(level)); level.Bike == bike && price > 0)
                _wishes.insert(_upgrades.emplace_back(price));
    }

    std::pair<int, int> NextBike() const
    {
        const int own = SoftIn(PriceOf(_content.Bikes.At(_bike).BikePrices));
        std::pair next{INT_MAX, 0};
        for (const WebContent::Bikes& bike : _content.Bikes)
            if (const int price = SoftIn(PriceOf(bike.BikePrices)); price > own)
                next = std::min(next, std::pair{price, bike.Id});
        return next;
    }

    /// Of the best bike that was measured and is his.
    float SoftPerMinute() const
    {
        const auto income = std::ranges::find(Incomes, _bike, &Income::Bike);
        return income == std::end(Incomes) ? std::end(Incomes)[-1].SoftPerMinute : income->SoftPerMinute;
    }

    const Content& _content;
    int _bike = 0;
    std::multiset<int> _wishes;
    std::vector<int> _upgrades;
    double _saved = 0;
    double _purse = 0;
};

TEST(Prices, LetAPlayerBuySomethingAboutEveryTenMinutesAndTheBestBikeAfterAboutFiveHours)
{
    const std::vector<double> purchases = Buyer(Testing::ShippedContent()).BuyUntil(Thunderhead);
    EXPECT_THAT(purchases.back() / 60, AllOf(Gt(4), Lt(6)));
    EXPECT_THAT(purchases.back() / static_cast<double>(purchases.size()), AllOf(Gt(4), Lt(11)));
    double last = 0;
    for (const double purchase : purchases)
        EXPECT_LT(purchase - std::exchange(last, purchase), 30) << "after " << purchase << " minutes";
}
}
