/*
 * Runs the linking of store accounts against a local realm, from the silent sign-in to taking over
 * and removing a link. The sign-in service hands out a fixed token, the auth system passes it to
 * the realm, and the tests compare the links the system reports with what the realm knows. The
 * fixture also counts the link calls that reach the realm, which shows when none should have been
 * made.
 */
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/AuthSystem/AuthSystem.h"
#include "Engine/Device/LocalServices.h"
#include "Engine/Scene/SceneObject.h"
#include "Shared/User/Parts/UserSocial.h"
#include "Shared/UserTest.h"

using namespace Game;
using namespace testing;
using enum AuthCode;

namespace
{
struct SocialLinkTest : Testing::UserTest
{
    SocialLinkTest()
    {
        Store.AccountToken = "my-store-token";
        Store.CanSignInSilently = true;
        // Counts each call whose name ends in SocialLink, so creating and removing a link both add
        // to it.
        TheRealm->Meta().WatchCalls(
            [this](const std::string& name, const std::string&) { LinkCalls += name.ends_with("SocialLink"); });
    }
    // The realm belongs to the base class and would outlive the counter that its watcher writes
    // to, so it has to go first.
    ~SocialLinkTest() override { TheRealm.reset(); }

    /// Lets the time pass in which what has failed is asked again.
    static auto AwaitRetries(const auto& task)
    {
        EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }, FrameSeconds));
        return task.Result();
    }

    std::vector<AuthCode> Linked() const
    {
        std::vector<AuthCode> codes;
        for (const auto& [code, isLinked] : Auth.SocialNetworks())
            if (isLinked)
                codes.push_back(code);
        return codes;
    }

    std::atomic<int> LinkCalls = 0;
    int Restarts = 0;
    LocalStoreSignInService& Store = LocalServices::Instance().StoreSignIn;
    ReactiveCommand<> ContentChanged;
    AuthStatusWindow& Window = SceneObject::Create("Status").AddComponent<AuthStatusWindow>();
    AuthServerController Server{ThePlayer->Client->Server(), "the-first-device", *GameData, Me()};
    // Declared last, because it is built from the members above and has to be destroyed before
    // them.
    AuthSystem Auth{Server, {ContentChanged, &Window, [this](bool) { ++Restarts; }}};
};

TEST_F(SocialLinkTest, ASilentSignInLinksAFreeAccountOnce)
{
    Await(Auth.TrySilentAuth());
    EXPECT_THAT(Linked(), ElementsAre(GooglePlay));
    // The account is linked by now, so this sign-in must not send a second link call.
    Await(Auth.TrySilentAuth());
    EXPECT_EQ(LinkCalls, 1);
    EXPECT_FALSE(Await(Auth.Login(Facebook, true)));
    EXPECT_FALSE(Await(Auth.Login(GameCenter, false)));
}

TEST_F(SocialLinkTest, OnlyTheServersNotFoundMeansThatALinkIsFree)
{
    // The 404 here is a web page and not the server's own answer. Taking it for "no such account"
    // would link a token that may belong to someone else.
    const HttpServer::Handler failures[] = {
        [](const HttpExchange& request) { request.Reply(503, ""); },
        [](const HttpExchange& request) { request.Reply(404, "<h1>No such page</h1>"); },
        [](const HttpExchange& request) { request.Reply(401, R"({"code": 16, "message": "Bad token"})"); },
    };
    for (const HttpServer::Handler& failure : failures)
    {
        TheRealm->Http().Route("/v2/account/authenticate/google", failure);
        AwaitRetries(Auth.TrySilentAuth());
        EXPECT_FALSE(AwaitRetries(Auth.CheckSocialLink(Platform)).Success);
    }
    EXPECT_EQ(LinkCalls, 0);

    // With no realm at all the outcome must be the same: a failure, and not a free link.
    TheRealm.reset();
    EXPECT_FALSE(AwaitRetries(Auth.CheckSocialLink(Platform)).Success);
    EXPECT_FALSE(AwaitRetries(Auth.UpdateModel()));
}

TEST_F(SocialLinkTest, ALinkThatAnotherAccountHasCanBeTakenOver)
{
    const auto other = Join("the-second-device");
    Await(other->State->Social().CreateSocialLink("GooglePlay", "my-store-token", false));
    Await(Auth.TrySilentAuth());
    EXPECT_EQ(Await(Auth.CheckSocialLink(Platform)).Remote.value().UserId, other->State->UserId());

    // Without force the link stays with the other account. Only the rebind below moves it, after
    // which the same token leads to this user.
    EXPECT_FALSE(Await(Auth.CreateSocialLink(Platform, false)));
    EXPECT_THAT(Linked(), IsEmpty());
    EXPECT_TRUE(Await(Auth.RebindSocialLink(Platform)));
    EXPECT_THAT(Linked(), ElementsAre(GooglePlay));
    EXPECT_EQ(Await(Auth.CheckSocialLink(Platform)).Remote.value().UserId, Me().UserId());
}

TEST_F(SocialLinkTest, AnUnlinkSignsOutInAnyCaseButSucceedsOnlyIfTheServerDoesIt)
{
    Await(Auth.TrySilentAuth());
    // The refusal applies to one call: the second removal goes through.
    TheRealm->Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "removeSocialLink"});
    EXPECT_FALSE(Await(Auth.RemoveSocialLink(Platform)));
    // The store's token is gone although the server kept the link, so the two can differ after a
    // failure.
    EXPECT_THAT(Store.Token(), IsEmpty());
    EXPECT_THAT(Linked(), ElementsAre(GooglePlay));

    // Signs in again, since the failed attempt has signed the store out.
    Await(Auth.Login(Platform, false));
    EXPECT_TRUE(Await(Auth.RemoveSocialLink(Platform)));
    EXPECT_THAT(Linked(), IsEmpty());
}

TEST_F(SocialLinkTest, AGameCenterTokenIsAnIdentityAndABrokenOneIsNotLogged)
{
    const AuthDataBinder binder = Server.CreateBindHandler(GameCenter);
    EXPECT_TRUE(Await(binder.Link(R"({"playerID": "7", "signature": "signed"})", false)));
    EXPECT_EQ(Await(binder.GetUserSession(R"({"playerID": "7", "signature": "signed"})")).value().UserId,
              Me().UserId());
    // The same player with another signature gets no session, so the id alone proves nothing.
    EXPECT_FALSE(Await(binder.GetUserSession(R"({"playerID": "7", "signature": "forged"})")));

    // Valid JSON but not an object, so reading it fails, and the log line must not quote it.
    EXPECT_FALSE(Await(binder.Link(R"("secret")", false)));
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("[AuthSystem][IosDataBinder]"), Not(HasSubstr("secret")))));
}

TEST_F(SocialLinkTest, ChangedGameDataOffersARestartUntilTheSystemEnds)
{
    ContentChanged.Execute();
    Window.Press();
    EXPECT_EQ(Restarts, 1);
    Auth.Dispose();
    // After Dispose the event must find no listener that would open the window again.
    ContentChanged.Execute();
    EXPECT_FALSE(Window.IsShown());
}
}
