/*
 * Plays the game through its on-screen controls and checks what riders see and what gets stored,
 * from chat between two games to purchases, menus, walking and screen layout. Each test starts its
 * own game, drives it with script steps, and often reads live game objects to confirm the outcome.
 * The steps wait for a window to come or go before the next input, since an earlier input could
 * reach the wrong window.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/Bank/BankMiningWindow.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/BikeSpeedometerUi.h"
#include "Client/UI/Chat/ChatProvider.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationView.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/ButtonKey.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Screen.h"
#include "Journeys/Fixture/Journey.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
using Display = Testing::Journey;

// Looks the rider up through the world's services on each call and dereferences the result, so the
// game must have been started.
IPlayer& Me()
{
    return *Display::The<WorldEntryPoint>().Services().Riding.LocalPlayer;
}

TEST_F(Display, TwoRidersChatAndWave)
{
    Start();
    Testing::SecondGame& other = Join();
    Play("wait Chat/'*has come to town'");

    other.Play("tap Enter; wait ChatWindow; type <b>Hello</b> you IDIOT; tap Enter");
    // The tags must appear as typed instead of formatting the line. An asterisk in quoted text
    // matches anything, so '*****' would also fit the uncensored word; only the "expect no" step
    // proves that it was masked.
    Play("wait Chat/'*: <b>Hello</b> you *****'; expect no Chat/'*IDIOT'; shot line.png");
    Play("click ChatButton; wait ChatWindow; expect ChatWindow/'*<b>Hello</b>*'; type Race you; click Send");
    other.Play("wait ChatWindow/'*: Race you'; tap Enter; wait no ChatWindow");
    // The Escape that closes the chat must not open the menu as well, which would show Resume.
    Play("shot window.png; tap Escape; wait no ChatWindow; expect no Resume");

    std::vector<std::string> emoticons;
    // Declared after emoticons, so it is destroyed first; the callbacks it holds write to that
    // list by reference.
    DisposableGroup listening;
    for (const auto& [id, player] : Client().RealtimeClient->NetworkPlayers())
        player->SyncEmoticon()
            .OnShowEmoticon()
            .Subscribe([&](const std::string& address) { emoticons.push_back(address); })
            .AddTo(listening);
    other.Play("tap Emoticons; click EmoticonsWindow/Wave; wait no EmoticonsWindow");
    WaitUntil("the wave has come", [&] { return !emoticons.empty(); });
    EXPECT_THAT(emoticons, testing::ElementsAre("Emoticons/ui_icon_wave_hand.png"));
    Play("pass 0.5; shot wave.png");
}

TEST_F(Display, AChatLineOutlivesTheLinkThatDiedUnderIt)
{
    Start();
    Testing::SecondGame& other = Join();
    constexpr double LongerThanALinkLasts = 60;
    // With a delay of 60 seconds the line cannot get through during the 11 seconds played next. It
    // has to be kept and delivered once the delay is gone.
    TheClock.SetLinkDelay(LongerThanALinkLasts);
    Play("tap Enter; wait ChatWindow; type Wait for me; tap Enter; pass 11");
    TheClock.SetLinkDelay(0);
    Play("wait ChatWindow/'*: Wait for me*' within 40; shot window.png");
    // Its link has died as well, so it may have come back later.
    other.Play("pass 10; tap Enter; wait ChatWindow/'*: Wait for me*'; shot other.png");
    TakeErrors();

    // The room hears this line, but the link is lost before it comes back, and then the other speaks.
    TheClock.SetLinkDelay(SlowLink);
    // Typed but not sent yet, so that a single Enter can send it right after the first game has
    // lost its link.
    other.Play("type Hurry up");
    Play("type Nearly there; tap Enter; pass 0.25");
    Client().RealtimeClient->Dispose();
    other.Play("tap Enter");
    // The first pattern also fixes the order, the line from before the loss ahead of the one after
    // it. The last step makes sure that a line the room had already heard is not shown twice.
    Play("wait ChatWindow/'*: Nearly there*: Hurry up*'; shot back.png; expect no ChatWindow/'*Nearly*Nearly*'");
}

TEST_F(Display, TypingInTheChatDoesNotRide)
{
    Start();
    Play("pass 1");
    const Vector3 start = OwnBike().Rigidbody().Position();
    // D, W, Q and R all do something outside the chat or are plain letters in it; here they must
    // neither move the bike nor open the emoticons.
    Play("tap Enter; wait ChatWindow; press D; hold W 1.5; release D; tap Q; tap R; expect no EmoticonsWindow");
    EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), start), 0.1f);

    // The same hold of W with the chat closed must move the bike, or the check above would pass
    // with a dead key.
    Play("tap Escape; wait no ChatWindow; hold W 1.5; expect no Speedometer/Speed/'0'");
    EXPECT_GT(Distance(OwnBike().Rigidbody().Position(), start), 2);
}

TEST_F(Display, TheSpeedometerFlattersOnlyForwards)
{
    Start();
    // Backwards the reading is the true speed, forwards 1.3 times it: at 20 km/h it shows 26. The
    // tolerance of 1 leaves room for the whole-number display.
    for (const auto& [key, factor] : {std::pair("Down", 1.0f), std::pair("Up", 1.3f)})
    {
        Play(Format("hold {0} 4", key));
        const float speed = OwnBike().SpeedKilometersPerHour();
        const SceneObject& reading = *The<BikeSpeedometerUi>().GetSceneObject().FindChild("Speed");
        // A standing bike would read 0 with either factor, so it must really be moving.
        EXPECT_GT(speed, 5);
        EXPECT_NEAR(std::stoi(reading.Find<Label>()->GetText()), speed * factor, 1) << key;
    }
}

TEST_F(Display, APriceTooHighLeadsToTheExchangeAndASecondPressBuys)
{
    constexpr int BikeId = 2;
    // The soft money is too little for the bike, but the hard money can be exchanged for the rest.
    Start({.Soft = 1000, .Hard = 500});
    const Price price = PriceOf(Client().Content->Bikes.At(BikeId).BikePrices);
    UserBikes& bikes = Client().User->Bikes();
    const auto pressBuy = [&] {
        return Client().PurchaseFlow->Buy({.Price = price,
                                           .Call = [&] { return bikes.BuyBike(BikeId); },
                                           .IsDone = [&] { return bikes.IsBikeAlreadyBought(BikeId); }});
    };

    const Task<PurchaseOutcome> first = pressBuy();
    Play("wait BankExchangeWindow; shot exchange.png; click Exchange; wait no BankExchangeWindow");
    // The exchange fills the purse up to exactly the price, which is why the purchase below leaves
    // 0. The first press still ends as ShortOfMoney, so buying takes a second one.
    Play(Format("wait Hud/Money/'{0:N0}'", price.at(0).Amount));
    EXPECT_EQ(first.Result(), PurchaseOutcome::ShortOfMoney);

    const Task<PurchaseOutcome> second = pressBuy();
    Play("wait Hud/Money/'0'");
    EXPECT_EQ(second.Result(), PurchaseOutcome::Bought);
    EXPECT_EQ(StoredMoney("soft"), 0);
    EXPECT_LT(StoredMoney("hard"), 500);
}

TEST_F(Display, TheMenuAndThePickerOpenAgainHoweverTheyWereClosed)
{
    Start();
    Play("tap Escape; wait Resume; shot menu.png; tap Escape; wait no Resume; expect no Outside");
    Play("click MenuButton; click ResetBike; wait no Resume; expect no Outside");
    // While the menu is open, Q must do nothing and Enter must only close the menu. The half
    // second afterwards gives a wrongly opened chat or picker time to show up.
    Play("tap Escape; wait Resume; pass 0.5; tap Q; tap Enter; wait no Resume; pass 0.5");
    Play("expect no ChatWindow; expect no EmoticonsWindow");

    Play("click EmoticonsButton; wait EmoticonsWindow; shot picker.png; tap Escape; wait no EmoticonsWindow");
    Play("expect no Resume; click EmoticonsButton; wait EmoticonsWindow; tap Emoticons; wait no EmoticonsWindow");
    Play("click ChatButton; wait ChatWindow; click ChatButton; wait no ChatWindow");

    OwnBike().CrushBike();
    // The crash notice has to leave by itself, as no step dismisses it.
    Play("wait BikeCrash; pass 0.5; expect Speedometer/Speed/'0'; shot crash.png; wait no BikeCrash");
}

TEST_F(Display, AWindowFromTheMenuLiesOverItAlsoWhileANoticeIsUp)
{
    Start();
    SettingsUIProvider& menu = The<WorldUiProvider>().SettingsUiProvider();
    const auto openHint = [](SettingsShowingPlace) {
        return Client().WindowManager->Show<BankMiningWindow>({1, "hard"});
    };
    // The game has set up its menu already, so that is disposed before a new one is made with two
    // openers. Entries without an opener, such as Rooms and Campaign, must not be shown.
    menu.Dispose();
    menu.Init({.LocalPlayer = &Me(), .Openers = {{MenuEntry::Profile, openHint}, {MenuEntry::SelectShard, openHint}}});

    // The notice goes up before the menu opens, so the window opened from the menu must be
    // clickable with both on the screen.
    GetNotificationWindow()->InfoNotifier("Hello");
    Play("click MenuButton; wait Menu/Profile; expect no Menu/Rooms; expect no Menu/Campaign");
    Play("click Menu/Profile; click Continue within 1; wait no BankMiningWindow; click Resume; wait no Resume");
}

TEST_F(Display, TheMenuReportsWhatWasChangedWhileItWasOpen)
{
    Start();
    LocalDataSettings& settings = Client().LocalDataStorage->Settings;
    // Changed before the menu opens, so it must be missing from the report; only the music,
    // changed while it is open, counts.
    settings.AmbientEnabled.SetValue(false);
    Play("click MenuButton; wait Resume");
    settings.MusicEnabled.SetValue(false);
    Play("click Resume; wait no Resume");
    EXPECT_THAT(Testing::ReportedEvents("settings_change"),
                testing::ElementsAre(Testing::Says(R"({"settings_parameter": "music", "settings_placement": "map"})")));
}

TEST_F(Display, ARiderOnFootWalksAndMountsAgain)
{
    Start();
    Play("pass 1; expect no UseBike");
    // Nothing in the game dismounts yet. Beside the bike, or the walker's body would stand inside it.
    PlayerCharacter& rider = *Me().Character().Value();
    rider.GetTransform().SetPosition(rider.GetTransform().Position() + Vector3{0, 0, 1.5f});
    rider.SetOnBike(false);
    Play("wait UseBike; pass 0.5");
    const Vector3 start = Me().WorldPosition();
    Play("hold Left 1; shot foot.png");
    // Left leads further along +Z, the way the rider was moved off the bike, and the bike must
    // still be in reach afterwards.
    EXPECT_GT(Me().WorldPosition().Z, start.Z + 0.5f);
    Play("tap Use; wait no UseBike");
}

/// The pixels of each thing that must stand clear of all others: the regions, the notices, and every control that is in
/// no region.
std::vector<std::pair<std::string, Rect>> PlacesOn(const SceneObject& display)
{
    std::vector<std::pair<std::string, Rect>> places;
    const auto add = [&](SceneObject& part) { places.emplace_back(part.Path(), UiRect::Of(part).WorldRect()); };
    for (const char* path : {"Safe/Goals", "Safe/Activity", "Safe/Money", "Safe/Chat", "Safe/Fps",
                             "Safe/Bike/Speedometer", "Safe/Score", "Safe/StuntCheck"})
        add(*display.FindChild(path));
    // A key hint sits inside its control, so the parent is what gets measured. Hints under Goals
    // are left out because they would overlap their own region, which is already in the list.
    for (const Ref<ButtonKey>& key : display.FindAllBelow<ButtonKey>())
        if (key->GetSceneObject().Path().find("/Goals/") == std::string::npos)
            add(*key->GetSceneObject().Parent());
    for (const Ref<NotificationView>& notice : Scene::FindAllAnywhere<NotificationView>())
        add(notice->GetSceneObject());
    return places;
}

TEST_F(Display, NothingOverlapsOnAnyScreenInEitherLanguage)
{
    Start({.Soft = 1'234'567, .Likes = 12'345});
    const WorldUiProvider& display = The<WorldUiProvider>();
    display.MoneyViews().ShowCurrency("like");
    BikeInputUi& controls = display.BikeUiProvider().BikeInputUi();
    controls.SetEnterInGarageButtonEnabled(true);
    // Everything that can be hidden is switched on, and the sums above are long, so that the
    // display is as crowded as the test can make it.
    for (const char* button : {"Stunts/Stunt1", "Stunts/Stunt2", "Stunts/Stunt3"})
        controls.GetSceneObject().FindChild(button)->SetActive(true);

    for (const char* language : {"en-US", "ko-KR"})
    {
        Client().LocalizationSystem->ChangeLanguage(language);
        // The height stays the same while the shape changes: 16:9, 20:9 and 4:3.
        for (const auto& [width, height] : {std::pair(1280, 720), std::pair(1600, 720), std::pair(960, 720)})
        {
            Screen::SetSize(width, height);
            // Four lines of 140 wide letters fill the chat region.
            for (int message = 0; message < 4; ++message)
                ChatProvider(Client().RealtimeClient).SendMessage("Longshanks", std::string(140, 'W'));
            GetNotificationWindow()->ErrorNotifier("purchase_failed");
            GetNotificationWindow()->InfoNotifier("gallery_notice_info");
            Play(Format("pass 1.5; shot {0}-{1}.png", language, width));

            const auto places = PlacesOn(display.GetSceneObject());
            // Starting the inner loop one further on compares each pair once and nothing with
            // itself; the eight fixed regions alone give 28 pairs.
            for (auto one = places.begin(); one != places.end(); ++one)
                for (auto other = one + 1; other != places.end(); ++other)
                    EXPECT_FALSE(one->second.Overlaps(other->second)) << one->first << " and " << other->first;
            // Notices left over from this size would be measured again with the next one.
            Play("wait no NotificationWindow");
        }
    }
}
}
