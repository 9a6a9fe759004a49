#pragma once

#include "Engine/Base/RecordDesc.h"
#include "LocalRealm/Events/EventSchedule.h"
#include "LocalRealm/Events/IEventHost.h"

#include <memory>
#include <span>

namespace LocalRealm
{
class PlayerStore;
struct RaceCourse;

struct Entrant
{
    RECORD(Entrant)
    std::string UserId;
    std::string Nick;
    int BikeId = 0;
    bool IsScripted = false;
    /// One who has only queued is in no result.
    bool HasStarted = false;
    /// The best that was reported; in a race, the seconds from the grid to the finish.
    int Score = 0;
    /// In a race, the place in which the rider finished, from 1; 0 for one who has not.
    int Arrival = 0;
    /// Since when a racer has been found to ride no more, in Unix seconds; 0 for one who does.
    int64_t GoneSince = 0;
    /// How fast a scripted racer rides; see `RaceRide`.
    float Pace = 0;
    /// Paid, or found to be owed nothing.
    bool IsSettled = false;
};

/// Those of one room who take part in one run. It is stored from the first entry until the last player is settled.
struct Heat
{
    RECORD(Heat)

    /// Opens it with its scripted rivals, who are drawn from those of the venue.
    static Heat Open(const Game::Content& content, const EventRun& run, const Venue& venue);
    /// The stored heat of a key; none if there is none, or if it is damaged.
    static std::optional<Heat> Load(PlayerStore& store, const std::string& key);
    void Save(PlayerStore& store) const;
    /// After a restart of the realm: those who ride on a track come back to the rooms that they were in.
    static void ReopenTracks(PlayerStore& store, IEventHost& host, int64_t now);
    TrackRoom OpenTrack(IEventHost& host) const { return host.OpenTrack(Key(), World, RivalParts(), RoomId); }
    std::string Key() const { return Uuid + "/" + RoomId; }

    Entrant* Find(std::string_view userId);
    /// A racer stands on the track's grid. Once all do they set off, unless scripted riders are among them, who set off
    /// by the clock.
    void Arrive(int64_t now);
    /// For a race: nobody finishes it in fewer seconds. 0 where there is no such course.
    int LeastSeconds() const;
    /// The racer comes over the line, so many seconds after the start. `arrivedRivals` are the scripted riders whom the
    /// room has seen there before: their times are known by the second only, and the order over the line counts.
    void Finish(Entrant& racer, int seconds, std::span<const std::string> arrivedRivals);
    /// From now on nothing changes its result. A race ends with the last of those who still ride it, and in any case
    /// once a player has been told the result.
    bool IsDecided(int64_t now) const;
    /// The best first. Of two equal scores a player's stands before a scripted rider's, else the earlier entrant's. In
    /// a race the first over the line is ahead.
    std::vector<const Entrant*> Ranking() const;
    std::vector<RivalPart> RivalParts() const;

    int EventId = 0;
    std::string Uuid;
    std::string RoomId;
    bool IsRace = false;
    // Unix seconds.
    int64_t StartTime = 0;
    int64_t LastEntryTime = 0;
    int64_t EndTime = 0;
    /// Too few were in the room at the start.
    bool IsCanceled = false;
    /// How many steps the rivals' scores take to grow.
    int RivalGains = 1;

    // What only a race has.
    /// Held in a world and a room of its own.
    bool IsOnTrack = false;
    std::string World;
    std::string Zone;
    int Laps = 0;
    /// When the countdown on the grid is over.
    int64_t SetOffTime = 0;

    std::vector<Entrant> Entrants;

private:
    void LetRace(Entrant& rival, std::shared_ptr<const RaceCourse> course, float pace) const;
};
}
