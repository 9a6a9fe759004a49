/*
 * Checks the rules behind the settings screens as plain calculations, without any interface. Input
 * goes in and the result is compared with what is expected: reminder hours are corrected,
 * nicknames judged, controls pushed back into the screen, and rooms chosen and sorted. The room
 * tests share one set of limits from the fixture.
 */
#include "Client/UI/Settings/Controls/ControlPlacement.h"
#include "Client/UI/Settings/Notifications/AllowedHours.h"
#include "Client/UI/Settings/Profile/SettingsProfileChangeNameWindow.h"
#include "Client/UI/Settings/Rooms/RoomListing.h"
#include "Shared/User/Parts/UserSettings.h"
#include "WebContent/Content.h"

#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;

namespace
{
TEST(ReminderHours, AreJudgedByEachOtherAndSpanAnHourWithinTheDay)
{
    // Picked, and saved.
    const std::array<int, 4> cases[] = {{22, 23, 22, 23}, {5, 8, 5, 8},    {12, 12, 11, 12},
                                        {0, 0, 0, 1},     {20, 6, 20, 23}, {23, 6, 22, 23}};
    // A range that is empty or runs backwards is put right. 12 to 12 starts an hour earlier; 0 to
    // 0 cannot and ends an hour later; 20 to 6 ends at 23, the latest hour; 23 to 6 does too, and
    // so must start at 22.
    for (const auto& [from, to, savedFrom, savedTo] : cases)
        EXPECT_EQ((AllowedHours{from * 3600, to * 3600}.Corrected()), (AllowedHours{savedFrom * 3600, savedTo * 3600}))
            << from << " to " << to;
}

TEST(Nicknames, AreCheckedForLengthAndThenForLetters)
{
    const std::pair<std::string, std::string> cases[] = {{"A_1", ""},       {"abcde", ""},      {"", "short"},
                                                         {"äö", "short"},   {"abcdef", "long"}, {"Jörg", "wrong"},
                                                         {"a<b>", "wrong"}, {"abc\n", "wrong"}};
    // Length comes first and counts letters, not bytes: "äö" has four bytes but is too short, and
    // is not yet called wrong.
    for (const auto& [nickname, fault] : cases)
        EXPECT_EQ(NicknameFault(nickname, 3, 5), fault.empty() ? "" : "settings_profile_changename_err_" + fault)
            << nickname;
}

TEST(ControlPlacements, OneThatTouchesAnEdgeIsOutsideAndCanBeBroughtBack)
{
    const Rect area{0, 0, 100, 100};
    EXPECT_TRUE(ControlPlacement::IsInside({1, 1, 98, 98}, area));
    // The second control ends at exactly 90 + 10 = 100, which already counts as outside. The last
    // is out on both axes and needs one step for both.
    for (const Rect& control : {Rect{0, 40, 10, 10}, {90, 40, 10, 10}, {40, 90, 10, 10}, {-30, 150, 10, 10}})
    {
        EXPECT_FALSE(ControlPlacement::IsInside(control, area));
        const Vector2 place = control.Min() + ControlPlacement::StepInside(control, area);
        EXPECT_TRUE(ControlPlacement::IsInside(Rect::FromMinSize(place, control.Size()), area));
    }
}

TEST(ControlPlacements, TheSliderScalesBetweenSevenAndThirteenTenths)
{
    for (const auto& [slider, size] : {std::pair(0.0f, 0.7f), {0.5f, 1.0f}, {1.0f, 1.3f}})
    {
        EXPECT_FLOAT_EQ(ControlPlacement::SizeOf(slider), size);
        EXPECT_NEAR(ControlPlacement::SliderOf(size), slider, 1e-6);
    }
}

struct RoomLists : testing::Test
{
    RoomLists()
    {
        Settings.MinPlayersToPlay = 2;
        Settings.MaxPlayersToHide = 20;
        Settings.ExcellentSignal = 50;
        Settings.GoodSignal = 100;
        Settings.NormalSignal = 180;
        Settings.BadSignal = 300;
    }

    static RealtimeRoomInfoConfig Room(std::string id, int players, std::string language = "en-US")
    {
        // The name is cut to four letters, so "twin1" and "twin2" share one name but remain two
        // rooms.
        return {.RoomId = id, .RoomName = id.substr(0, 4), .LanguageCode = language, .PlayerInRoomCount = players};
    }

    static std::vector<std::string> IdsOf(const std::vector<ListedRoom>& rooms)
    {
        std::vector<std::string> ids;
        for (const ListedRoom& room : rooms)
            ids.push_back(room.RoomInfoConfig.RoomId);
        return ids;
    }

    WebContent::RealmSettings Settings;
};

TEST_F(RoomLists, LeaveOutTheFullTheForeignAndForANewcomerTheEmpty)
{
    const std::vector offered{Room("full", 20), Room("twin1", 5, "EN-us"),  Room("twin2", 5),         Room("twin2", 5),
                              Room("empty", 1), Room("korean", 5, "ko-KR"), Room("mine", 20, "ko-KR")};
    // The player's own room leads although it is full and Korean, and the repeated "twin2" appears
    // once. With one known room the player is a newcomer, and "empty", with 1 player under the
    // minimum of 2, is left out.
    EXPECT_THAT(IdsOf(RoomListing::Choose(offered, Room("mine", 0), "en-US", {{"mine"}}, Settings)),
                ElementsAre("mine", "twin1", "twin2"));
    EXPECT_THAT(IdsOf(RoomListing::Choose(offered, Room("gone", 0), "en-US", {{"mine"}, {"full"}}, Settings)),
                ElementsAre("gone", "twin1", "twin2", "empty"));
}

TEST_F(RoomLists, PutAServerThatDoesNotAnswerLastAndOneThatAnswersAtOnceFirst)
{
    std::vector<ListedRoom> rooms = {{Room("mine", 1), true, 900},    {Room("silent", 9)},
                                     {Room("near", 2), false, 20},    {Room("fuller", 7), false, 20},
                                     {Room("visited", 1), true, 400}, {Room("local", 1), false, 0}};
    RoomListing::Sort(rooms);
    // Marked rooms lead whatever their ping. Then the lower ping wins, and at 20 each the fuller
    // room; no ping at all comes last, despite 9 players.
    EXPECT_THAT(IdsOf(rooms), ElementsAre("mine", "visited", "local", "fuller", "near", "silent"));

    // The limits are inclusive, and a ping of 0 is an answer, unlike none.
    const std::pair<std::optional<int64_t>, Signal> cases[] = {{{}, Signal::None},
                                                               {0, Signal::Excellent},
                                                               {50, Signal::Excellent},
                                                               {51, Signal::Good},
                                                               {301, Signal::VeryBad}};
    for (const auto& [ping, signal] : cases)
        EXPECT_EQ(RoomListing::SignalOf(ping, Settings), signal);
}
}
