#include "Client/City/CitySpots.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Text.h"
#include "Engine/Input/Input.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"
#include "Journeys/Fixture/Journey.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/Sight.h"
#include "Workshop/Script/TutorialFollower.h"

#include <filesystem>
#include <fstream>
#include <malloc.h>

using namespace Game;
using LocalRealm::Fault;

namespace
{
/// Presses whatever there is to press, on a link and a realm that fail as it likes. All that it does is drawn from its
/// seed, and written down as steps of a journey.
class Monkey : public Testing::Journey, public testing::WithParamInterface<int>
{
protected:
    static constexpr double StretchSeconds = 60;
    /// What a player needs at most from anywhere in the game to the street.
    static constexpr int MostPresses = 25;
    /// For what the countdown of a race, a crash or a cutscene holds.
    static constexpr int SecondsUntilTheBikeObeys = 60;
    /// For the longest step of the tutorial, in which a bike is to be earned.
    static constexpr double SecondsOfALesson = 900;
    /// In the error texts that its faults cause.
    static constexpr const char* Mark = "MONKEY";

    Monkey()
    {
        Options.Seed = GetParam();
        Draws.Seed(GetParam());
        HasTraffic = true;
        Options.HasEvents = true;
        Options.IsVerbose = true;
        Options.Rooms.Riders = 4;
        World = GetParam() % 2 == 0 ? "Varnholt" : "Village";
        std::filesystem::create_directories(PictureFolder());
        Diary.open(PictureFolder() + "/steps.txt");
    }

    void TearDown() override
    {
        if (!HasFailure())
            return;
        std::ofstream(PictureFolder() + "/log.txt") << Text::Join(LoggedLines(), "\n");
        std::cout << "The last steps of seed " << GetParam() << "; all of them and the log are in " << PictureFolder()
                  << ":\n"
                  << Text::Join(LastSteps, "\n") << std::endl;
    }

    void Note(const std::string& line)
    {
        Diary << Format("{0:F1} ", TheClock.Seconds()) << line << std::endl;
        LastSteps.push_back(line);
        if (LastSteps.size() > MostLastSteps)
            LastSteps.erase(LastSteps.begin());
    }

    void Do(const std::string& steps)
    {
        Note(steps);
        Play(steps);
    }

    // What it does.

    void PressSomething()
    {
        const std::vector<Sight::Pressable> all = Sight::FindPressables();
        if (all.empty())
            return Do("pass 0.2");
        const Sight::Pressable& one = Draws.Pick(all);
        Note("# " + one.Name);
        Do(Format("click {0:F0} {1:F0}", one.Point.X, Screen::Size().Y - one.Point.Y));
    }

    void HoldSomeKey()
    {
        const auto& buttons = Catalogue::Get<InputBindings>("settings/Input")->Buttons;
        const std::string name = Draws.Pick(buttons).Name;
        Do(Format("hold {0} {1:F2}", name, Draws.Chance(0.5f) ? 0 : Draws.Range(0.1f, 3.0f)));
    }

    void RideOn()
    {
        if (!IsRiding())
            return PressSomething();
        Do(Format("press Up; hold {0} {1:F2}; pass {2:F2}; release Up", Draws.Chance(0.5f) ? "Left" : "Right",
                  Draws.Range(0.0f, 0.5f), Draws.Range(0.5f, 5.0f)));
    }

    void GoWhereSomethingIs()
    {
        if (!IsRiding())
            return PressSomething();
        std::vector<Vector3> places;
        for (const auto& [name, pose] : The<CitySpots>().Spots)
            places.push_back(pose.Position);
        for (const auto& [district, offers] : Missions().Deliveries.MissionsOnClient())
            for (const auto& offer : offers)
                places.push_back(offer->Position());
        const Vector3 place = Draws.Pick(places);
        Do(Format("put at {0:F1} {1:F1} {2:F1}; pass 1", place.X, place.Y, place.Z));
    }

    void Write()
    {
        static constexpr const char* Texts[] = {"hello", "<b>", "한국어", "0"};
        Do(Input::IsEnteringText() ? Format("type {0}", Draws.Pick(Texts)) : "tap Escape");
    }

    void SpoilSomething()
    {
        const auto fault = [this](Fault::Kind kind) {
            Note(Format("# the next call meets the fault {0}", static_cast<int>(kind)));
            Realm().Meta().AddFault({.What = kind, .Text = Mark, .Seconds = Draws.Range(0.1f, 5.0f)});
        };
        // A lost reply comes with a lost socket: the protocol knows no server that answers only later calls.
        switch (Draws.Range(0, 6))
        {
        case 0: return fault(Fault::Kind::Refuse);
        case 1: return fault(Fault::Kind::Fail);
        case 2: return fault(Fault::Kind::Delay);
        case 3: return fault(Fault::Kind::CutSocket);
        case 4: Note("# the link is cut"); return Realm().Meta().CutSockets();
        default:
            static constexpr double Delays[] = {0, SlowLink, 1, 12};
            const double delay = Draws.Pick(Delays);
            Note(Format("# the links take {0} s", delay));
            TheClock.SetLinkDelay(delay);
        }
    }

    void StartAnew()
    {
        const bool isKilled = Draws.Chance(0.5f);
        Note(isKilled ? "# killed" : "# quit");
        TheClock.SetLinkDelay(0);
        if (isKilled)
            Kill();
        StartInGarage();
    }

    void DoSomething()
    {
        const std::pair<int, void (Monkey::*)()> deeds[] = {
            {40, &Monkey::PressSomething}, {25, &Monkey::HoldSomeKey},       {15, &Monkey::RideOn},
            {8, &Monkey::Write},           {8, &Monkey::GoWhereSomethingIs}, {4, &Monkey::SpoilSomething}};
        int draw = Draws.Range(0, 100);
        for (const auto& [share, deed] : deeds)
            if ((draw -= share) < 0)
                return (this->*deed)();
    }

    // What must hold whatever it has done.

    static const MissionServices& Missions() { return Services().Missions; }

    static bool IsLoading()
    {
        return Sight::IsShown(ObjectName("LoadingScreen")) || Sight::IsShown(ObjectName("CityLoadingWindow"));
    }

    static bool IsRiding()
    {
        // While a world loads there is no display to ask.
        return !IsLoading() && !The<AuthStatusWindow>().IsShown() && !TopWindow() &&
               !Services().Scene.Hud->SettingsUiProvider().IsMenuShown().Value() &&
               Sight::IsShown(ObjectName("Speedometer"));
    }

    static Ref<Window> TopWindow()
    {
        const IWindowManager& windows = *Client().WindowManager;
        return windows.TopModalWindow().Value() ? windows.TopModalWindow().Value()
                                                : windows.TopFullScreenWindow().Value();
    }

    /// By the back key, and by the window's buttons where that does nothing.
    void ExpectTheWayBackToRiding()
    {
        Note("# back to riding");
        // A serial alone counts the showings of one window only.
        std::pair<Ref<Window>, int> showing;
        int inVain = 0;
        for (int presses = 0; !IsRiding() || !TheBikeObeys(); ++presses)
        {
            if (presses == MostPresses)
                Play("shot trapped.png");
            ASSERT_LT(presses, MostPresses) << "no way back to riding:\n" << Sight::DescribeScreen() << DescribeBike();
            const Ref<Window> top = TopWindow();
            const auto before = std::exchange(showing, {top, top ? top->ShowingSerial() : 0});
            inVain = showing == before ? inVain + 1 : 0;
            if (IsLoading())
                Do("wait no LoadingScreen within 60; wait no CityLoadingWindow within 60");
            else if (Sight::FindReach(ObjectName("GarageMainWindow/Ride")).Obstacle.empty())
                Do("click GarageMainWindow/Ride; pass 2");
            else if (inVain % 4 < 2)
            {
                Do(inVain % 4 == 0 ? "tap Escape; pass 2" : "tap Enter; pass 2");
                // Before a wall, the throttle alone only brings the same offer again.
                if (presses > MostPresses / 2 && IsRiding())
                    Do("hold Down 3");
            }
            else
            {
                PressSomething();
                Do("pass 2");
            }
        }
    }

    static std::string DescribeBike()
    {
        const BikePhysicsInputHandler& input = Services().Scene.Hud->BikeUiProvider().PhysicsInputHandler();
        if (!Services().Riding.LocalPlayer->Bike().Value())
            return "\n  no bike";
        const BikePhysics& bike = OwnBike();
        const Vector3 place = bike.Rigidbody().Position();
        const Vector3 goal = Missions().Tracker.TrackedPosition().Value();
        return Format("\n  the bike: input blocked {0}, fast braking {1}, axes {2} {3}, crashed {4}, kinematic {5}, "
                      "at {6:F0} {7:F0}, led to {8:F0} {9:F0}",
                      input.IsInputBlocked(), bike.Input().FastBraking, bike.Input().DriveAxes.X,
                      bike.Input().DriveAxes.Y, bike.IsCrashed().Value(), bike.Rigidbody().IsKinematic(), place.X,
                      place.Z, goal.X, goal.Z);
    }

    /// The throttle alone must do: a brake would hide one that is dead. False if something comes up meanwhile.
    bool TheBikeObeys()
    {
        Vector3 start = OwnBike().Rigidbody().Position();
        for (int second = 1; second <= SecondsUntilTheBikeObeys && IsRiding(); ++second)
        {
            Do("press Up; pass 1");
            const bool isStillRiding = IsRiding();
            const bool hasThrottle = isStillRiding && OwnBike().Input().DriveAxes.Y > 0;
            Do("release Up");
            if (!isStillRiding)
                return false;
            if (hasThrottle && Distance(OwnBike().Rigidbody().Position(), start) > 2)
                return true;
            if (second % 10 == 0)
                Do("tap ResetBike; pass 1");
            // It may stand before a wall.
            if (second % 20 == 0)
                Do("put at Start");
            start = OwnBike().Rigidbody().Position();
        }
        return false;
    }

    void ExpectOneBalance()
    {
        const auto difference = [this] {
            std::string text;
            for (const char* code : {"soft", "hard", "like"})
                if (const int shown = Client().User->Money().GetAmount(code), stored = StoredMoney(code);
                    shown != stored)
                    text += Format("{0}: shown {1}, stored {2}. ", code, shown, stored);
            return text;
        };
        for (int second = 0; second < 30 && !difference().empty(); ++second)
            Do("pass 1");
        EXPECT_EQ(difference(), "");
    }

    void ExpectOnlyItsOwnErrors()
    {
        static constexpr const char* OwnErrors[] = {Mark,
                                                    "failed attempts",
                                                    "Unable to get session ready",
                                                    "Unable to get socket ready",
                                                    "Unable to sync server time",
                                                    "Mission already has been completed"};
        for (const std::string& error : TakeErrors())
            EXPECT_TRUE(std::ranges::any_of(OwnErrors, [&](const char* own) { return error.find(own) != error.npos; }))
                << error;
    }

    /// Whatever a new player has pressed, doing what is shown leads on.
    void ExpectTheTutorialToLeadOn()
    {
        const auto isOver = [] { return Client().Tutorial->TutorialCompleted().Value(); };
        const auto passes = [this] {
            int count = 0;
            const TutorialDiff stored = Stored(&Diff::tutorial);
            for (const auto& step : stored.hardSteps.value_or(std::vector<TutorialDiff::HardStep>()))
                count += step.progress;
            return count;
        };
        const int before = passes();
        Note(Format("# what the tutorial shows after {0} passes", before));
        TutorialFollower follower;
        for (const double end = TheClock.Seconds() + SecondsOfALesson; !isOver() && passes() == before; RunFrames())
        {
            if (TheClock.Seconds() > end)
                Play("shot lost.png");
            ASSERT_LT(TheClock.Seconds(), end) << "the tutorial leads nowhere:\n"
                                               << Sight::DescribeScreen() << DescribeBike();
            if (The<AuthStatusWindow>().IsShown())
                The<AuthStatusWindow>().Press();
            follower.Follow();
        }
        Input::Send::ReleaseAll();
    }

    void PlayAStretch()
    {
        for (const double end = TheClock.Seconds() + StretchSeconds; TheClock.Seconds() < end;)
            DoSomething();
        TheClock.SetLinkDelay(0);
        ExpectTheWayBackToRiding();
        ExpectTheTutorialToLeadOn();
        ExpectOneBalance();
    }

    static size_t Heap() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

    static constexpr size_t MostLastSteps = 40;

    std::ofstream Diary;
    std::vector<std::string> LastSteps;
    Random Draws{1};
};

TEST_P(Monkey, SoakItBreaksNothingAndAlwaysFindsBackToRiding)
{
    constexpr double Hour = 3600;
    const bool isNew = GetParam() % 3 == 2;
    StartInGarage(isNew ? LocalRealm::PreparedPlayer{.IsTutorialDone = false}
                        : LocalRealm::PreparedPlayer{.Soft = 20000, .Hard = 100, .Likes = 100});
    size_t heap = 0;
    size_t heapAfterAnHour = 0;
    const double end = SoakOr(2 * 3600, 120);
    for (int stretch = 1; TheClock.Seconds() < end && !HasFailure(); ++stretch)
    {
        SCOPED_TRACE(Format("after {0:F0} s", TheClock.Seconds()));
        PlayAStretch();
        Note(Format("# {0} MB", Heap() >> 20));
        if (stretch % SoakOr(10, 2) == 0)
        {
            // Games of one age are compared, as the pools of each fill for some minutes.
            heap = Heap();
            if (heapAfterAnHour == 0 && TheClock.Seconds() > Hour)
                heapAfterAnHour = heap;
            StartAnew();
        }
        ExpectOnlyItsOwnErrors();
    }
    EXPECT_TRUE(heapAfterAnHour == 0 || heap < heapAfterAnHour * 1.1) << heap << " bytes after " << heapAfterAnHour;
}

int SeedCount()
{
    const char* wanted = std::getenv("MONKEY_SEEDS");
    return wanted ? std::stoi(wanted) : 5;
}

INSTANTIATE_TEST_SUITE_P(Seeds, Monkey, testing::Range(1, 1 + SeedCount()),
                         [](const auto& test) { return std::to_string(test.param); });
}
