/*
 * Rides short timed tournaments through scripted journeys and checks their ranking, payment,
 * notices, cancelling and the event board. Each test places the clock relative to the next start
 * of one row of the event cycle; most then start the game, so a tournament begins a known number
 * of seconds later or is already under way. Play scripts steer the bike and wait for widgets,
 * while direct calls read stored money, the session's score and the tracker. The fixture rewrites
 * the event data beforehand, so a whole tournament fits into one test.
 */
#include "Client/Events/Tournaments/EventTournamentMissionPoint.h"
#include "Client/Events/Views/EventCompletePopups.h"
#include "Client/Events/Views/EventPopups.h"
#include "Client/Events/Views/EventRacePopups.h"
#include "Client/Events/Views/TournamentEventMissionView.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Text.h"
#include "Engine/Rendering/Screen.h"
#include "Journeys/Fixture/EditedGameData.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Events/EventSchedule.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

#include <regex>

using namespace Game;

namespace
{
// Rows of the cycle.
constexpr int Distance = 1;
constexpr int Speed = 4;
constexpr int NoCrash = 7;

// Soft money that first place adds to the account. The tests compare it with the balance read
// before the ride, so the starting amount doesn't matter and a second payment would show.
constexpr int FirstPrize = 500;

/// The shipped cycle with short tournaments: 25 s, and 40 m to be ranked. The scripted riders stay below 80 m.
class Tournament : public Testing::Journey
{
protected:
    // GameData is a member with its own initialiser, so it is ready before this body reads its
    // folder.
    Tournament()
    {
        Options.ContentFolder = GameData.Folder;
        Options.HasEvents = true;
        Options.Rooms.Riders = 4;
    }

    // Edits the text of a game data file in place and leaves each file but events.json as it is.
    // Both patterns replace every match, so all events in the file get the same length and
    // threshold: "Duration": 600 becomes "Duration": 25. They expect one space after the colon and
    // plain digits; a value written in another way keeps its old number.
    static void ShortenEvents(const std::string& file, std::string& text)
    {
        if (file != "events.json")
            return;
        text = std::regex_replace(text, std::regex(R"("Duration": \d+)"), R"("Duration": 25)");
        text = std::regex_replace(text, std::regex(R"("MinScorePermit": \d+)"), R"("MinScorePermit": 40)");
    }

    // Puts the clock that many seconds before the next start of the row, searched from the clock's
    // present date. A negative number lands inside the event: -12 gives start + 12, which leaves
    // 13 of the 25 seconds. A second call in the same test counts from wherever the clock stands
    // by then.
    void SetDateBefore(int row, int seconds)
    {
        const int64_t start = LocalRealm::NextEventStart(GameData.Content, row, static_cast<int64_t>(TheClock.Date()));
        TheClock.SetDate(static_cast<double>(start - seconds));
    }

    // Goes back to the garage and joins room EN2 from its menu. The two seconds at the end give a
    // cancel notice time to appear, or to prove absent, before the caller looks for it.
    void ChangeRoom()
    {
        Play("tap G; click Return; wait GarageMainWindow; click MenuButton; click Panel/Rooms; click 'EN2'");
        Play("click Connect; pass 2");
    }

    /// In the distance.
    static int OwnScore()
    {
        // Reads the first tournament in the list, so one has to be present. The cast to a
        // reference throws if its mission is of another type, which fails the test instead of
        // yielding a false score.
        return dynamic_cast<EventSession&>(*Services().Events.Tournaments[0].Mission()).OwnScore();
    }

    const Testing::EditedGameData GameData{Folder() + "/game data", ShortenEvents};
};

TEST_F(Tournament, TwoPlayersAndTheScriptedRidersAreRankedAndPaidOnce)
{
    SetDateBefore(Distance, 12);
    Start();
    const int before = StoredMoney("soft");
    const std::string own = Client().User->Username().Value();
    Play("wait Activity/Tournament/'Ride as far*'; expect Tournament/'0 / 40'; pass 0.5; shot start.png");
    Testing::SecondGame& other = Join(); // late

    // The rival covers about 110 m along x, beyond the 80 m that scripted riders stay below, yet
    // has to end behind the own player. That fixes the first two places and leaves the third to a
    // scripted rider.
    other.Begin("put at -110 0.3 -8.5; ride to 0 0 -8.5");
    Play("hold Up 3; shot threshold.png; ride to 100 0 -5.2; wait Tournament/Top");
    other.Finish();
    const std::string rival = other.Ask([] { return Client().User->Username().Value(); });
    // Names are compared by their first eight characters and a wildcard, so a board that shortens
    // long names still matches.
    Play(Format("expect Top/'1 {0}*'; expect Top/'2 {1}*'; wait Top/'3 *'; shot live.png", own.substr(0, 8),
                rival.substr(0, 8)));

    Play(Format("wait TournamentEventCompletePopup; expect '{0:N0}'; expect '{1:N0}'; shot result.png", own, rival));
    Play("expect no Activity/Tournament/Card; click Ok; wait no TournamentEventCompletePopup");
    other.Play("wait TournamentEventCompletePopup");
    EXPECT_EQ(StoredMoney("soft"), before + FirstPrize);

    // The same account starts once more: the result must not be shown again, and the balance must
    // still hold a single prize.
    Start();
    Play("pass 2; expect no TournamentEventCompletePopup");
    EXPECT_EQ(StoredMoney("soft"), before + FirstPrize);
}

TEST_F(Tournament, TheRewardOfAGameThatWasKilledWaitsThoughTheNextIsAnnounced)
{
    SetDateBefore(Distance, 65);
    Start();
    const int before = StoredMoney("soft");
    Play("wait EventComing/'*Tournament*'; wait Tournament/'0 / 40' within 65; ride to 100 0 -5.2; pass 1.5");
    // The game ends here with enough metres to be ranked, but before the player has seen or
    // confirmed a result.
    Kill();
    // The clock jumps to 40 seconds before a start of another row. The ridden tournament is over
    // by then and the next is near enough to be announced, so the result and the notice compete
    // for the player's attention.
    SetDateBefore(Speed, 40);

    StartInGarage();
    // The result is held back in the garage and shown once the bike is out. The notice of the next
    // event is looked for after the result has been confirmed.
    Play("pass 1; expect no TournamentEventCompletePopup; ride out; wait TournamentEventCompletePopup");
    Play("click Ok; wait EventComing/'*Tournament*'");
    EXPECT_EQ(StoredMoney("soft"), before + FirstPrize);
}

TEST_F(Tournament, OnlyTheLongestRunCountsAndAChangeOfRoomCancels)
{
    SetDateBefore(NoCrash, -2);
    Start();
    Play("wait Tournament/'0 / 40'; hold Up 4; wait no Tournament/'0 / 40'");
    // A crash ends the run. The goal text begins again at 0 m, while the points on the card must
    // keep the best run.
    OwnBike().CrushBike();
    Play("wait BikeCrash; wait no BikeCrash; expect Goal/'New run: 0 m*'");
    // Takes the text that the card displays, not the score of the session, so the comparison below
    // covers what the player sees.
    const auto shown = [] {
        const SceneObject& display = Services().Scene.TournamentDisplay->GetSceneObject();
        return display.FindChild("Card/Right/Threshold/Points/Shown")->Find<Label>()->ShownText();
    };
    const std::string best = shown();
    // This run has 1.5 seconds of throttle against 4 before, so it stays shorter and must leave
    // the shown best alone.
    Play("hold Up 1.5; hold Down 1");
    EXPECT_EQ(shown(), best);
    Play("expect Goal/'New run: *'; shot again.png");

    auto& tracker = const_cast<MarkerPointTracker&>(Services().Missions.Tracker);
    // Tracking the event first gives the last expectation something to prove: cancelling has to
    // take the GPS target away as well.
    tracker.TryTrackActivity(*Client().User->Events().GetAvailableEvents().front());
    ChangeRoom();
    Play("wait EventCancelledPopup; shot cancelled.png; click EventCancelledPopup/Ok");
    EXPECT_THAT(Client().User->Events().GetAvailableTournamentEvents("distanceNoCrash"), testing::IsEmpty());
    EXPECT_FALSE(tracker.GpsTarget().Value());
}

TEST_F(Tournament, SlowMetresDoNotCountAndBringNoResult)
{
    SetDateBefore(Speed, -12);
    Start();
    const int before = StoredMoney("soft");
    // Three seconds of throttle from a standstill must not bring a single counted metre, as the
    // goal asks for a speed above 80.
    Play("wait Tournament/'Stay above 80*'; hold Up 3; expect Tournament/'0 / 40'; hold Down 1");
    Play("wait no Activity/Tournament/Card; pass 5; expect no TournamentEventCompletePopup");
    // The tournament has ended by now, so the change of room finds nothing to cancel, unlike in
    // the test before.
    ChangeRoom();
    Play("expect no EventCancelledPopup");
    EXPECT_EQ(StoredMoney("soft"), before);
}

TEST_F(Tournament, WhoHasTooFewPointsIsTold)
{
    SetDateBefore(Distance, 2);
    Start();
    // The short burst leaves the rider under 40 m. The notice comes when the 25 seconds are over,
    // so 30 covers the event with some to spare.
    Play("wait EventStarted; hold Up 1.5; hold Down 1; wait EventUnranked within 30; shot unranked.png");
}

TEST_F(Tournament, ItIsAnnouncedStepsAsideForAMissionAndOutlastsARebuild)
{
    SetDateBefore(Distance, 64);
    Start();
    Play("wait EventComing/'Coming up: Tournament · all over the city'; pass 0.5; shot notice.png");
    Play("click EventComing; wait MapWindow; wait '*counts all over the city*'; pass 0.5; shot map.png; tap Escape; "
         "wait EventStarted within 70");
    Play("expect no EventComing; ride to -30 0 -5.2; wait Tournament/Top");
    const int before = OwnScore();
    // Requests the cycle again in the middle of the event. The running session has to survive the
    // fresh data with its score and without a cancel notice.
    Client().User->Events().GetEventCycleData();
    Play("pass 1; expect Tournament/Top; expect no EventCancelledPopup");
    // The bike may still roll during that second, so the score may grow but must not fall.
    EXPECT_GE(OwnScore(), before);

    const auto errand = std::make_shared<DeliveryMission>(DeliveryTerms{.Id = "errand"});
    DisposableSlot busy;
    // The slot holds the errand as the active mission. While it does, the tournament shrinks to
    // its compact form; clearing the slot ends the errand, and the full card has to return.
    busy = Services().Missions.Observer->SetActiveMission(errand, [] {});
    Play("wait Tournament/Compact; expect no Activity/Tournament/Card; pass 0.5; shot compact.png");
    busy.Clear();
    Play("wait Tournament/Top; expect no Tournament/Compact; wait TournamentEventCompletePopup");
}

TEST_F(Tournament, ItGoesOnFromTheSamePointsAfterARestart)
{
    SetDateBefore(Distance, 2);
    Start();
    Play("wait EventStarted; ride to -80 0 -5.2; pass 1");
    const int before = OwnScore();
    // Ensures that there is a real score to carry over, as one near zero could not be told from a
    // fresh session.
    ASSERT_GT(before, 10);
    Quit();
    Start();
    Play(Format("wait Tournament/'{0:N0} / 40'; pass 1", before));
    EXPECT_EQ(OwnScore(), before);
}

TEST_F(Tournament, ThePopupsShowPlainNamesMissingPointsAndOwnedBikes)
{
    Start({.Bikes = {1, 2}});
    IWindowManager& windows = *Client().WindowManager;
    // The name contains markup and is waited for with its tags, so the popup has to print it
    // literally.
    windows.Show<MasteryEventCompletePopupView>({.Items = {{1, "<b>Max</b>", 9, 3}}});
    Play("wait '<b>Max</b>'; click Ok; wait no MasteryEventCompletePopupView");

    // With no items, 500 points needed and 120 gained, the popup has to state what was missing
    // instead of listing prizes.
    windows.Show<MasteryEventCompletePopupView>({{}, 500, 120, "event_mastery_title"});
    Play("wait 'It takes 500*'; expect '120'; pass 0.5; shot short.png; click Ok; wait no Ok");
    // Bikes 1 and 2 are owned. One of them fits the first type and neither the second, which must
    // say None; with two types asked for there must be no third row.
    windows.Show<UnsuitableMotoForRacePopup>({{"cross", "sport"}});
    Play("wait Type1/'1'; expect Type2/'None'; expect no Type3; pass 0.5; shot unsuitable.png; click Ok; wait no Ok");
    windows.Show<EventRaceCompletedPopup>();
    Play("wait 'Time ran out*'; pass 0.5; shot over.png; click Ok");
}

TEST_F(Tournament, TheBoardListsWhatComesAndLeadsToItsPlace)
{
    World = "Varnholt";
    SetDateBefore(Distance, 50);
    StartInGarage();
    Play("pass 1; shot garage.png; click GarageMainWindow/Events; wait EventBoardWindow; wait 'Starting soon'");
    Play("wait 'Mastery'; expect 'Announced'; expect no 'Guiding'; click Track; wait 'Guiding'; shot board.png");
    Play("expect 'Stop'; click Track; wait no 'Guiding'; expect no 'Stop'");
    // The second event is only announced.
    Play("click 1120 636; wait 'Stop'; expect no 'Guiding'; shot early.png; click 1120 636; wait no 'Stop'");
    Play("click EventBoardWindow/Settings; click Resume; wait no Resume");
    // The narrow screen and Korean text are set together for one picture of the layout. Both are
    // put back afterwards, since the clicks below look for English labels.
    Screen::SetSize(960, 720);
    Client().LocalizationSystem->ChangeLanguage("ko-KR");
    Play("pass 0.2; shot narrow.png");
    Screen::SetSize(1280, 720);
    Client().LocalizationSystem->ChangeLanguage("en-US");

    Play("click Details; wait GatheringPlaceWindow; expect MapEventPointMark; shot place.png; click Go");
    Play("wait Speedometer; expect no EventBoardWindow; pass 1; shot led.png");
    const auto event = Client().User->Events().GetAvailableEvents().front();
    EXPECT_EQ(Services().Missions.Tracker.TrackedPointCode().Value(), event->ID());
    // The constant Distance above hides the function of that name in this namespace, hence the
    // qualifier. Height is dropped, so the tracked point has to lie within 2 m on the ground.
    EXPECT_LT(Game::Distance(Services().Missions.Tracker.TrackedPosition().Value().WithY(0), {-10, 0, 268}), 2);
    // Being led to the gathering place sets the tracker's code and position, yet the event itself
    // must not count as tracked.
    EXPECT_FALSE(event->IsTracked().Value());
    EXPECT_EQ(The<EventTournamentMissionPoint>().CurrentColor(), PointColor::Pink);
    Play("tap M; click ShowPanel; wait Activities/EventRow; pass 0.5; shot listed.png");
}
}
