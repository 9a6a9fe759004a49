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

    void RideALap()
    {
        Play("ride through Gates/Gate1; ride through Gates/Gate2; ride through Gates/Gate3; ride through Gates/Line");
    }

private:
    const int _row;
    const std::string _startPoint;
};
}
