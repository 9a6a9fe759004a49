#include "Client/City/CitySpots.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/AtSpeed.h"
#include "Journeys/Fixture/Journey.h"
#include "MetaNetwork/NakamaClient.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;

namespace
{
constexpr int FastestBike = 6;

class LostLink : public Testing::Journey
{
protected:
    /// A realm that can be stopped and started anew.
    LostLink()
    {
        Options.DatabasePath = Folder() + "/realm.sqlite";
        for (int* port : {&Options.Port, &Options.Rooms.RealtimePort, &Options.Rooms.WWWPort})
            *port = TheClock.NewPort();
    }

    void RefuseNext(const char* request)
    {
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Fail, .CallName = request});
    }

    void AwaitLink()
    {
        WaitUntil("the link is back", [] { return Client().NakamaClient->IsReady(); });
    }

    /// How often the status window has come up since.
    std::shared_ptr<int> CountWindows()
    {
        const auto count = std::make_shared<int>(0);
        _counting = The<AuthStatusWindow>().Shown().Subscribe([count] { ++*count; });
        return count;
    }

private:
    DisposableSlot _counting;
};

TEST_F(LostLink, IsNotFeltAtFullSpeedWhileTheServerIsStoppedAndStartedAnew)
{
    constexpr float MetersPerSecond = 1 / 3.6f;
    World = "Varnholt";
    Start({.Bikes = {FastestBike}});
    const std::shared_ptr<int> windows = CountWindows();
    const CityPose start = The<CitySpots>().OnStreet("Quay1", 0).value();
    for (const float seconds : {0.3f, 2.0f, 5.0f})
    {
        SCOPED_TRACE(seconds);
        OwnBike().ResetState(start.Position + Vector3::Back * 4 + Vector3::Up * 0.3f, start.Rotation());
        Play("pass 2");
        Testing::SetSpeed(OwnBike(), 150 * MetersPerSecond);
        Play("press Up; pass 0.1");
        float slowest = 1000;
        DisposableSlot watching;
        watching = OwnBike().OnPhysicsUpdated().Subscribe(
            [&] { slowest = std::min(slowest, OwnBike().Rigidbody().Velocity().Length()); });
        TheRealm.reset();
        Play(Format("pass {0}", seconds));
        Realm();
        AwaitLink();
        Play("pass 0.5");
        watching.Clear();
        Play("release Up");
        EXPECT_GT(slowest, 100 * MetersPerSecond);
    }
    EXPECT_EQ(*windows, 0);
    WaitUntil("the room is joined again", [] { return Client().RealtimeClient->IsInRoom(); });
    TakeErrors();
}

TEST_F(LostLink, WhileTheServerStaysAwayTheWindowComesAndGoes)
{
    Start();
    TheRealm.reset();
    Play("wait AuthStatusWindow within 20; shot lost.png");
    for (int time = 0; time < 3; ++time)
        Play("wait no AuthStatusWindow; hold Up 0.1; wait AuthStatusWindow");
    Realm();
    AwaitLink();
    Play("wait no AuthStatusWindow; pass 10; expect no AuthStatusWindow");
    TakeErrors();
}

TEST_F(LostLink, ARequestThatIsRefusedOnceCostsThePlayerNothing)
{
    const char* const openProfile = "tap Escape; click Panel/Profile; ";
    RefuseNext("/v2/storage");
    Start();
    Play("expect no AuthStatusWindow");

    RefuseNext("/v2/account/authenticate/google");
    Play(std::string(openProfile) + "click Social/Link; click Yes; wait Social/Unlink");

    RefuseNext("/v2/account");
    Start();
    Play(std::string("pass 1; ") + openProfile + "wait Social/Unlink; tap Escape; tap Escape");

    const std::shared_ptr<int> windows = CountWindows();
    RefuseNext("/v2/account/authenticate/device");
    Realm().Meta().CutSockets();
    Play("pass 0.1");
    AwaitLink();
    EXPECT_EQ(*windows, 0);
}
}
