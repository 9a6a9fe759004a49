/*
 * Plays the ways to earn money listed in the Activities table and checks that the stored balance
 * grows once, by what the player was shown. A table row supplies the preparation, the steps that
 * earn, the server call to disturb and the sum or window to expect. A round runs Begin, then Earn,
 * then Shown, then ExpectAfterHalfAMinute, which compares with the balance that Begin noted. Shown
 * must come before the closing check, because that one clicks the reward window away. Pay takes
 * the rows through the server's answers, while PayOnAFrailDevice takes the first FrailCount rows
 * through a full disk, a second game and a queue of other rewards.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/City/ZeltGraph.h"
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"
#include "Journeys/Fixture/EditedGameData.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Events/EventSchedule.h"
#include "Shared/User/Diff.h"
#include "Shared/User/User.h"
#include "Support/FullDisk.h"
#include "Workshop/Script/RideVerbs.h"

#include <regex>

using namespace Game;

namespace
{
using LocalRealm::Fault;

// The single quotes belong to the value: Format puts the text behind a script word such as "wait",
// where a text with spaces has to stay one argument.
constexpr const char* OnItsWay = "'Your reward is on its way.'";
constexpr const char* Refusal = "'No reward this time. You have not earned that yet.'";
// Expected after the language changes while the refusal is on display, so a message that kept its
// English text would fail.
constexpr const char* KoreanRefusal = "'이번에는 보상이 없습니다. 아직 조건을 달성하지 못했습니다.'";

// Activity needs the name for its function pointer, and Pay in turn takes Activity as its
// parameter.
class Pay;

/// A way to earn money, in the Village.
struct Activity
{
    // Also ends the test's name through NameOf, so GoogleTest needs it unique in the table and
    // made of letters, digits or underscores.
    const char* Name;
    /// By which it is claimed.
    const char* Call;
    /// Lets the player earn it, also anew.
    void (*Prepare)(LocalRealm::PlayerState& player);
    // A plain function pointer, so a lambda in the table must not capture. It also lets a test
    // recognise a row by comparing with EarnDelivery.
    void (*Earn)(Pay& journey);
    /// 0 if its window tells.
    int Amount = 0;
    // The currency that StoredMoney is asked for. Coins from other sources are added to the
    // expected sum only if this is "soft".
    const char* Money = "soft";
    /// The row of a timed event. Its result is asked for until it comes, in a window of its own.
    int Event = 0;
    // The window that brings an event's result. Null means that the reward is paid without one,
    // and it selects the other branch of the server test.
    const char* Result = nullptr;
    /// Tells that the result is late.
    const char* Waiting = "'Waiting for the results'";

    // GoogleTest finds this by argument-dependent lookup and prints the name where it would
    // otherwise dump the bytes of the struct.
    friend void PrintTo(const Activity& activity, std::ostream* text) { *text << activity.Name; }
};

// The using declarations make Play and WaitUntil public, because the earning functions are free
// functions that get only a Pay reference.
class Pay : public Testing::Journey, public testing::WithParamInterface<Activity>
{
public:
    using Journey::Play;
    using Journey::WaitUntil;

    // GoogleTest sets the parameter before it constructs the fixture, so GetParam works here, and
    // the options are in place before the first Start. Rows without an event keep the default
    // content.
    Pay()
    {
        if (GetParam().Event == 0)
            return;
        Options.HasEvents = true;
        // The edited data stays in the member because Begin still reads its Content to find the
        // next start of the event.
        Options.ContentFolder = _gameData.emplace(Folder() + "/game data", ShortenEvents).Folder;
    }

    /// Events of 25 s, and a race on the track that leads from the Village to the Village for one lap.
    static void ShortenEvents(const std::string& file, std::string& text)
    {
        // The edit is called with the name of each file, and the others must pass unchanged.
        if (file != "events.json")
            return;
        // Replaces each match, so that a duration of 600, for example, becomes 25 for whichever
        // event it belongs to.
        text = std::regex_replace(text, std::regex(R"("Duration": \d+)"), R"("Duration": 25)");
        // The pattern contains a parenthesis followed by a quote, which would end a plain raw
        // string, hence the dashes in the delimiter. The group stops at a closing brace, so the
        // match stays within one object, and $1 puts the fields between track and laps back as
        // they were.
        text = std::regex_replace(text, std::regex(R"--("HarbourCircuit", ([^}]*)"Laps": 3)--"),
                                  R"--("Village", $1"Laps": 1)--");
    }

    static MissionServices& Missions() { return Services().Missions; }

    // Sets the bike 35 units behind the gate, facing the way the gate faces, so that holding Up
    // takes it straight through at speed.
    void PassGate()
    {
        constexpr float RunUp = 35;
        const Transform& gate = The<SpeedCheck>().GetTransform();
        OwnBike().ResetState(gate.Position() - gate.Forward() * RunUp, gate.Rotation());
        Play("press Up; pass 5; release Up");
    }

    // Asks for the target anew in each turn, since passing one checkpoint moves the arrow to the
    // next. It ends when the mission leaves the Taken state, and does nothing for one that is not
    // Taken yet, so callers let the mission start first.
    static void Deliver(DeliveryMission& mission)
    {
        while (mission.State().Value() == MissionStates::Taken)
            mission.PassCheckpoint(mission.GpsArrowTargetPosition());
    }

    // The label groups thousands by commas, so "1,800" becomes "1800" before it is parsed. The
    // reward window has to be open.
    static int SumInWindow()
    {
        const SceneObject& sums = *The<MissionRewardsWindow>().GetSceneObject().FindChild("Panel/Body/Total/Sums");
        return Text::ParseInt(Text::Replace(sums.FindBelow<Label>()->GetText(), ",", "")).value();
    }

    // Keeps what an earning function places in the city for as long as the fixture lives. It is
    // public because EarnPursuit adds to it from outside.
    DisposableGroup Placing;

protected:
    // Runs an "expect" and looks at its failure text, so an absent window yields false and does
    // not fail the test.
    bool IsShown(const std::string& name) { return FailureOf("expect " + name).empty(); }

    // Starts a round with the same player as before. The order matters: the old game quits, then
    // files, player and clock are changed, and only then does the new game start and read them.
    void Begin(bool hasLostPreferences = false, int secondsToTheEvent = 8)
    {
        if (!_isNew)
            Quit();
        // Both names are removed, so the next start finds neither the preferences nor the spare.
        for (const char* file : {"/preferences.json", "/preferences.spare.json"})
            if (hasLostPreferences)
                Files::Remove(Paths::UserData() + file);
        // The exchange yields true just once. At the first call there is no user id yet, so the
        // preparation is handed to Start through AlsoPrepare. Later calls edit the known player in
        // the realm.
        if (std::exchange(_isNew, false))
            AlsoPrepare = GetParam().Prepare;
        else
            Realm().Visit(_userId, GetParam().Prepare);
        // If the next event starts at second 1000 and 8 seconds are asked for, the clock is set to
        // 992. The search begins at the clock's present date, so a later round finds an event that
        // is still to come.
        if (_gameData)
            TheClock.SetDate(static_cast<double>(LocalRealm::NextEventStart(_gameData->Content, GetParam().Event,
                                                                            static_cast<int64_t>(TheClock.Date())) -
                                                 secondsToTheEvent));
        // The id and the balance can be read only once the game runs. Reading the balance in each
        // round keeps the pay of earlier rounds out of the comparison.
        Start({.Soft = 0});
        _userId = Client().User->UserId();
        _before = StoredMoney(GetParam().Money);
    }

    /// What is usual, or else what the window adds up to.
    int Shown()
    {
        // A row with a fixed sum, such as 100 for SpeedCheck, needs no window. With 0, as for
        // Delivery, the sum is read from the reward window, which must still be open.
        if (GetParam().Amount > 0)
            return GetParam().Amount;
        return SumInWindow();
    }

    /// Passes the time in which it is paid.
    void AwaitPay() { Play(GetParam().Result ? Format("wait {0} within 60", GetParam().Result) : "pass 5"); }

    /// `coins` came from elsewhere meanwhile.
    void ExpectAfterHalfAMinute(int pay, int coins = 0)
    {
        // Which of these windows is up depends on the activity and on the fault, so each is
        // clicked only if it is there.
        for (const char* window : {"AuthStatusWindow/Retry", "MissionRewardsWindow/Ok"})
            if (IsShown(window))
                Play(Format("click {0}", window));
        // That of a campaign has no close button, and yet the key takes the reward.
        if (IsShown("MissionRewardsWindow/Garage"))
            Play("tap Escape; wait no MissionRewardsWindow");
        // Leaves time for a claim that is sent again, so a reward that is counted twice shows up
        // in the balance.
        Play("pass 28");
        // Money is a plain character pointer, and comparing it with a literal directly would
        // compare addresses instead of text.
        const bool isInCoins = GetParam().Money == std::string_view("soft");
        // With pay 100 and 40 coins from elsewhere, "soft" must have risen by 140, but "hard" or
        // "like" by 100.
        EXPECT_EQ(StoredMoney(GetParam().Money) - _before, pay + (isInCoins ? coins : 0));
        TakeErrors();
    }

private:
    // Empty for rows without an event, which is also how Begin knows that it need not move the
    // clock.
    std::optional<Testing::EditedGameData> _gameData;
    bool _isNew = true;
    // Filled by the first Begin and used by the later ones to visit the same player.
    std::string _userId;
    int _before = 0;
};

// Declared ahead because the test below compares a row's Earn with it.
void EarnDelivery(Pay& journey);

/// In the brief run one activity meets each answer, and the others the worst.
TEST_P(Pay, SoakIsTrueWhateverTheServerAnswers)
{
    // The order counts, since a shorter run takes answers from the front: with a count of 1 only
    // the lost answer is met. An empty optional stands for a server that answers normally.
    const std::pair<const char*, std::optional<Fault>> answers[] = {
        {"lost", Fault{.What = Fault::Kind::Drop}},
        {"late", Fault{.What = Fault::Kind::Delay, .Seconds = 12}},
        {"refused", Fault{.What = Fault::Kind::Refuse, .Text = "ERR_NOT_EARNED"}},
        {"answered", std::nullopt}};
    const size_t count = GetParam().Earn == EarnDelivery ? std::size(answers) : SoakOr(4, 1);
    // Each pair is copied, because the call's name is filled in below and the table is const.
    for (auto [answer, fault] : std::span(answers).first(count))
    {
        Begin();
        if (fault)
        {
            // Added after Begin, and for this row's claim only, so starting the game is not
            // disturbed.
            fault->CallName = GetParam().Call;
            Realm().Meta().AddFault(*fault);
        }
        GetParam().Earn(*this);
        if (const char* result = GetParam().Result)
        {
            // Only a lost or late answer has to show the waiting text first. After a refusal the
            // test goes straight to the result.
            if (fault && fault->What != Fault::Kind::Refuse)
                Play(Format("wait {0} within 60", GetParam().Waiting));
            Play(Format("wait {0} within 60; pass 1; shot {1}.png; click {0}/Ok", result, answer));
            // The full amount is expected here even after a refusal, unlike for the activities
            // without a result window.
            ExpectAfterHalfAMinute(GetParam().Amount);
            continue;
        }
        const bool isRefused = fault && fault->What == Fault::Kind::Refuse;
        if (isRefused)
        {
            Play(Format("wait {0}; expect no CoinsFlyImageEffectWindow", Refusal));
            Client().LocalizationSystem->ChangeLanguage("ko-KR");
            Play(Format("expect {0}; expect no {1}; shot {2}-ko.png", KoreanRefusal, Refusal, answer));
            Client().LocalizationSystem->ChangeLanguage("en-US");
        }
        else
            Play(Format(fault ? "wait {0}" : "pass 1.5; wait no {0} within 3", OnItsWay));
        Play(Format("shot {0}.png", answer));
        // Shown is not asked after a refusal, since it would return the table's sum although
        // nothing is to be paid.
        const int pay = isRefused ? 0 : Shown();
        EXPECT_EQ(pay > 0, !isRefused);
        ExpectAfterHalfAMinute(pay);
    }
}

// A suite of its own, so that it can be instantiated with fewer rows than Pay while it shares the
// whole fixture.
class PayOnAFrailDevice : public Pay
{
};

TEST_P(PayOnAFrailDevice, SoakCountsOnceWhateverTheDeviceLoses)
{
    Begin();
    GetParam().Earn(*this);
    AwaitPay();
    ExpectAfterHalfAMinute(Shown());

    Begin(/*hasLostPreferences*/ true);
    // The answer is held back for 3 seconds and only 1 passes before the sum is read, so for a
    // claim sent as Earn ends it arrives within AwaitPay, while the disk is full.
    Realm().Meta().AddFault({.What = Fault::Kind::Delay, .CallName = GetParam().Call, .Seconds = 3});
    GetParam().Earn(*this);
    Play("pass 1");
    const int pay = Shown();
    {
        // The disk is full only within this block, so the start after the kill can write again.
        const Testing::FullDisk full;
        AwaitPay();
    }
    Kill();
    TakeErrors();
    // Start and not Begin: the balance noted before the earning must stay the one to compare with,
    // and the player must not be prepared anew.
    Start();
    Play("pass 3; expect no 'Your reward has arrived.'");
    ExpectAfterHalfAMinute(pay);
}

// Makes a delivery of 50 units and starts it at once. The id comes from the frame count, so two
// taken in different frames differ. It relies on static access alone, so it also runs inside a
// second game through Ask.
std::shared_ptr<DeliveryMission> TakeDelivery()
{
    const Vector3 start = Pay::Services().Scene.Start->Position();
    const auto mission = std::make_shared<DeliveryMission>(
        DeliveryTerms{.Id = Format("offer at {0}", Time::FrameCount()),
                      .StartPointData = {MissionPointType::Start, start},
                      .EndPointsData = {{MissionPointType::Finish, start + Vector3::Right * 50}},
                      .PackageType = DeliveryMissionPackageTypes::Box,
                      .LifeTime = 600,
                      .Reward = 100});
    DeliveryMissionsSystem& deliveries = Pay::Missions().Deliveries;
    deliveries.AddCustomMission(mission, deliveries.DistrictIdAt(start));
    deliveries.ForceMissionStart(mission);
    return mission;
}

void EarnDelivery(Pay& journey)
{
    // Half a second lies between taking and delivering, since Deliver acts only on a mission that
    // is Taken.
    const auto mission = TakeDelivery();
    journey.Play("pass 0.5");
    Pay::Deliver(*mission);
}

TEST_P(PayOnAFrailDevice, SoakCountsBesideASecondGameOnTheFolder)
{
    Begin();
    // By its name it has the data folder of this one, and so the same player.
    Testing::SecondGame other({.Name = "user",
                               .AuthUrl = Realm().AuthUrl(),
                               .World = World,
                               .Folder = Folder(),
                               .PictureFolder = PictureFolder(),
                               .Network = TheClock.Network(),
                               .Date = TheClock.Date(),
                               .Seed = 2});
    other.Play("skip garage");
    // Each Ask runs in the other game and hands back a plain value. The mission is therefore
    // looked up there again instead of being carried over from the first call.
    const auto deliverThere = [&other] {
        other.Ask([] { return TakeDelivery()->ID(); });
        other.Play("pass 0.5");
        other.Ask([] {
            Pay::Deliver(dynamic_cast<DeliveryMission&>(*Pay::Missions().Deliveries.Mission()));
            return true;
        });
        other.Play("wait MissionRewardsWindow; pass 1");
        const int pay = other.Ask([] { return Pay::SumInWindow(); });
        other.Play("click MissionRewardsWindow/Ok; wait no MissionRewardsWindow");
        return pay;
    };
    // One delivery there comes before this game's claim and one after it, so the two games' claims
    // alternate on the same player.
    const int before = deliverThere();
    GetParam().Earn(*this);
    Play("pass 1");
    const int pay = Shown();
    AwaitPay();
    const int after = deliverThere();
    EXPECT_GT(after, 0);
    // If each of the three brings 100, "soft" must have risen by 300. For a row in another
    // currency only its own pay counts.
    ExpectAfterHalfAMinute(pay, before + after);
}

TEST_P(PayOnAFrailDevice, SoakCountsWhileNineOthersWait)
{
    // The event is 30 seconds off instead of 8, because nine deliveries are played before it.
    Begin(/*hasLostPreferences*/ false, /*secondsToTheEvent*/ 30);
    constexpr int Silences = 5;
    for (int i = 0; i < Silences; ++i)
        Realm().Meta().AddFault({.What = Fault::Kind::Drop, .CallName = "mission_complete"});
    int waiting = 0;
    for (int i = 0; i < 9; ++i)
    {
        EarnDelivery(*this);
        Play("wait MissionRewardsWindow; pass 0.5");
        // Adds up what the nine windows promise, which is the amount the balance has to catch up
        // with at the end.
        waiting += SumInWindow();
        Play("click MissionRewardsWindow/Ok; wait no MissionRewardsWindow");
    }
    // None of the nine rewards may have reached the stored balance yet, otherwise nothing would be
    // waiting when the row's own claim joins them.
    EXPECT_EQ(StoredMoney("soft"), 0);
    GetParam().Earn(*this);
    Play("pass 1");
    const int pay = Shown();
    AwaitPay();
    Play("pass 60");
    ExpectAfterHalfAMinute(pay, waiting);
}

// The pursuit lasts only 2 seconds, so it is won without riding after the target. It is started by
// its id, which works only once it is among the offers, hence the wait.
void EarnPursuit(Pay& journey)
{
    const std::string id = ServerFollowMissionSystem::TutorialMissionId;
    const Vector3 start = Pay::Services().Scene.Start->Position();
    Pay::Missions()
        .FollowTutorial->GenerateNewMission("", {start + Vector3::Right * 20, 3}, 2, 100, FollowMissionTargetType::Car)
        .AddTo(journey.Placing);
    ClientFollowMissionSystem& pursuits = Pay::Missions().Pursuits;
    journey.WaitUntil("it is offered",
                      [&] { return std::ranges::count(pursuits.AvailableMissions(), id, &FollowMission::ID) > 0; });
    pursuits.ForceMissionStart(id);
    journey.Play("wait MissionRewardsWindow");
}

void EarnCampaign(Pay& journey)
{
    Pay::Missions().Campaign.StartTutorialMission([] {}, [] {});
    journey.Play("wait AcceptMissionWindow within 30; click Accept; wait no AcceptMissionWindow; pass 1");
    const auto mission = Pay::Missions().CampaignDeliveries->Mission();
    // The cast to a reference throws if the campaign's mission is not a delivery, so the test
    // stops here and does not go on with a wrong type.
    Pay::Deliver(dynamic_cast<DeliveryMission&>(*mission));
}

void EarnFastTrack(Pay& journey)
{
    FastTrackMissionsSystem& tracks = Pay::Missions().FastTracks;
    tracks.StartMission("oldtown_alleys");
    // Sets the rider on one point of the route after the other and gives the game 0.3 seconds at
    // each to notice.
    for (const Vector3 gate : tracks.GetMissionSceneContent("oldtown_alleys")->Route())
        journey.Play("put at " + At(gate) + "; pass 0.3");
}

void EarnBikeDelivery(Pay& journey)
{
    const auto dealer = GetBikeDeliveryMissionPoint(*Pay::Client().User, *Pay::Client().Content, Pay::The<ZeltGraph>());
    Pay::Missions().BikeDeliveries.TryStartMission(*dealer);
    journey.Play("pass 1.5; put at Dealer/Finish; wait MissionRewardsWindow");
}

/// More than any other rider has.
void Score(Pay& journey, const IMissionsSystem& events)
{
    constexpr int Points = 5000;
    // Looks the session up at each call, since it is null until the event's mission exists. The
    // null check stands first, so the standings are asked only of a real session.
    const auto session = [&events] { return std::dynamic_pointer_cast<EventSession>(events.Mission()); };
    journey.WaitUntil("the event runs", [&] { return session() && !session()->Standings().empty(); });
    session()->SetOwnScore(Points);
    session()->ReportScore(Points);
}

void EarnMastery(Pay& journey)
{
    Score(journey, *Pay::Services().Events.Mastery);
}

void EarnTournament(Pay& journey)
{
    Score(journey, Pay::Services().Events.Tournaments[0]);
}

void EarnMassDelivery(Pay& journey)
{
    journey.Play("put at MassDeliveryStart");
    Score(journey, *Pay::Services().Events.MassDelivery);
}

// The five jumps are one lap: over the line, through the three gates in order and over the line
// again. That finishes the race because ShortenEvents has cut it to a single lap.
void RaceByShortCuts(Pay& journey)
{
    journey.Play("wait Race/Ride within 40; pass 30");
    for (const char* gate : {"Line", "Gate1", "Gate2", "Gate3", "Line"})
        journey.Play(Format("put at Gates/{0}; pass 0.5", gate));
}

void EarnTrackRace(Pay& journey)
{
    // This race waits for a loading screen to come and go before the gates are used, which the
    // city race does not.
    journey.Play("put at Races/TrackRace; wait LoadingScreen; wait no LoadingScreen");
    RaceByShortCuts(journey);
}

void EarnCityRace(Pay& journey)
{
    journey.Play("put at Races/CityRace");
    RaceByShortCuts(journey);
}

void EarnStuntCheck(Pay& journey)
{
    journey.Play(
        "put at StuntJump/Approach; wait StuntCheckSequenceWindow; tap Enter; wait no StuntCheckSequenceWindow");
    // One trick in the first jump and two in the second, with the rider put back at the approach
    // in between.
    journey.Jump({"StuntTwo"});
    journey.Play("put at StuntJump/Approach");
    journey.Jump({"StuntThree", "StuntOne"});
}

constexpr auto Nothing = [](LocalRealm::PlayerState&) {};

// Delivery has to stay first, as it is the row that a FrailCount of 1 selects. The last two rows
// play the same race but disturb different calls, one for the rewards and one for the completion.
const Activity Activities[] = {
    {"Delivery", "mission_complete", Nothing, EarnDelivery},
    {"Pursuit", "follow_mission_add_reward", Nothing, EarnPursuit},
    {"StuntMission", "completeStuntMission",
     [](LocalRealm::PlayerState& player) {
         const StuntMissionDTO show{"village_square", "STATE_AVAILABLE", 3, 0, 120, 0, "sport", "legs"};
         player.Edit(&Diff::stuntMissions) = {player.Now(), std::vector{show}};
     },
     [](Pay& journey) {
         Pay::Missions().StuntMissions.StartMission("village_square");
         journey.Play("wait MissionRewardsWindow");
     },
     120},
    {"Campaign", "campaign_mission_complete",
     [](LocalRealm::PlayerState& player) { player.Edit(&Diff::campaign) = {}; }, EarnCampaign},
    {"FastTrack", "fast_track_mission_finish",
     [](LocalRealm::PlayerState& player) { player.Edit(&Diff::fastTrackMissions).missions = {{{"oldtown_alleys"}}}; },
     EarnFastTrack},
    {"BikeDelivery", "bike_delivery_mission_finish",
     [](LocalRealm::PlayerState& player) {
         // Both times count from the player's present, 300 and 600 seconds on, so the offer is
         // still open when the journey plays it.
         player.Edit(&Diff::bikeDeliveryMissions) = {"oldtown_dealer", false, player.Now() + 300, player.Now() + 600};
     },
     EarnBikeDelivery},
    {"SpeedCheck", "speed_check_take", [](LocalRealm::PlayerState& player) { player.Edit(&Diff::speedChecks) = {}; },
     [](Pay& journey) { journey.PassGate(); }, 100},
    {"JumpCheck", "jump_check_area_complete",
     [](LocalRealm::PlayerState& player) { player.Edit(&Diff::jumpChecks) = {}; },
     [](Pay& journey) {
         journey.Play("put at HoopJump/Approach");
         journey.Jump();
     },
     100},
    {"StuntCheck", "stunt_check_sequence_complete",
     [](LocalRealm::PlayerState& player) {
         player.Edit(&Diff::stuntChecks).inProgressStuntChecks = {
             {{.code = "oldtown_square", .completedSequenceOrder = 2}}};
     },
     EarnStuntCheck, 3, "hard"},
    {"Collectable", "collectable_repeatable_take",
     [](LocalRealm::PlayerState& player) { player.Edit(&Diff::collectables) = {}; },
     [](Pay& journey) { journey.Play("put at CoinSpot"); }, 5},
    {"DailyTask", "daily_take_reward",
     [](LocalRealm::PlayerState& player) {
         // The points are there from the start, because the journey only opens the window and
         // takes the reward.
         player.Edit(&Diff::dailyTasks) = {player.NextDayStart(), DailyProgressDTO{.dailyPoints = 50}};
     },
     [](Pay& journey) {
         journey.Play("tap DailyTasks; wait DailyTaskWindow; click 'Take'; click ReceivedRewardWindow/Take");
     },
     300},
    {"DistrictReward", "district_get_goal_reward",
     [](LocalRealm::PlayerState& player) {
         DistrictsDiff::District harbour{.id = 2};
         // The goals are already completed, so the journey has only to collect.
         for (const int goal : {201, 202, 203, 204})
             harbour.goals.push_back({.id = goal, .completed = true});
         player.Edit(&Diff::districts) = {.progress = {{harbour}}};
     },
     [](Pay& journey) {
         journey.Play("tap DistrictGoals; wait DistrictProgressWindow; click 'Take'; click ReceivedRewardWindow/Take");
     },
     1500},
    {"Mastery", "mastery_event_rewards", Nothing, EarnMastery, 30, "like", 3, "MasteryEventCompletePopupView"},
    {"Tournament", "tournament_event_rewards", Nothing, EarnTournament, 500, "soft", 1, "TournamentEventCompletePopup"},
    {"MassDelivery", "delivery_event_rewards", Nothing, EarnMassDelivery, 960, "soft", 5,
     "EventMassDeliveryResultPopup", "EventResultsDue"},
    {"CityRace", "race_city_event_rewards", Nothing, EarnCityRace, 1200, "soft", 2, "EventRaceResultPopup"},
    {"TrackRace", "race_track_event_rewards", Nothing, EarnTrackRace, 1800, "soft", 6, "EventRaceResultPopup"},
    {"TrackRaceLine", "race_track_event_complete", Nothing, EarnTrackRace, 1800, "soft", 6, "EventRaceResultPopup"}};

constexpr auto NameOf = [](const auto& activity) { return std::string(activity.param.Name); };
INSTANTIATE_TEST_SUITE_P(Table, Pay, testing::ValuesIn(Activities), NameOf);

/// In the brief run the first stands for the others.
const size_t FrailCount = Testing::Journey::SoakOr(std::size(Activities), 1);
// The range ends before Activities + FrailCount, so a count of 1 leaves just the first row.
INSTANTIATE_TEST_SUITE_P(Table, PayOnAFrailDevice, testing::ValuesIn(Activities, Activities + FrailCount), NameOf);
}
