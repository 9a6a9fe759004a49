/*
 * Goes through the menu and the windows behind it as a player does: settings, controls, language,
 * profile, chat, reminders, account links, feedback and rooms. The steps are strings for Play,
 * often joined from pieces, and afterwards the tests compare what is shown with what is stored.
 * Several tests quit and start again to see that a choice was kept. Others delay, drop or refuse
 * the server's answers, which has to be arranged before the click that sends the call.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/AuthSystem/EnvironmentData.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Settings/Notifications/AllowedHours.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Text.h"
#include "Engine/Input/Input.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"
#include "Journeys/Fixture/Journey.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"
#include "Support/TlsPeer.h"

#include <thread>

using namespace Game;
using namespace testing;

namespace
{
struct Settings : Testing::Journey
{
    static LocalDataSettings& Local() { return Client().LocalDataStorage->Settings; }
    // Needs the client to be in a room, since the value of Room() is dereferenced without a check.
    static std::string RoomName() { return Client().RealtimeClient->Room().Value()->RoomInfo().RoomName; }
    // Builds the steps without running them, for joining with others; hence the '; ' at the end.
    // Sixteen Backspaces clear whatever the field holds up to that length, so the new name is not
    // appended to the old one.
    static std::string TypeNickname(const std::string& nickname)
    {
        std::string steps = "wait SettingsProfileChangeNameWindow; ";
        for (int letter = 0; letter < 16; ++letter)
            steps += "tap Backspace; ";
        return steps + "type " + nickname + "; ";
    }
};

TEST_F(Settings, SoundGraphicsAndLanguageActAtOnceAndAreKept)
{
    Start();
    Play("tap Escape; click Panel/Settings; wait SettingsUIMainWindow; shot main.png; click Music; click BikeSounds");
    Local().EnableHighGraphicPreset.SetValue(true);
    // A known start for the loop below: from Low the clicks lead up to High and back down, by way
    // of Medium, High, Medium, Low.
    Local().GraphicSettings.SetValue({GraphicSettingsType::Low});
    for (const std::string preset : {"Medium", "High", "Medium", "Low"})
        Play("click Graphics/Change; wait Graphics/'" + preset + "'");
    Play("click Language/Change; click '한국어'; shot language.png; click Confirm; wait SettingsUIMainWindow/'그래픽'");
    Play("wait no LanguageSettingsWindow; shot main-ko.png; click CloseButton; click Resume");
    EXPECT_THAT(Testing::ReportedEvents("settings_change"), Not(IsEmpty()));

    Quit();
    Start();
    // The Korean word for Low shows that both the language and the graphics have survived the
    // restart.
    Play("tap Escape; click Panel/Settings; wait Graphics/'낮음'; click CloseButton; click Resume");
    EXPECT_EQ(RoomName(), "KO1");
    Play("wait no Resume; tap Enter; wait ChatWindow/'*Village에 오신 것을 환영합니다*'; pass 0.5; shot chat-ko.png");
    EXPECT_FALSE(Local().MusicEnabled.Value());
    EXPECT_FALSE(Local().BikeSfxEnabled.Value());
    EXPECT_TRUE(Local().AmbientEnabled.Value());
}

TEST_F(Settings, TheBackKeyOpensAndClosesTheMenuInTheGarageToo)
{
    StartInGarage();
    // Escape takes away one layer at a time: first the settings, then the panel, and the garage
    // stays.
    Play("click MenuButton; click Panel/Settings; wait SettingsUIMainWindow; tap Escape; wait no SettingsUIMainWindow");
    Play("expect Panel/Resume; tap Escape; wait no Panel/Resume; pass 1; expect GarageMainWindow");
    Play("tap Escape; wait Panel/Resume; click Panel/Rooms; wait SelectShardWindow; pass 0.5; tap Escape");
    Play("wait no SelectShardWindow; wait Panel/Resume; tap Escape; wait no Panel/Resume; expect GarageMainWindow");
}

TEST_F(Settings, AskedForAtTheDoorTheGaragesMenuDoesNotOpenUnseenOnTheStreet)
{
    StartInGarage();
    // Escape follows Enter at once, while the garage is being left. A menu opened by it could take
    // the next Escape, and the map would stay open.
    Play("wait GarageMainWindow; tap Enter; tap Escape; wait Speedometer; pass 1");
    Play("tap M; wait MapWindow; pass 0.5; tap Escape; wait no MapWindow");
}

TEST_F(Settings, WhatAKeyOpensItAlsoCloses)
{
    Start();
    const std::pair<const char*, const char*> windows[] = {{"M", "MapWindow"},
                                                           {"T", "DailyTaskWindow"},
                                                           {"Y", "DistrictProgressWindow"},
                                                           {"G", "BackToTheGarageWindow"},
                                                           {"PadRightShoulder", "MapWindow"},
                                                           {"PadLeftShoulder", "BackToTheGarageWindow"}};
    // The same key is put in twice through {0}. The last wait of 0.5 catches a window that closes
    // and comes up again.
    for (const auto& [key, window] : windows)
        Play(Format("tap {0}; wait {1}; pass 0.5; tap {0}; wait no {1}; pass 0.5; expect no {1}", key, window));
}

TEST_F(Settings, ADoubleClickPressesNothingThatTheFirstClickHasBroughtUp)
{
    Start();
    for (const float gap : {0.05f, 0.2f, 0.35f})
    {
        // The pointer is not moved between the two clicks, so the second one falls on whatever the
        // first has brought up in that place.
        Play(Format("tap Escape; move Panel/Campaign; tap MouseLeft; pass {0}; tap MouseLeft; pass 1", gap));
        Play("expect CampaignMainWindow/campaign_1_title; shot list.png; tap Escape; wait no CampaignMainWindow;"
             "click Resume; wait no Resume");
    }
}

TEST_F(Settings, TheBackKeyLeadsFromEachEntryToTheMenu)
{
    Start();
    // The menu is opened once; each round needs the one before to have led back to it, which the
    // move to Panel/Resume checks.
    Play("tap Escape");
    const std::pair<const char*, const char*> entries[] = {
        {"Campaign", "CampaignMainWindow"}, {"Settings", "SettingsUIMainWindow"}, {"Quit", "QuestionWindow"}};
    for (const auto& [entry, window] : entries)
        Play(Format("click Panel/{0}; wait {1}; shot {0}.png; tap Escape; wait no {1}; move Panel/Resume", entry,
                    window));
}

TEST_F(Settings, UnderTheMenuAWindowStaysAndSpeaksTheNewLanguage)
{
    Options.HasEvents = true;
    Start();
    Play("tap M; click ShowPanel; click EventRow/Details; click GatheringPlaceWindow/Settings; click Panel/Settings");
    Play("click Language/Change; click '한국어'; click Confirm; wait no LanguageSettingsWindow; tap Escape");
    // The map and the gathering window were open before the language was changed, so their Korean
    // texts must have been renewed in place.
    Play(
        "wait no SettingsUIMainWindow; tap Escape; wait no Panel/Resume; pass 0.5; expect GatheringPlaceWindow/'출발'");
    Play("tap Escape; wait no GatheringPlaceWindow; expect MapWindow/'지도'; tap Escape; wait no MapWindow");

    Play("tap Escape; click Panel/Campaign; click campaign_1_title/Open; wait '1분 30초'");
    // Changes the language under an open window, which has to rewrite its time of 90 seconds
    // within 0.1.
    Client().LocalizationSystem->ChangeLanguage("en-US");
    Play("pass 0.1; expect '1min 30s'; shot campaign.png");
}

TEST_F(Settings, TheGameIsQuitFromItsMenuOnceThePlayerAgrees)
{
    Start();
    Play("tap Escape; click Panel/Quit; click QuestionWindow/No; wait no QuestionWindow");
    EXPECT_FALSE(Loop::IsQuitRequested());
    Play("click Panel/Quit; click QuestionWindow/Yes");
    WaitUntil("it ends", Loop::IsQuitRequested);
}

TEST_F(Settings, WhoQuitsWhileTheServerIsSilentIsNotToldThatAllIsKept)
{
    Start();
    // No CallName is given, so the change below is lost whatever its call is named. Set after that
    // change, the fault could come too late and there would be nothing unanswered to warn about.
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Drop});
    Client().User->ProfileSettings().GenderChange("female");
    Play("tap Escape; click Panel/Quit; wait QuestionWindow/'The server has not answered*'; pass 0.5; shot silent.png");
}

TEST_F(Settings, AMenuLeftOpenOnTheStreetDoesNotHoldTheBackKeyInTheGarage)
{
    Start();
    Play("click MenuButton; pass 1");
    // Goes into the garage without closing the menu first. Escape has to reach the bike window
    // there, not that menu.
    Services().Garage.GaragesSystem.OpenGarageRoom(false);
    Play("wait GarageMainWindow within 30; click 'Bikes'; wait ChangingBikeInGarageWindow; pass 1; tap Escape;"
         "wait no ChangingBikeInGarageWindow");
}

TEST_F(Settings, AMovedControlRidesFromItsNewPlace)
{
    Start();
    Play("tap Escape; click Panel/Controls; click Schemes/Joystick; pass 0.3; shot schemes.png; click Arrange");
    Play("wait ControlSettingsWindow; shot editor.png; move ControlSettingsWindow/Throttle/Frame; drag -130 0 0.5");
    // The first drag leaves the control in a place that is not accepted. Yes returns to the
    // editor, since the next steps go on in it.
    Play("tap Escape; wait QuestionWindow; shot misplaced.png; click Yes; wait no QuestionWindow");
    Play("move ControlSettingsWindow/Throttle/Frame; drag -400 -200 0.5; move Size/Slider; drag 400 0 0.3");
    Play("expect Size/'100%'; shot moved.png; tap Escape; wait no ControlSettingsWindow");
    // What the slider shows as 100% is stored as 1.3, not as 1.
    EXPECT_FLOAT_EQ(Local().ControlSetting(ControlUIElementType::MoveForward).Value().Size, 1.3f);
    EXPECT_THAT(Testing::ReportedEvents("settings_change"), Not(IsEmpty()));

    Quit();
    Start();
    EXPECT_LT(Local().ControlSetting(ControlUIElementType::MoveForward).Value().AnchoredPositionX, -500);
    // A drag by nothing for 2 holds the pointer down where it is, so the throttle is pressed at
    // its new place.
    Play("expect Hud/Joystick/Area; move Hud/Throttle; drag 0 0 2; expect no Speedometer/Speed/'0'; shot riding.png");

    // As after a change to a narrower screen.
    Local().SaveControlSetting(ControlUIElementType::Brake, 270, 500, 1);
    // The stored place of the brake is questioned on leaving. The second Escape just closes the
    // question, and after ResetLayout the editor closes without one.
    Play(
        "tap Escape; click Panel/Controls; click Arrange; wait ControlSettingsWindow; tap Escape; wait QuestionWindow");
    Play("tap Escape; wait no QuestionWindow; click ResetLayout; tap Escape; wait no ControlSettingsWindow");
    EXPECT_FALSE(Local().HaveControlsSettingsChanged());
}

TEST_F(Settings, TheLayoutAsItComesCanBeSavedOnAnyScreenWithEachScheme)
{
    Start();
    Play("tap Escape; click Panel/Controls");
    // Covers a 4:3 screen (960 by 720) and a 20:9 one (1600 by 720), with three schemes each.
    for (const int width : {960, 1600})
        for (const char* scheme : {"Buttons", "Joystick", "Slider"})
        {
            Screen::SetSize(width, 720);
            Play(Format("click Schemes/{0}; click Arrange; wait ControlSettingsWindow; shot {0}-{1}.png", scheme,
                        width));
            // A question would keep the window open and fail this wait: an untouched layout must
            // count as valid.
            Play("tap Escape; wait no ControlSettingsWindow within 2");
        }
    EXPECT_FALSE(Local().HaveControlsSettingsChanged());
}

TEST_F(Settings, OthersSeeTheNicknameAndTheRiderThatWereChosen)
{
    Start({.HasChosenNickname = false});
    Testing::SecondGame& other = Join();
    // The second game takes the name first, so the same one is refused twice below: on the way
    // from the chat and in the profile.
    other.Play("tap Escape; click Panel/Profile; click Name/Change; " + TypeNickname("Longshanks") +
               "click Confirm; wait Card/'Longshanks'; click Name/Change; wait '*change your nickname again*'");

    Play("tap Enter; wait ChatWindow/'Choose a nickname to chat'; tap Enter; " + TypeNickname("Longshanks"));
    Play("tap Enter; wait 'This nickname is taken.'; shot taken.png; tap Escape; wait no "
         "SettingsProfileChangeNameWindow");
    Play("click Name/Change; " + TypeNickname("Longshanks") + "tap Enter; wait 'This nickname is taken.'");
    Play(TypeNickname("Red Baron") + "tap Enter; wait no SettingsProfileChangeNameWindow; expect Card/'RedBaron'");
    Play("click Gender/Change; wait Gender/'Woman'; shot profile.png; tap Escape; wait no UserProfileWindow");
    Play("pass 0.2; type Hello; tap Enter");
    other.Play("tap Escape; wait Chat/'RedBaron: Hello'; wait Effects/'RedBaron'");
    // Counted in the second game, so the choice must have travelled there; 1 also means that the
    // other rider was not changed with it.
    EXPECT_EQ(other.Ask([] {
        return std::ranges::count(Scene::FindAllAnywhere<PlayerCharacterSkin>(), GenderType::Female,
                                  [](const auto& skin) { return skin->GenderType(); });
    }),
              1);
    EXPECT_EQ(Local().Gender.Value(), "female");

    Quit();
    Start();
    Play("tap Escape; click Panel/Profile; wait Card/'RedBaron'; expect Gender/'Woman'");

    // The refused change must not remain on the device, so Gender has to read 'female' at the end.
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "gender_change", .Text = "ERR_NO"});
    Play("click Gender/Change; tap Escape; wait NotificationWindow; pass 0.5; shot refused.png");
    EXPECT_EQ(Local().Gender.Value(), "female");
}

TEST_F(Settings, WhatWasTypedInTheChatIsSentOnceThereIsANickname)
{
    Start({.HasChosenNickname = false});
    // Enter with no nickname leads to the window for one while 'Hello there' is kept. 'ab' is too
    // short, 'abc' is long enough, and with 'hatty' the name becomes 'abchatty'.
    Play("tap Enter; wait ChatWindow; type Hello there; shot typed.png; tap Enter; " + TypeNickname("ab"));
    Play("tap Enter; wait 'That is too short.'; type c; expect no 'That is too short.'; type hatty; tap Enter");
    Play("wait no SettingsProfileChangeNameWindow; tap Escape; wait no UserProfileWindow; pass 0.5; shot kept.png");
    Play("tap Enter; wait ChatWindow/'*abchatty: Hello there*'");
}

TEST_F(Settings, WithoutABrowserTheAddressOfAPageIsToldAndCopied)
{
    Start();
    // A copy, because the text getenv points to may change with the setenv below.
    const std::string path = getenv("PATH");
    setenv("PATH", "/nowhere", true);
    Play("tap Escape; click Panel/Settings; click Privacy; wait 'No browser has opened.*'; shot address.png");
    // The environment belongs to the whole process, so later tests would go without PATH as well.
    setenv("PATH", path.c_str(), true);
    EXPECT_THAT(Input::Clipboard(), HasSubstr("privacy"));
}

TEST_F(Settings, ANicknameThatIsAnsweredLateIsTaken)
{
    Start({.HasChosenNickname = false});
    Play("tap Escape; click Panel/Profile; click Name/Change; " + TypeNickname("Latecomer"));
    TheClock.SetLinkDelay(6); // so that the client gives the call up before it is answered
    Play("tap Enter; pass 11");
    // The server may have accepted the name although the client gave up waiting; the profile has
    // to end up with it.
    TheClock.SetLinkDelay(0);
    Play("wait no SettingsProfileChangeNameWindow within 20; expect Card/'Latecomer'");
}

TEST_F(Settings, RemindersAreSavedOnlyByTheirButton)
{
    Start();
    const NotificationsDiff before = Stored(&Diff::notifications);
    const std::string open = "click Panel/Notifications; wait NotificationSettingsWindow; ";
    Play("tap Escape; " + open + "shot reminders.png; click Allowed; click No; wait no QuestionWindow");
    Play("click Allowed; click Yes; wait no QuestionWindow; shot off.png; tap Escape; wait no "
         "NotificationSettingsWindow");
    // Neither No nor Yes writes anything until Save is clicked, and Escape has left without it.
    EXPECT_TRUE(Records::Equal(Stored(&Diff::notifications), before));

    Play(open + "click 'New daily tasks'; click Hours/Change; wait NotificationTimePickerWindow; move From; wheel -3");
    // It is still turning.
    Play("shot hours.png; click Confirm; wait no NotificationTimePickerWindow; click Save; wait no "
         "NotificationSettingsWindow");
    // Confirm was clicked while the wheel still turned, yet a whole number of hours is stored:
    // from 8 o'clock it would be 13.
    EXPECT_EQ(Stored(&Diff::notifications).from, before.from + 5 * AllowedHours::Hour);
    // Id 1 is the reminder of new daily tasks, switched off above.
    EXPECT_THAT(LocalServices::Instance().Notifications.Scheduled(), Not(Contains(testing::Key(1))));
}

TEST_F(Settings, ALinkThatAnotherPlayerHasIsMovedOrFollowedOnlyAfterTwoAnswers)
{
    const std::string openProfile = "tap Escape; click Panel/Profile; ";
    const auto startAsSomeoneNew = [&] {
        DeviceIdProvider::StartNewGame();
        Start();
        return Client().User->UserId();
    };
    Start({.Soft = 7000, .Hard = 0});
    Play(openProfile + "click Social/Link; wait QuestionWindow; shot signin.png; click No; expect Social/Link");
    Play("expect 'Without a link*'; click Social/Link; click Yes; wait '*Enjoy the gems!'; expect Social/Unlink");
    Play("expect no 'Without a link*'; shot linked.png");
    EXPECT_EQ(StoredMoney("hard"), 10);
    // The answer comes 2 later, when the window has been closed and opened again; the new one must
    // still show the link. Linking again pays nothing more.
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Delay, .CallName = "createSocialLink", .Seconds = 2});
    Play("click Social/Unlink; click Social/Link; click Yes; pass 0.5; tap Escape; wait no UserProfileWindow; click "
         "Panel/Profile; wait 'Your account is linked.'; wait Social/Unlink");
    EXPECT_EQ(StoredMoney("hard"), 10);

    const std::string second = startAsSomeoneNew();
    Play(openProfile + "click Social/Link; click Yes; wait UserProfileConflictWindow; shot conflict.png; click Cancel");
    // Cancel and the No after Confirm both leave the link where it is, so the next try meets the
    // same conflict.
    Play("click Social/Link; click Accounts/Remote; click Confirm; wait QuestionWindow; shot sure.png; click No");
    const int before = StoredMoney("hard");
    // Without choosing Remote, Confirm moves the link to the present player, so nothing is
    // reloaded and this player gets 10 for a first link too.
    Play("click Social/Link; click Confirm; click Yes; wait Social/Unlink; expect no LoadingScreen");
    EXPECT_EQ(StoredMoney("hard"), before + 10);
    EXPECT_EQ(Client().User->UserId(), second);

    // The restore is held up by 2. In one round the profile stays open and in the other it is
    // closed meanwhile; both must end in a restart as the second player, who holds the link since
    // the step above.
    for (const char* meanwhile : {"expect UserProfileWindow", "tap Escape; wait no UserProfileWindow within 1"})
    {
        startAsSomeoneNew();
        Realm().Meta().AddFault(
            {.What = LocalRealm::Fault::Kind::Delay, .CallName = "restoreSocialLink", .Seconds = 2});
        Play(openProfile + "click Social/Link; click Yes; click Accounts/Remote; click Confirm; click Yes; pass 0.5");
        Play(meanwhile);
        Play("wait LoadingScreen; wait no LoadingScreen");
        EXPECT_EQ(Client().User->UserId(), second);
    }
}

TEST_F(Settings, FeedbackIsCalledSentOnlyWhenAMailServerHasIt)
{
    constexpr int MailPort = 587;
    Testing::TlsPeer server(Folder());
    Start();
    Play("tap Escape; click Panel/Settings; click Feedback/Change; wait SettingsFeedbackWindow; expect '*has no mail "
         "server*'; shot no-server.png; click Cancel");

    const auto environment = Catalogue::Get<EnvironmentData>("settings/EnvironmentData");
    // The server is not started yet, so sending fails, and the text stays in the form for the
    // second Send.
    environment->Feedback = {"localhost", MailPort, "me", server.Certificate};
    setenv(FeedbackMailbox::PasswordVariable, "secret", true);
    Play("click Feedback/Change; click Message; type More ramps; shot feedback.png; click Send; wait '*could not be "
         "sent*'");

    environment->Feedback->Address = "me@example.test";
    server.Start("mail", TheClock.SocketName(MailPort));
    Play("click Send");
    // That server lives in real time.
    WaitUntil("the form has closed", [] {
        // The game's clock can run ahead of the server's thread, so each check sleeps 20 ms to let
        // it answer.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return !Client().WindowManager->IsWindowOpened("SettingsFeedbackWindow");
    });
    Play("wait '*message was sent.'");
    // The subject goes out in Base64. 'Feedback: More ram' has 18 bytes, a multiple of 3, so its
    // code has no padding and is the beginning of the code for the longer text with 'ramps'.
    EXPECT_THAT(server.Told(), AllOf(HasSubstr("Subject: "), HasSubstr(Encoding::ToBase64("Feedback: More ram"))));
    EXPECT_THAT(Text::Join(LoggedLines(), "\n"), Not(HasSubstr("secret")));
}

TEST_F(Settings, AnotherRoomHasOtherRidersAndOneThatHasFilledUpIsRefused)
{
    Options.Rooms.Riders = LocalRealm::RoomOptions::MaxRiders;
    StartInGarage();
    const std::string open = "click MenuButton; click Panel/Rooms; ";
    Play(open + "click 'EN2'; pass 0.3; shot rooms.png; click Connect; wait Cooldown; wait 'EN1'; shot cooldown.png");
    EXPECT_EQ(RoomName(), "EN2");
    EXPECT_EQ(Client().RealtimeClient->NetworkPlayers().Count(), 11);
    // The filter hides EN1 but not EN2, the room the player is in.
    Play("click Filter; click '한국어'; click Confirm; wait 'KO2'; expect no 'EN1'; expect 'EN2'");
    Play("click Filter; click LanguageSettingsWindow/'English'; click Confirm; wait Connect; tap Escape; wait no "
         "SelectShardWindow");

    Play("click Panel/Rooms; click 'EN1'");
    // Joins after EN1 was picked and takes its last place, so the list still offers a room that is
    // full when Connect is clicked.
    Testing::SecondGame& other = Join();
    Play("click Connect; wait QuestionWindow; expect '*just filled up*'; pass 0.3; shot full.png; click Yes");
    Play("wait 'EN2'; expect no 'EN1'; expect no Loader");
    EXPECT_EQ(RoomName(), "EN2");
    EXPECT_TRUE(Client().RealtimeClient->IsInRoom());

    // Who leaves the list during a join, even twice, is in the new room all the same, and is offered it at the next
    // start.
    other.Kill();
    // The slow link leaves the join unfinished when Escape closes the list, and the second join
    // starts on top of the first.
    TheClock.SetLinkDelay(SlowLink);
    const std::string joinAndLeave = "click 'EN1' within 30; click Connect; tap Escape; wait no SelectShardWindow; ";
    Play(joinAndLeave + "click Panel/Rooms; " + joinAndLeave + "pass 1; expect no NotificationWindow; pass 4");
    EXPECT_EQ(RoomName(), "EN1");
    EXPECT_THAT(Stored(&Diff::settings), Contains(SettingsKeyValuePair{"lastRoomName", "EN1"}));
}
}
