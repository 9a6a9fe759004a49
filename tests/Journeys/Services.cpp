/*
 * Plays the game together with the services around it: analytics, adverts, consent and linked
 * accounts. A helper turns a running task into its result by letting the game go on until the task
 * is done, and signing in and the adverts are built on such tasks. Reported events are looked up
 * while the game runs, or read from the analytics file after Quit. The server's faults and the
 * adverts' answers are set before the step that is to meet them.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "MetaNetwork/NakamaClient.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/IAdvertSystem.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
struct Services : Testing::Journey
{
    // Takes the task by reference, so a temporary such as the one from ShowAdvert() lives until
    // its result has been handed out.
    template <class T>
    T Finish(const Task<T>& task)
    {
        WaitUntil("a task has ended", [&] { return task.IsDone(); });
        return task.Result();
    }

    // Inside this fixture the name Services means the struct itself, so the game's services are
    // reached through WorldEntryPoint.
    static AuthSystem& Auth() { return *The<WorldEntryPoint>().Services().Session.AuthSystem; }

    /// As a result window offers to double a reward of 200.
    Task<bool> ShowAdvert()
    {
        UserVideoAdsController& adverts = Client().User->VideoAdsController();
        WaitUntil("an advert is ready", [&] { return adverts.GetAdvertState() == AdvertState::Ready; });
        // Hands the task back unfinished, so that a test can act while the advert is on the
        // screen.
        return FirstValue(adverts.ShowMissionAdvert("soft", 200, "journey"));
    }

    void SignIn(AuthCode code)
    {
        const auto login = Auth().Login(code, false);
        // Gives a login that needs no question time to end; otherwise the check below could go for
        // a button that does not come.
        Play("pass 1");
        // Who is signed in already is not asked.
        if (!login.IsDone())
            Play("click 'Sign in'");
        ASSERT_TRUE(Finish(login));
    }

    static std::string AnalyticsFile() { return Files::Read(Paths::UserData() + "/analytics.jsonl").value(); }

    // Returns the parameters of the matching lines in file order, and an empty list when there are
    // none, so the size has to be checked before [0] is taken. Trim drops the last line break,
    // which would leave an empty line to parse.
    static std::vector<Json> InTheFile(const std::string& event)
    {
        std::vector<Json> found;
        for (const std::string& line : Text::Split(Text::Trim(AnalyticsFile()), '\n'))
            if (const Json entry = Json::Parse(line); entry["event"] == event)
                found.push_back(entry["parameters"]);
        return found;
    }
};

TEST_F(Services, ARideLeavesItsEventsInTheFile)
{
    Start({.Soft = 50000});
    Play("hold Up 6; tap ResetBike; pass 5");
    // One frame's unscaled length gives the expected average: a delta of 0.02 makes 50.
    const double frameRate = 1 / Time::UnscaledDelta();
    Finish(Client().User->Bikes().BuyBike(2, {"garage", "bike"}));
    EXPECT_THAT(LocalServices::Instance().Notifications.Scheduled(),
                Contains(Pair(1, Field(&LocalNotification::Title, "A new day"))));
    Quit();

    EXPECT_THAT(InTheFile("level_start"), ElementsAre(Says(R"({"moto_name": "courier", "soft_balance": 50000})")));
    EXPECT_THAT(InTheFile("scene_performance"), AllOf(SizeIs(2), Each(Says(R"({"map_opened": false})"))));
    EXPECT_THAT(InTheFile("respawn"), SizeIs(1));
    ASSERT_THAT(InTheFile("soft_currency"), SizeIs(1));
    // The event's value is the change, so a purchase makes it negative: with 50000 before and
    // 45000 left it is -5000.
    EXPECT_EQ(InTheFile("soft_currency")[0]["value"].AsInteger(), StoredMoney("soft") - 50000);
    ASSERT_THAT(InTheFile("level_finish"), ElementsAre(Says(R"({"finish_type": "leave"})")));
    EXPECT_NEAR(InTheFile("level_finish")[0]["avg_fps"].AsNumber(), frameRate, 0.1);
    EXPECT_NE(InTheFile("level_finish")[0]["x"].ToText(), InTheFile("level_start")[0]["x"].ToText());
}

TEST_F(Services, ACrashIsReportedWithItsReason)
{
    Start();
    Play("pass 1");
    OwnBike().CrushBike();
    Play("tap ResetBike; pass 3");
    // Lifted by 20, the bike is still in the air 0.2 later, so this crash is reported as one in a
    // jump.
    OwnBike().ResetState(OwnBike().Rigidbody().Position() + Vector3::Up * 20, {});
    Play("pass 0.2");
    OwnBike().CrushBike();
    EXPECT_THAT(Testing::ReportedEvents("dismount"),
                ElementsAre(Says(R"({"reason": "building"})"), Says(R"({"reason": "jump"})")));
}

TEST_F(Services, AWatchedAdvertPaysOnceAndOneThatFailsNothing)
{
    Start({.Soft = 1000});
    // Rides away from the start, so that being put back there on leaving the room would show in
    // the distance below.
    Play("hold Up 2; hold Down 0.5; pass 5");
    const Vector3 place = OwnBike().Rigidbody().Position();
    LocalServices::Instance().Adverts.CanShow = false;
    EXPECT_FALSE(Finish(ShowAdvert()));
    EXPECT_EQ(StoredMoney("soft"), 1000);

    LocalServices::Instance().Adverts.CanShow = true;
    const Task<bool> isPaid = ShowAdvert();
    Play("wait AdvertCardWindow; pass 2; shot advert.png; tap Escape; pass 2; expect AdvertCardWindow");
    EXPECT_EQ(StoredMoney("soft"), 1000);
    // So the word that it was watched is lost first, and then comes twice.
    for (const auto fault : {LocalRealm::Fault::Kind::Drop, LocalRealm::Fault::Kind::CutSocket})
        Realm().Meta().AddFault({.What = fault, .CallName = "video_ad_reward"});
    EXPECT_TRUE(Finish(isPaid));

    Play("wait no AdvertCardWindow; pass 5");
    // 1000 and one reward of 200; paid for both deliveries it would be 1400.
    EXPECT_EQ(StoredMoney("soft"), 1200);
    EXPECT_EQ(Client().User->Money().GetAmount("soft"), 1200);
    EXPECT_TRUE(Client().RealtimeClient->IsInRoom());
    EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), place), 3) << "leaving the room moves nobody";
    EXPECT_THAT(Testing::ReportedEvents("video_ads_watch"),
                ElementsAre(Says(R"({"result": "cancelled"})"), Says(R"({"result": "watched"})")));
}

TEST_F(Services, WhereTheLawAsksForConsentNoAdvertIsLoadedBeforeIt)
{
    Launch();
    LocalAdvertService& adverts = LocalServices::Instance().Adverts;
    adverts.Consent = ConsentState::Applies;
    Play("wait TermsOfUseWindow; pass 3");
    EXPECT_THAT(adverts.Requests(), SizeIs(1));
    Play("click Accept; wait no LoadingScreen; pass 2");
    // One request was there before Accept, so index 1 is the first one after it.
    EXPECT_EQ(adverts.Requests().at(1), Json::List({"SetConsent", true}));
    EXPECT_TRUE(Client().AdvertSystem->IsAdvertReady());
}

TEST_F(Services, RestoringALinkedAccountRestartsAsItsPlayerAndLosesNeither)
{
    const auto link = [&](AuthCode code) {
        SignIn(code);
        ASSERT_TRUE(Finish(Auth().CheckSocialLink(code)).IsFree());
        ASSERT_TRUE(Finish(Auth().CreateSocialLink(code, false)));
    };
    const auto restore = [&](AuthCode code, const std::string& owner, int soft) {
        SignIn(code);
        const CheckResponse check = Finish(Auth().CheckSocialLink(code));
        // The two balances must differ, or the money compared after the restart would not tell
        // which player came back.
        EXPECT_THAT(check.Local, Optional(FieldsAre(Client().User->UserId(), _, Ne(soft))));
        EXPECT_THAT(check.Remote, Optional(FieldsAre(owner, _, soft)));
        ASSERT_TRUE(Finish(Auth().RestoreSocialLink(code)));
        Auth().RestartGame(false);
        Play("wait LoadingScreen; wait no LoadingScreen");
        EXPECT_EQ(Client().User->UserId(), owner);
        EXPECT_EQ(Client().User->Money().GetAmount("soft"), soft);
    };

    Start({.Soft = 7000});
    const std::string veteran = Client().User->UserId();
    link(AuthCode::Facebook);

    // The next Start begins as another player, while the first one stays reachable through the
    // link.
    DeviceIdProvider::StartNewGame();
    Start();
    const std::string newcomer = Client().User->UserId();
    const int newcomersMoney = Client().User->Money().GetAmount("soft");
    link(AuthCode::Platform);

    restore(AuthCode::Facebook, veteran, 7000);
    restore(AuthCode::Platform, newcomer, newcomersMoney);

    // Collected before Quit, because most of them are read from the running client.
    const std::string secrets[] = {Device::SocialNetwork().Token(), Device::StoreSignIn().Token(),
                                   DeviceIdProvider().DeviceId, Client().NakamaClient->Session()->Token,
                                   Client().Content->VideoAdSettings->PlatformKey};
    Quit();
    // Both sides are made lower case, so a secret written in capitals is found as well.
    const std::string written = Text::ToLower(AnalyticsFile() + Text::Join(LoggedLines(), "\n"));
    for (const std::string& secret : secrets)
        EXPECT_EQ(written.find(Text::ToLower(secret)), written.npos) << secret;
}
}
