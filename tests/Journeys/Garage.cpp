/*
 * Plays what a player does in and around the garages: buying, upgrading and painting bikes, trying
 * things on, buying more garages, riding out and coming back. The tests script clicks and waits
 * through `Play`, then compare what the screen shows, what the realm has stored, and which colours
 * the bikes in the scene wear, as `PaintOf` reads them. Bad networks are made with link delays and
 * with faults, which must be laid into the realm before the step that makes the call. Prices,
 * names and codes come from the game data that the realm is given.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/Garages/GaragePoint.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/IMission.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/BikeFlagView.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Rewards/MoneyPreviewWindow.h"
#include "Client/Rewards/RewardsController.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Garage/FilterBikesWindow.h"
#include "Client/UI/Garage/LobbyBikeController.h"
#include "Client/UI/Garage/LobbyCameraController.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Layout.h"
#include "Engine/Input/Input.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Engine/Scene/Catalogue.h"
#include "Journeys/Fixture/Journey.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/TutorialSteps.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"
#include "WebContent/TestContent.h"
#include "Workshop/Script/ObjectName.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/Sight.h"

using namespace Game;
using namespace testing;
using LocalRealm::Fault;
using Testing::Says;

namespace
{
constexpr int Wasp = 2;
// The bike that a new player has is red on all three parts, and the Wasp is yellow in the middle,
// so in the checks below these two mean paint that nobody has changed.
constexpr const char* Red = "#D7322B";
constexpr const char* Yellow = "#F6C21C";
constexpr const char* Blue = "#1F6FD0";
constexpr const char* Mint = "#62D2C3";

/// Front, middle and rear of the one bike of that kind; empty if there is none.
std::vector<std::string> PaintOf(NetworkType kind)
{
    // Bikes without a skin yet are passed over, and the first part that has the paint properties
    // speaks for the whole bike. An empty result can therefore also mean that the skin is not
    // there yet.
    for (const Engine::Ref<PlayerBike>& bike : Scene::FindAllAnywhere<PlayerBike>())
        if (bike->GetNetworkType() == kind && bike->BikeSkin().Value())
            for (const Engine::Ref<Visual>& part : bike->GetSceneObject().FindAllBelow<Visual>())
                if (part->Properties.Find("_front_part"))
                {
                    std::vector<std::string> paint;
                    // A colour is written out as JSON text, quotes included. Parsing it again
                    // takes the quotes off and leaves a form like "#D7322B" that can be compared
                    // with the constants.
                    for (const char* group : {"_front_part", "_middle_part", "_rear_part"})
                        paint.push_back(Json::Parse(Records::ToText(part->Properties.GetColor(group))).AsText());
                    return paint;
                }
    return {};
}

// Has little more than a type and an id. Being the active mission is enough for a garage point to
// say that the bike is not the player's.
struct LentBike final : IMission
{
    MissionType Type() const override { return MissionType::BikeDelivery; }
    void Dispose() override {}
    Observable<> Expired() const override { return {}; }
    double TimeLeft() const override { return 0; }
    std::string ID() const override { return "lent"; }
    int Reward() const override { return 0; }
    Vector3 Position() const override { return {}; }
    Vector3 GpsArrowTargetPosition() const override { return {}; }
    std::string AnalyticsStageCoords() const override { return {}; }
    std::string AnalyticsStageType() const override { return {}; }
    std::string AnalyticsStageMode() const override { return {}; }
    std::string AnalyticsMode() const override { return {}; }
    std::string AnalyticsDifficulty() const override { return {}; }
    int AnalyticsBaseTime() const override { return 0; }
    int AnalyticsActiveTime() const override { return 0; }
};

struct Garage : Testing::Journey
{
    static GaragesSystem& System() { return Services().Garage.GaragesSystem; }
    // `code` must be that of a garage which the system knows by then, as the result is used at
    // once.
    static Vector3 DoorOf(const char* code) { return System().GetGarageByCode(code)->GaragePointData.Point; }

    void OwnAllGarages()
    {
        // Runs when the realm makes the player, so this must be called before the first start. The
        // list replaces whatever garages the player would have had.
        AlsoPrepare = [](LocalRealm::PlayerState& player) {
            player.Edit(&Diff::garages).availableGarages = {{{"oldtown"}, {"harbour"}, {"marina"}}};
        };
    }

    float SpeedAfterASprint()
    {
        // The same place and the same three seconds each time, so that two readings differ by the
        // bike and not by the road.
        Play("put at Start; hold Up 3");
        return OwnBike().SpeedKilometersPerHour();
    }
};

TEST_F(Garage, ABikeIsBoughtUpgradedAndPaintedAndAllOfItIsSeenAndKept)
{
    StartInGarage({.Soft = 20000});
    Play("expect no Speedometer; pass 0.5; shot main.png; click 'Bikes'; click 'Wasp'; pass 0.5; expect no Upgrade; "
         "shot "
         "bikes.png;"
         "click Buy; wait PurchasedBikeWindow; pass 2; shot bought.png; click Confirm; click Choose; wait Panel/InUse;"
         "tap Escape; ride out");
    EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), DoorOf("oldtown")), 1);
    const float speedBefore = SpeedAfterASprint();

    Play("tap G; wait BackToTheGarageWindow; shot back.png; click Return; click 'Bikes'; click Slots/'Engine';"
         "wait UpgradeBikeInGarageWindow; pass 1; shot upgrade.png");
    // The engine starts at level 1, so four clicks take it to 5. Each round waits for the new
    // level before the next click, whose button carries the next number.
    for (int level = 2; level <= 5; ++level)
        Play(Format("click 'Upgrade to level {0}'; wait 'Level {0} of 5'; pass 0.5", level));
    Play("wait 'Fully upgraded'; click UpgradeBikeInGarageWindow/'Nitro'; click 'Upgrade to level 2'; wait 'Level 2 of "
         "5';"
         "pass 0.3; shot nitro.png; tap Escape");

    // The colour is bought for the part that is open at first, the rear, and then merely equipped
    // on the front. That is why the checks below expect blue, yellow, blue.
    Play("click Customize; click color_blue; pass 1; shot paint.png; click Buy; wait NewCustomizationItemBoughtWindow;"
         "pass 0.4; shot painted.png; click Confirm; click Tabs/Front; click color_blue; click Equip; wait Panel/InUse;"
         "tap Escape; pass 0.3; tap Escape; ride out");
    EXPECT_GT(SpeedAfterASprint(), speedBefore + 1);
    Play("hold Down 2; put at Start");
    Testing::SecondGame& other = Join();
    other.Play("pass 3");
    // The question runs in the other process, so the colours it finds on the remote bike have come
    // through the network.
    EXPECT_THAT(other.Ask([] { return PaintOf(NetworkType::Remote); }), ElementsAre(Blue, Yellow, Blue));
    other.Kill();

    // Read before the kill, so that the restarted game has to show the same sum. `N0` writes it
    // with separators between the thousands, as the screen does.
    const int money = StoredMoney("soft");
    Kill();
    StartInGarage();
    Play(Format("expect 'Wasp'; expect '{0:N0}'; click 'Bikes'; click Slots/'Engine'; wait 'Level 5 of 5'", money));
    EXPECT_THAT(PaintOf(NetworkType::Garage), ElementsAre(Blue, Yellow, Blue));
}

TEST_F(Garage, HoweverSlowTheLinkOnePressBuysOneLevelAndIsNotCalledAFailure)
{
    TheClock.SetLinkDelay(SlowLink);
    StartInGarage({.Soft = 20000});
    // The second press comes 0.3 s after the first and must buy nothing: the next purchase below
    // still leads to level 3, not 4.
    Play("click 'Bikes'; click Slots/'Brakes'; click Sale/Upgrade; pass 0.3; click Sale/Upgrade; wait 'Level 2 of 5'");

    const int money = StoredMoney("soft");
    TheClock.SetLinkDelay(6); // so that the client gives the call up before it is answered
    Play("click Sale/Upgrade; pass 11; tap Enter; tap Enter; expect LoaderView; shot waiting.png");
    // The 20 seconds at the end give a repeated call or a late answer time to do its harm before
    // the money is counted.
    Play("wait 'Level 3 of 5' within 60; tap Escape; wait no LoaderView; expect no NotificationWindow; pass 20");
    // 240 is the price of this one level. Had the call that was given up and its repetition both
    // been charged, or had either Enter bought something, more would be gone.
    EXPECT_EQ(StoredMoney("soft"), money - 240);
}

TEST_F(Garage, WhatWasPaidForOnABadLinkIsThePlayersAndIsWorn)
{
    StartInGarage({.Soft = 20000});
    // The server does its work, but its words get lost, until the link breaks.
    Realm().Meta().AddFault({.What = Fault::Kind::Hold, .CallName = "bike_buy"});
    Realm().Meta().AddFault({.What = Fault::Kind::Drop, .CallName = "get_time"});
    Play("click 'Bikes'; click 'Wasp'; click Buy; pass 12; expect no PurchasedBikeWindow; shot unanswered.png");
    // The bike from the start and the Wasp: the server has sold it, although the screen has just
    // shown no sign of that.
    EXPECT_THAT(*Stored(&Diff::bikes).availableBikes, SizeIs(2));
    // Breaking the link makes the client find out what became of its call, and the window for the
    // purchase appears after all.
    Realm().Meta().CutSockets();
    Play("wait PurchasedBikeWindow; shot answered.png; click Confirm; expect no Buy");

    // The fault meets one call. The first click on Choose brings the notice, and the second gets
    // through.
    Realm().Meta().AddFault({.What = Fault::Kind::Refuse, .CallName = "bike_equip", .Text = "ERR_NOT_ALLOWED"});
    Play("click Choose; wait NotificationWindow; click Choose; wait Panel/InUse");

    Realm().Meta().AddFault({.What = Fault::Kind::Delay, .CallName = "custom_color_set", .Seconds = 1});
    Play("click Customize; click color_blue; click Buy; wait NewCustomizationItemBoughtWindow; pass 2");
    EXPECT_THAT(PaintOf(NetworkType::Garage), Contains(Blue));
}

TEST_F(Garage, WhoLeavesAWindowBeforeTheAnswerMissesNothing)
{
    constexpr int WaspGoal = 108;
    StartInGarage({.Soft = 20000});
    TheClock.SetLinkDelay(1);
    // Escape follows the click at once, while the link delays each message by a second, so the
    // window is gone before the answer. The 8 seconds then let the answer arrive.
    const std::string leave = "; tap Escape; wait no ChangingBikeInGarageWindow; pass 8";
    Play("click 'Bikes'; click 'Wasp'; click Buy" + leave);
    // The purchase must count towards the goals even though the window that asked for it no longer
    // exists.
    EXPECT_TRUE(Client().User->DistrictGoals().CheckGoalCompleted(1, WaspGoal));

    Play("click 'Bikes'; click 'Wasp'; click Choose" + leave);
    // The refusal also comes after the window has closed, and the player must still be told of it.
    Realm().Meta().AddFault({.What = Fault::Kind::Refuse, .CallName = "bike_equip", .Text = "ERR_NOT_ALLOWED"});
    Play("click 'Bikes'; click 'Courier'; click Choose; tap Escape; wait no ChangingBikeInGarageWindow; "
         "wait 'That did not work.*'");

    Play("click 'Bikes'; click Customize; click color_blue; click Buy; tap Escape; wait no "
         "GarageBikeCustomizationWindow; pass 8");
    EXPECT_THAT(PaintOf(NetworkType::Garage), Contains(Blue));
    // Four things were asked for and three are reported: the bike, its equipping and the paint.
    // The refused change to the Courier leaves no event.
    EXPECT_THAT(Testing::ReportedEvents("garage"),
                ElementsAre(Says(R"({"action": "purchase"})"), Says(R"({"action": "equip"})"),
                            Says(R"({"action": "purchase"})")));
}

TEST_F(Garage, ASecondGarageIsOfferedBoughtAndLeftBy)
{
    // The soft money is short of the price by what the exchange adds, so the purchase leaves
    // exactly 0. The wait below takes that 0 as the sign that the server has sold the garage.
    Start({.Soft = 12900, .Hard = 5});
    Play("put at HarbourGarage; wait PurchaseGarageWindow; shot offer.png; click Buy; click Exchange;"
         "wait no BankExchangeWindow");
    Realm().Meta().AddFault({.What = Fault::Kind::Hold, .CallName = "garage_buy"});
    Play("click Buy; wait LoaderView");
    WaitUntil("the server has sold it", [this] { return StoredMoney("soft") == 0; });
    Play("pass 0.3; expect no EnterGarage");
    // The sale is stored but its reply is held back, so the client must go on treating the garage
    // as not bought until the reply is released.
    EXPECT_FALSE(System().GetGarageByCode("harbour")->GaragePoint->IsPurchased().Value());
    Realm().Meta().ReleaseHeldReplies();
    Play("wait no PurchaseGarageWindow; shot own.png; click EnterGarage; click Ride; wait MapExitFromGarageWindow;"
         "shot exit.png; tap Escape; click GarageMainWindow/Ride; click 'Garage 1'; click MapExitFromGarageWindow/Ride;"
         "wait Speedometer; pass 1");
    EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), DoorOf("oldtown")), 1);
    Play("tap F; click Ride; click 'Garage 2'; click MapExitFromGarageWindow/Ride; wait Speedometer; pass 1");
    EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), DoorOf("harbour")), 1);

    EXPECT_EQ(StoredMoney("soft"), 0);
    // Doubled braces stand for single ones in the format, so "oldtown" gives {"start_type":
    // "oldtown"}.
    const auto from = [](const char* code) { return Says(Format(R"({{"start_type": "{0}"}})", code)); };
    // One event for each ride out: that of `Start`, then by Garage 1, then by Garage 2.
    EXPECT_THAT(Testing::ReportedEvents("level_start"), ElementsAre(from("oldtown"), from("oldtown"), from("harbour")));
}

TEST_F(Garage, APointAnswersOnlyAStopInsideItOfARiderWhoIsFree)
{
    Start();
    // From 12 m to the right of the door, a turn of -90 degrees faces the bike towards it, so
    // holding Up takes it into the ring at speed. Being inside is not enough there, as it has not
    // stopped.
    OwnBike().ResetState(DoorOf("oldtown") + Vector3::Right * 12, Quaternion::FromEuler(0, -90, 0));
    Play("press Up");
    WaitUntil("it is in the ring", [] { return System().GarageOnPoint().Value() == "oldtown"; });
    Play("release Up; expect no EnterGarage; put at Start; pass 1; expect no EnterGarage");

    Play("put at OldtownGarage; wait EnterGarage");
    // Upside down, 1.7 m up and thrown down at 15 m/s, the bike crashes inside the ring, where a
    // rider who had merely stopped would be offered the garage.
    OwnBike().ResetState(DoorOf("oldtown") + Vector3::Up * 1.7f, Quaternion::FromEuler(0, 0, 180));
    OwnBike().Rigidbody().SetVelocity(Vector3::Down * 15);
    WaitUntil("it has crashed", [] { return OwnBike().IsCrashed().Value(); });
    Play("expect no EnterGarage; put at Start; pass 4; expect no EnterGarage");

    // From here on the rider does stop in the ring, but is taken up by something else: first by
    // choosing a mission, then by a bike that is lent. Both times a notice comes instead of the
    // button.
    Services().Missions.Observer->SetSelectingCampaignMission(true);
    Play("put at OldtownGarage; wait NotificationWindow; expect no EnterGarage");

    const Disposable lent = Services().Missions.Observer->SetActiveMission(std::make_shared<LentBike>(), [] {});
    Play("put at Start; pass 0.2; put at OldtownGarage; wait 'This bike is not yours*'; expect no EnterGarage");
}

TEST_F(Garage, TwoQuickClicksMakeOneCallAndAFailedCallShowsNoEffect)
{
    StartInGarage({.Soft = 20000});
    int upgrades = 0;
    // The comparison adds 1 for an upgrade call and 0 for others, so this counts calls that reach
    // the realm, not clicks.
    Realm().Meta().WatchCalls([&](const std::string& name, const std::string&) { upgrades += name == "bike_upgrade"; });
    Play("click 'Bikes'; click Slots/'Brakes'");
    // Half a second of delay makes sure that the second Enter falls while the first call is still
    // under way.
    Realm().Meta().AddFault({.What = Fault::Kind::Delay, .CallName = "bike_upgrade", .Seconds = 0.5});
    Play("wait UpgradeBikeInGarageWindow; tap Enter; tap Enter; wait 'Level 2 of 5'; pass 2");
    EXPECT_EQ(upgrades, 1);
    // The watcher refers to the local counter, which ends before the realm does, so it has to be
    // taken out.
    Realm().Meta().WatchCalls(nullptr);

    const int money = StoredMoney("soft");
    // The order matters: each set of steps begins in the window where the one before has stopped,
    // the first in the upgrade window, and the Escape leads back from there.
    for (const auto& [call, steps] : {std::pair("bike_upgrade", "click Sale/Upgrade"),
                                      {"custom_color_buy", "tap Escape; click Customize; click color_blue; click Buy"},
                                      {"bike_buy", "tap Escape; click 'Wasp'; click Buy"}})
    {
        SCOPED_TRACE(call);
        Realm().Meta().AddFault({.What = Fault::Kind::Refuse, .CallName = call, .Text = "ERR_NOT_ALLOWED"});
        Play(steps);
        Play("wait NotificationWindow; expect no LoaderView; expect no "
             "PurchasedBikeWindow;"
             "expect no NewCustomizationItemBoughtWindow; wait no NotificationWindow");
    }
    TakeErrors();
    EXPECT_EQ(StoredMoney("soft"), money);
    // The refused calls report nothing, which leaves the one upgrade that worked. Its event says 1
    // for the step that led to 'Level 2 of 5'.
    EXPECT_THAT(Testing::ReportedEvents("garage"),
                ElementsAre(Says(R"({"action": "upgrade", "item_id": "brakes", "level": 1})")));
}

TEST_F(Garage, ADoubleClickBuysOneLevelAndTheNextPressAnother)
{
    StartInGarage({.Soft = 20000});
    Play("click 'Bikes'; click Slots/'Engine'; wait UpgradeBikeInGarageWindow");
    int level = 1;
    // Two kinds of press with two gaps make four rounds, which buy levels 2 to 5.
    for (const char* press : {"tap MouseLeft", "tap Enter"})
        for (const float gap : {0.1f, 0.25f})
        {
            // Both presses of a round name the same level. The second, 0.1 or 0.25 s after the
            // first, must be swallowed, so a second later the level is still this one; the first
            // press of the next round must count again.
            Play(Format("move 'Upgrade to level {0}'; {1}; pass {2}; {1}; pass 0.1; shot dimmed.png; "
                        "wait 'Level {0} of 5'; pass 1; "
                        "expect 'Level {0} of 5'",
                        ++level, press, gap));
            Play("shot bought.png");
        }
}

TEST_F(Garage, LooksThatWereOnlyTriedAreTakenOffAgain)
{
    StartInGarage({.Soft = 100, .Hard = 50});
    Play("click 'Bikes'; click Customize");
    for (const char* section : {"Front", "Middle", "Rear"})
    {
        Play(Format("click Tabs/{0}; click color_mint; pass 0.3", section));
        // One check fits all three rounds, as it ignores the order: going to another section takes
        // the paint off the last one, so there is a single mint part at a time.
        EXPECT_THAT(PaintOf(NetworkType::Garage), UnorderedElementsAre(Mint, Red, Red));
    }
    Play("click Tabs/Nitro; click nitro_fire_blue; click Trail; click nitro_shape_rings; pass 1; shot trail.png;"
         "click TrailColor; click nitro_trace_gold; wait 'Win a city race to get it.'; expect no Buy;"
         "click Tabs/Flag; click flag_chequered; pass 1; shot flag.png");
    const Engine::Ref<BikeFlagView> flag = The<GarageRoom>().GetSceneObject().FindBelow<PlayerBikeSkin>()->Flag();
    EXPECT_TRUE(flag->IsFlown());

    // The bank first, and then the same button buys.
    Play(
        "click Buy; click Exchange; wait no BankExchangeWindow; click Buy; click Confirm; click flag_none; click Equip;"
        "wait Panel/InUse; click flag_chequered; wait Equip; click Tabs/Rear; click color_mint; tap Escape;"
        "wait ChangingBikeInGarageWindow");
    // The chequered flag was bought, but `flag_none` is what is equipped. The flag and the mint on
    // the rear were then only tried, so leaving the window takes both off.
    EXPECT_THAT(PaintOf(NetworkType::Garage), ElementsAre(Red, Red, Red));
    EXPECT_FALSE(flag->IsFlown());
}

TEST_F(Garage, RewardsArePreviewedInTheCityAndInTheGarageAndLeaveNoBike)
{
    Start();
    // A bare row with what tiles need to be laid out and clicked, so that the rewards can be shown
    // without winning them.
    SceneObject& row = SceneObject::Create("Prizes");
    row.AddComponent<Canvas>();
    row.AddComponent<HitTester>();
    row.AddComponent<HorizontalLayout>();
    const std::vector<RewardModelBase> rewards{MoneyRewardModel{"soft", 500},  MoneyRewardModel{"hard", 5, true},
                                               BikeColorRewardModel{Wasp, 11}, BikeFlagRewardModel{3},
                                               BikeNitroRewardModel{2},        BikeStuntRewardModel{"swallow"}};
    Disposable tiles = Client().RewardsController->HandleRewards(rewards, row, true);
    Play("pass 0.2; shot tiles.png; click Prizes/Preview; wait BikeLookPreviewWindow; expect no Speedometer");
    // The tiles go while the preview that one of them opened is still up, and the preview must not
    // depend on them.
    tiles.Dispose();
    Play("expect 'Wasp'; move 600 300; drag 30 0 0.2; shot colour.png");
    // The preview shows a bike of its own, mint all over, while the one that the player rides
    // keeps its red.
    EXPECT_THAT(PaintOf(NetworkType::Garage), Each(Mint));
    EXPECT_THAT(PaintOf(NetworkType::Local), Each(Red));
    Play("tap Escape; wait Speedometer");
    EXPECT_THAT(PaintOf(NetworkType::Garage), IsEmpty());

    Client().RewardsController->OnRewardViewClicked(rewards.back());
    Play("wait GarageStuntDemoWindow; pass 1; shot stunt.png; tap Escape; wait Speedometer; pass 0.5");
    EXPECT_THAT(PaintOf(NetworkType::Garage), IsEmpty());

    Play("tap G; click Return; wait GarageMainWindow");
    // Places 3 and 4 in `rewards` are the flag and the nitro. Inside the garage their preview
    // takes the place of the room, so the interior has to vanish and come back, and the stage must
    // go.
    for (const int index : {3, 4})
    {
        Client().RewardsController->OnRewardViewClicked(rewards[index]);
        Play(
            Format("wait BikeLookPreviewWindow; expect no Interior; pass 1; shot preview{0}.png; tap Escape; wait Ride",
                   index));
        Play("wait Interior; expect no PreviewStage");
    }
    Client().RewardsController->OnRewardViewClicked(rewards.back());
    Play("wait GarageStuntDemoWindow; tap Escape; wait Ride");
    Client().WindowManager->Show<MoneyPreviewWindow>({"soft", 500});
    Play("wait MoneyPreviewWindow/'500'; shot money.png");
}

TEST_F(Garage, AReconnectMakesNoBikeForAPlayerWhoIsInside)
{
    StartInGarage();
    Play("pass 1");
    RealtimeClient& room = *Client().RealtimeClient;
    const int64_t oldId = room.Id();
    room.Reconnect(ConnectInfo(room.GetConnectInfo()));
    // Being in the room would be true of the old connection as well; the new id shows that the
    // player has really come in again.
    WaitUntil("the player is back", [&] { return room.IsInRoom() && room.Id() != oldId; });
    Play("pass 1");
    // A local bike would be one on the street, where a player who is in the garage must have none.
    EXPECT_THAT(PaintOf(NetworkType::Local), IsEmpty());
    Play("ride out; expect Speedometer");
}

TEST_F(Garage, APlayerWhoQuitsInsideDoesNotRideOut)
{
    StartInGarage();
    Quit();
    // Riding out is what reports `level_start`, so quitting must not leave it in the file. `value`
    // throws if there is no file, so a missing one cannot pass for a good result.
    EXPECT_THAT(Files::Read(Paths::UserData() + "/analytics.jsonl").value(), Not(HasSubstr("level_start")));
}

TEST_F(Garage, TheTutorialOpensItPieceByPiece)
{
    StartInGarage({.IsTutorialDone = false, .TutorialStep = TutorialSteps::SpeedCheck.Code});
    Play("expect no 'Stunts'; expect no 'Daily tasks'; click 'Bikes'; wait Panel/InUse; expect no Upgrade; expect no "
         "Customize; expect no Slot");
    Client().Tutorial->SetStep(TutorialIndex::SlotUpgrade);
    // The list is left and opened again before Upgrade is expected, whereas the slots appear in
    // the window that is already open.
    Play("wait Slot; pass 0.3; tap Escape; click 'Bikes'; wait Upgrade; expect no Customize");
    // The garages on the client follow the tutorial too: there is one until `BikeCollect`, which
    // brings the second.
    EXPECT_THAT(System().GaragesOnClient(), SizeIs(1));
    Client().Tutorial->SetStep(TutorialIndex::BikeCollect);
    Play("pass 0.3; tap Escape; wait 'Stunts'; expect 'Daily tasks'");
    EXPECT_THAT(System().GaragesOnClient(), SizeIs(2));
}

TEST_F(Garage, OneThatIsAddedByItsCodeHasItsPointBeforeItsTimeAndNeverASecond)
{
    StartInGarage({.IsTutorialDone = false, .TutorialStep = TutorialSteps::SpeedCheck.Code});
    EXPECT_FALSE(System().AddCustomGarage("marina")) << "it has no building here";
    const std::optional<Vector3> building = System().AddCustomGarage("harbour");
    ASSERT_TRUE(building);
    EXPECT_LT(Distance(*building, DoorOf("harbour")), 20);
    // This step would bring the harbour garage by itself. As it has been added already, the count
    // at the end must stay at two points, the old town's and this one.
    Client().Tutorial->SetStep(TutorialIndex::BikeCollect);
    Play("ride out; put at HarbourGarage; wait PurchaseGarageWindow");
    EXPECT_THAT(Scene::FindAllAnywhere<GaragePoint>(), SizeIs(2));
}

TEST_F(Garage, APlayerWithoutOneBeginsOnTheStreetAndGetsTheWayBackWithTheFirst)
{
    Launch({.Soft = 20000});
    // Steps of a hundredth of a second catch the user soon after it appears, so that the garages
    // are taken away while the game is still loading.
    while (!Client().User)
        Play("pass 0.01");
    // The realm gives everybody one; another server need not.
    Diff none;
    // Both the section and the list in it are set, though the list is empty: this says that the
    // player owns none, where an unset list would say nothing about garages.
    none.garages.emplace().availableGarages.emplace();
    Client().User->ApplyDiff(none);

    Play("wait no LoadingScreen; wait Speedometer; expect no GarageMainWindow; expect no BackToGarage; hold Up 1");
    EXPECT_FALSE(System().IsGarageOpen().Value());
    EXPECT_GT(OwnBike().SpeedKilometersPerHour(), 5);
    Play("put at HarbourGarage; click Buy; wait EnterGarage; click BackToGarage; click Return; wait GarageMainWindow");
}

TEST_F(Garage, TheKeysAloneAndThePadAloneGetThroughItsWindows)
{
    using Key = Engine::Key;
    using enum Engine::Key;
    struct Device
    {
        Key Left, Right, Up, Down, Press, Back, ToGarage;
        const char* Paint;
    };
    StartInGarage({.Soft = 20000});
    for (const Device& keys : {Device{Left, Right, Up, Down, Space, Escape, G, "color_blue"},
                               Device{LeftStickLeft, LeftStickRight, LeftStickUp, LeftStickDown, PadSouth, PadEast,
                                      PadLeftShoulder, "color_mint"}})
    {
        const auto tap = [](Key key) {
            Input::Send::Tap(key);
            RunFrames(3);
        };
        // The most that the pointer has been seen to move in one frame, with 12 as a first guess.
        // It is kept from one `steer` to the next and grows as the pointer gets faster.
        float pixelsPerFrame = 12;
        const auto steer = [&pixelsPerFrame](float Vector2::* axis, Vector2 goal, Key less, Key more) {
            // Makes the distance positive on the way and negative once the goal is passed. From
            // 500 to a goal of 300 the sign is -1, and (300 - 500) * -1 leaves 200 to go.
            const float sign = goal.*axis > Input::PointerPosition().*axis ? 1 : -1;
            const Key key = sign > 0 ? more : less;
            Input::Send::Press(key);
            const auto pixelsToGo = [&] { return (goal.*axis - Input::PointerPosition().*axis) * sign; };
            // Stops within half a frame's movement, 6 pixels at first, since one more frame would
            // carry the pointer further past the goal than it is now away from it. After 300
            // frames it gives up, so a pointer that is stuck cannot hang the test.
            for (int frame = 0; frame < 300 && pixelsToGo() > pixelsPerFrame / 2; ++frame)
            {
                const float before = pixelsToGo();
                RunFrames();
                pixelsPerFrame = std::max(pixelsPerFrame, before - pixelsToGo());
            }
            Input::Send::Release(key);
            RunFrames();
        };
        const auto press = [&](const char* name) {
            Play(Format("wait {0}; pass 0.4", name));
            // Looked up only after the wait, so that the button exists and has had 0.4 s to come
            // to rest.
            const Vector2 goal = Sight::FindReach(ObjectName(name)).Point;
            steer(&Vector2::X, goal, keys.Left, keys.Right);
            steer(&Vector2::Y, goal, keys.Down, keys.Up);
            tap(keys.Press);
            Play("pass 0.3");
        };
        const auto leave = [&](const char* window) {
            Play(Format("wait {0}", window));
            tap(keys.Back);
            Play(Format("wait no {0}; pass 0.4", window));
        };
        SCOPED_TRACE(EnumText(keys.Press));
        tap(keys.Left);
        Play("expect PadPointer/Mark");
        press("'Stunts'");
        leave("GarageStuntWindow");
        for (const char* name : {"'Bikes'", "Slots/'Engine'", "Sale/Upgrade"})
            press(name);
        leave("UpgradeBikeInGarageWindow");
        for (const char* name : {"Customize", keys.Paint, "Buy", "Confirm"})
            press(name);
        Play("wait no NewCustomizationItemBoughtWindow; pass 0.4");
        leave("GarageBikeCustomizationWindow");
        leave("ChangingBikeInGarageWindow");
        press("Ride");
        Play("wait Speedometer; pass 1");
        tap(keys.ToGarage);
        press("Return");
        Play("wait GarageMainWindow");
    }
    // Each device buys one level, so the engine goes from 1 to 3.
    EXPECT_EQ(Client().User->Bikes().GetBikeSlotLevelNumber(1, "engine"), 3);
    // Both devices painted the rear, blue by the keys and then mint by the pad, and the later one
    // is worn.
    EXPECT_THAT(PaintOf(NetworkType::Garage), ElementsAre(Red, Red, Mint));
}

TEST_F(Garage, TheRiderBesideTheBikeIsThePlayers)
{
    StartInGarage();
    Play("expect Riders/Male; expect no Riders/Female");
    Client().User->ProfileSettings().GenderChange("female");
    // The rider must change while the player stays in the garage, without a new visit.
    Play("wait Riders/Female; expect no Riders/Male; pass 0.5; shot female.png");
}

TEST_F(Garage, TheFilterAnswersWithTheTypesThatAreTicked)
{
    StartInGarage();
    std::vector<std::string> answer;
    const Disposable listening = Client()
                                     .WindowManager->Show<FilterBikesWindow>({{"cross"}})
                                     ->OnSelectedBikeTypes()
                                     .Subscribe([&](const auto& types) { answer = types; });
    // The window opens with cross alone ticked. All ticks every type, and the click on Cross takes
    // that one out again, which leaves street and sport.
    Play("click FilterBikesWindow/All; click FilterBikesWindow/Cross; shot filter.png; click Confirm");
    EXPECT_THAT(answer, ElementsAre("street", "sport"));
}

TEST_F(Garage, VisitsLeaveNothingBehind)
{
    // A few listeners come and go from visit to visit. At this rate as many are there at both counts.
    TheClock.SetFrameRate(60);
    StartInGarage();
    // They take turns in the city, and each is kept once it has been read.
    for (const std::string piece : {"Promenade", "Quayside", "Cobbles", "Seafront"})
        Catalogue::Get<AudioClip>("sounds/music/" + piece);
    const auto countAfterAVisit = [this] {
        Play("click 'Bikes'; click 'Wasp'; click 'Courier'; click Upgrade;"
             "wait UpgradeBikeInGarageWindow; tap Escape; click Customize; click Tabs/Flag; tap Escape;"
             "pass 0.3; tap Escape; ride out; pass 1");
        // Sounds and notices come and go in the city, so it is counted in the quiet of the room.
        Play("tap G; click Return; pass 4");
        return std::array<int64_t, 2>{Object::LiveCount(), Loop::ListenerCount()};
    };
    // This first visit is not counted: what is made once and then kept would otherwise look like
    // something left behind.
    countAfterAVisit();
    const auto first = countAfterAVisit();
    for (int visit = 0; visit < 2; ++visit)
        countAfterAVisit();
    // The second visit is compared with the fifth, so even one object or listener left per visit
    // would show as three too many. Fewer than before is allowed.
    EXPECT_THAT(countAfterAVisit(), Pointwise(Le(), first));
}

TEST_F(Garage, EverySlotAndSectionHasItsAnchorsInTheRoom)
{
    // The room is loaded by itself, without a game or a player, as the anchors belong to the
    // scene.
    Scene::LoadNow("GarageRoomScene").Activate();
    const auto content = Testing::ContentWith("{}");
    const LobbyBikeController& bike = The<LobbyBikeController>();
    for (const WebContent::BikeSlots& slot : content->BikeSlots)
    {
        // A slot in the game data needs two places under its code, one for the bike and one for
        // the camera, so a new slot without them in the room fails here with its code.
        EXPECT_TRUE(bike.AnchorFor(AlignmentContextType::Upgrade, slot.Code)) << std::string(slot.Code);
        EXPECT_TRUE(The<LobbyCameraController>().AnchorFor(slot.Code)) << std::string(slot.Code);
    }
    for (const char* section : {"FrontBike", "MiddleBike", "RearBike"})
        EXPECT_TRUE(bike.AnchorFor(AlignmentContextType::CustomizationColor, section)) << section;
}

TEST_F(Garage, InVarnholtEachGarageLetsTheBikeRideOff)
{
    // Set before the start, because the realm takes its world from here when it is made.
    Journey::World = "Varnholt";
    OwnAllGarages();
    StartInGarage();
    for (const int number : {1, 2, 3})
    {
        // Holding Up for two seconds from each door must bring more than 20 km/h, which a bike
        // that is set down against a wall would not reach. The way back into the garage then
        // readies the next round.
        Play(Format("click Ride; click 'Garage {0}'; pass 0.3; shot exit{0}.png; click MapExitFromGarageWindow/Ride;"
                    "wait EnterGarage; hold Up 2; shot street{0}.png",
                    number));
        EXPECT_GT(OwnBike().SpeedKilometersPerHour(), 20);
        Play("tap G; click Return");
    }
}
}
