/*
 * Checks two readers of the stunt tables. StuntShopState lists the stunts with a state for each,
 * which depends on the selected button, and hints at target stunts. StuntOverrideMapper turns the
 * codes on the buttons into clips for one bike and is run on the shipped content.
 */
#include "Client/Player/StuntOverrideMapper.h"
#include "Client/UI/Garage/Stunts/StuntShopState.h"
#include "Engine/Base/Format.h"
#include "Shared/PartsTest.h"
#include "Shared/User/Parts/UserStunts.h"

namespace Testing
{
namespace
{
using namespace Game;
using testing::ElementsAre;

struct StuntShopTest : PartsTest
{
    const WebContent::Stunts& Stunt(std::string_view code) const { return GameData->Stunts.At(code); }
};

TEST_F(StuntShopTest, ListsWhatIsOwnedFirstAndPointsAtTargetsUntilTheyAreOnAButtonAndSeen)
{
    Apply(R"("stunts": {"availableStunts": [{"code": "second"}, {"code": "third"}],
                        "equippedStunts": [{"code": "third", "button": 1}]})");
    StuntShopState shop(*GameData, Me.Stunts(), {"third", "wave"});
    std::vector<std::string> listed;
    for (const WebContent::Stunts* stunt : shop.Stunts())
        listed.push_back(Format("{0} {1}", std::string(stunt->Code), EnumText(shop.GetState(*stunt))));
    EXPECT_THAT(listed,
                ElementsAre("third Equipped", "second Available", "wave CantBuy", "first Blocked", "prize Blocked"));
    EXPECT_TRUE(shop.IsButtonAvailable(1));
    EXPECT_FALSE(shop.IsButtonAvailable(2));
    shop.SelectButton(0);
    // "third" sits on button 1, so with button 0 selected it is Occupied instead of Equipped.
    EXPECT_EQ(shop.GetState(Stunt("third")), StuntUIState::Occupied);

    // Both are targets. Selecting ends the hint for "third", which is on a button, but not for
    // "wave", which the player does not own.
    for (const auto& [code, staysHinted] : {std::pair("third", false), {"wave", true}})
    {
        EXPECT_TRUE(shop.IsHinted(Stunt(code))) << code;
        shop.Select(Stunt(code));
        EXPECT_EQ(shop.IsHinted(Stunt(code)), staysHinted) << code;
    }
}

TEST_F(StuntShopTest, EveryStuntHasItsClipsOnEveryBikeAndAStrangersCodeIsLeftOut)
{
    const std::unique_ptr<Content> shipped = Content::LoadShipped();
    StuntOverrideMapper mapper(*shipped);
    for (const WebContent::Bikes& bike : shipped->Bikes)
        for (const WebContent::Stunts& stunt : shipped->Stunts)
        {
            // The unknown code on button 0 is passed over, so the counted clips belong to the
            // stunt on button 2 alone.
            const StuntClips clips = mapper.GetStuntClips({{0, "nonsense"}, {2, stunt.Code}}, bike.Id).value();
            EXPECT_EQ(clips.Bike.Count(), 3);
            EXPECT_TRUE(clips.Character.Contains("button_2_exit"));
        }
    EXPECT_FALSE(mapper.GetStuntClips({}, 999));
}
}
}
