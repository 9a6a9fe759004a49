#pragma once

#include "Client/Missions/Event/Race/EventRaceMission.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/EditedGameData.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Events/EventSchedule.h"
#include "WebContent/TestContent.h"

namespace Testing
{
/// In the Village, which has one short lap for both races.
class RaceJourney : public Journey
{
protected:
    RaceJourney(int row, std::string startPoint) : _row(row), _startPoint(std::move(startPoint))
    {
        Options.HasEvents = true;
        Options.Rooms.Riders = 4;
    }

    /// The race begins in so many seconds.
    void StartBefore(int seconds)
    {
        const auto content = ContentWith("{}");
        const int64_t start = LocalRealm::NextEventStart(*content, _row, static_cast<int64_t>(TheClock.Date()));
        TheClock.SetDate(static_cast<double>(start - seconds));
        Start({.Bikes = {3}});
    }

    /// The player stands at the race's start point as well.
    void WaitAtTheStart(int seconds = 8)
    {
        StartBefore(seconds);
        Play("put at " + _startPoint);
    }

    /// Before the first start: the game data as changed by `edit`.
    void EditEvents(const std::function<void(std::string& text)>& edit)
    {
        const EditedGameData edited(Folder() + "/game data", [&edit](const std::string& file, std::string& text) {
            if (file == "events.json")
                edit(text);
        });
        Options.ContentFolder = edited.Folder;
    }

    static const Game::EventServices& Events() { return The<Game::WorldEntryPoint>().Services().Events; }

    static std::shared_ptr<Game::EventRaceMission> Race()
    {
        const auto race = Events().RaceCity->Mission() ? Events().RaceCity->Mission() : Events().RaceTrack->Mission();
        return std::static_pointer_cast<Game::EventRaceMission>(race);
    }

    /// Before the first start: players come back to a realm only on the same ports.
    void LetTheRealmRestart()
    {
        Options.DatabasePath = Folder() + "/realm.sqlite";
        Options.Port = 7350;
        Options.Rooms.RealtimePort = 8033;
        Options.Rooms.WWWPort = 8022;
    }

    /// In the middle of a race, to which all come back.
    void RestartTheRealm()
    {
        const size_t riders = Race()->Standings().size();
        EXPECT_GT(riders, 1);
        const int place = Race()->GetPlaceInRace();
        TheRealm.reset();
        Play("pass 3");
        Realm();
        WaitUntil("all are back", [riders] { return Race()->Standings().size() == riders; });
        EXPECT_GE(Race()->GetPlaceInRace(), place) << "nobody is overtaken by standing still";
        EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("Unable to get session ready")));
        Play("pass 3; wait no AuthStatusWindow; shot back.png");
    }

    void RideALap()
    {
        Play("ride through Gates/Gate1; ride through Gates/Gate2; ride through Gates/Gate3; ride through Gates/Line");
    }

private:
    const int _row;
    const std::string _startPoint;
};
}
