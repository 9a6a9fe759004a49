/*
 * Checks what the garage shows: the order of the bikes, the gains of an upgrade and the state of a
 * look. A test writes sections of the player's data and then builds the models anew from Me and
 * GameData, so a later expectation in the same test sees the newest section. The expected ids and
 * gains come from the game content and have to follow it when it changes.
 */
#include "Client/Looks/CustomizationItem.h"
#include "Client/UI/Garage/BikeSpecLines.h"
#include "Client/UI/Garage/ChooseBikeListItemModel.h"
#include "Engine/Base/Format.h"
#include "Shared/UserTest.h"
#include "WebContent/Content.h"

using namespace Game;
using namespace testing;

namespace
{
struct GarageModelTest : Testing::UserTest
{
    void SetMoney(int soft, int hard)
    {
        // Doubled braces come out of Format as single ones, so just {0} and {1} are filled in.
        SetSection("money",
                   Format(R"({{"money": [{{"code": "soft", "amount": {0}}}, {{"code": "hard", "amount": {1}}}]}})",
                          soft, hard));
    }

    std::vector<ChooseBikeListItemModel> Bikes() const { return ChooseBikeListItemModel::Listed(&Me(), *GameData); }
};

auto HasId(int id)
{
    return Property(&ChooseBikeListItemModel::Id, id);
}

TEST_F(GarageModelTest, OwnedBikesComeFirstAndAHiddenOneOnlyOnceItIsWon)
{
    EXPECT_THAT(Bikes(), ElementsAre(HasId(1), HasId(2), HasId(4), HasId(5), HasId(3)));
    SetSection("bikes", R"({"equippedBikeId": 6, "availableBikes": [{"id": 6}, {"id": 4}]})");
    // Bike 6 was missing above and appears now that it is owned. The section names 6 first and has
    // it equipped, yet 4 still stands before it.
    EXPECT_THAT(Bikes(), ElementsAre(HasId(4), HasId(6), HasId(1), HasId(2), HasId(5), HasId(3)));

    // By price, whatever the currency. The fourth is owned.
    SetMoney(10000, 140);
    EXPECT_THAT(ChooseBikeListItemModel::Affordable(Bikes()), ElementsAre(5, 1, 2));
}

TEST_F(GarageModelTest, ASlotShowsWhatItsNextLevelAddsWhetherItCanBePaidOrNot)
{
    SetMoney(0, 0);
    // Bike 2 has a gearbox at level 5 so that a lookup that ignored the bike would show no gain
    // for bike 1, whose gearbox is at level 2.
    SetSection("bikes", R"({"equippedBikeId": 1, "availableBikes": [{"id": 1}], "slots": [
        {"bikeId": 1, "slotCode": "gearbox", "level": 2}, {"bikeId": 1, "slotCode": "brakes", "level": 5},
        {"bikeId": 2, "slotCode": "gearbox", "level": 5}]})");
    const auto gains = [&](const char* slotCode) {
        std::vector<float> all;
        for (const BikeSpecLine& line : BikeSpecLines::OfUpgrade(Me(), *GameData, {&Me(), *GameData, 1, slotCode}))
            all.push_back(line.Updated - line.Current);
        return all;
    };
    // The gearbox adds 4 * 1.3 = 5.2 to its first line even with no money. Brakes at level 5 have
    // nothing left to gain, and nitro, which has no entry in the section, still shows what its
    // next level adds.
    EXPECT_THAT(gains("gearbox"), ElementsAre(FloatNear(4 * 1.3f, 0.01f), Gt(0), 0, 0, 0, 0));
    EXPECT_THAT(gains("brakes"), Each(0));
    EXPECT_THAT(gains("nitro"), ElementsAre(Gt(0), 10, 25));

    const auto code = [](const char* slotCode) { return Property(&BikeSlotModel::SlotCode, slotCode); };
    EXPECT_THAT(BikeSlotModel::AllOf(&Me(), *GameData, 1),
                ElementsAre(code("nitro"), code("engine"), code("gearbox"), code("brakes"), code("suspension")));
}

TEST_F(GarageModelTest, ALookKnowsItsState)
{
    using enum CustomizationSlotType;
    using enum CustomizationItemState;
    SetMoney(300, 0);
    // Looks are owned per bike: 7 is Available at the front of bike 1 but CantBuy on bike 2. The
    // disabled flag leaves flag 2 merely Available and makes flag 1 the Equipped one.
    SetSection("customization", R"({"flags": [{"id": 2}], "bikes": [{"id": 1, "colors": [{"id": 1}, {"id": 7}],
        "slotsColors": {"slot1": 0, "slot2": 7, "slot3": 1}, "flagId": 2, "flagDisabled": true}]})");
    const std::tuple<int, CustomizationSlotType, int, CustomizationItemState> cases[] = {
        {1, FrontBike, 1, Equipped},   {1, FrontBike, 7, Available},     {1, MiddleBike, 7, Equipped},
        {1, MiddleBike, 1, Available}, {1, RearBike, 3, CanBuy},         {1, RearBike, 5, CantBuy},
        {2, RearBike, 3, Equipped},    {2, RearBike, 7, CantBuy},        {1, Flag, 1, Equipped},
        {1, Flag, 2, Available},       {1, NitroFireColor, 1, Equipped}, {1, NitroTraceColor, 9, Locked}};
    for (const auto& [bikeId, slot, lookId, state] : cases)
        EXPECT_EQ(CustomizationItem(&Me(), *GameData, bikeId, slot, lookId).GetState(), state)
            << bikeId << " " << EnumText(slot) << " " << lookId;

    std::vector<int> order;
    for (const CustomizationItem& item : CustomizationItem::AllOf(&Me(), *GameData, 1, MiddleBike))
        order.push_back(item.LookId());
    // The equipped look leads, here 7 from slot2, and the others follow by id.
    EXPECT_THAT(order, ElementsAre(7, 1, 2, 3, 4, 5, 6, 8, 9, 10, 11, 12));
}
}
