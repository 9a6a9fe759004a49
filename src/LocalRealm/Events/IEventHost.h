#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace LocalRealm
{
/// A scripted rider, as an event's lists name it.
struct RiderIdentity
{
    std::string UserId;
    std::string Nick;
    int BikeId = 0;
};

/// A room that a player is in.
struct Venue
{
    std::string RoomId;
    std::string World;
    /// What `OpenTrack` was given for it; empty in the city.
    std::string TrackName;
    /// The run of the event that the player's game says to be in. One that has been started anew is in none.
    std::string EventUuid;
    /// The player and the scripted riders included.
    int MemberCount = 1;
    std::vector<RiderIdentity> Riders;
    /// The `UserId`s of the scripted riders there who are over the line of their race.
    std::vector<std::string> Arrived;
};

/// How a scripted rider takes part in a race.
struct RaceEntry
{
    std::string World;
    std::string Zone;
    /// On the grid, from 1.
    int Place = 0;
    int Laps = 1;
    /// See `RaceRide`.
    float Pace = 1;
    /// Unix seconds.
    int64_t SetOffTime = 0;
};

/// What one scripted rider will do in an event. The result is drawn at the beginning; the room only plays it out.
struct RivalPart
{
    /// 0 up to the start, and `FinalScore` from the end on.
    int ScoreAt(int64_t now) const;

    std::string UserId;
    std::string EventUuid;
    // Unix seconds.
    int64_t StartTime = 0;
    int64_t EndTime = 0;
    int FinalScore = 0;
    /// The score grows in so many equal steps.
    int Gains = 1;
    /// 0 to below 1: by how much of a step each comes early, so that the riders do not score in unison.
    float Lead = 0;
    /// In a race the rider is seen on the course, and scores by its gates instead.
    std::optional<RaceEntry> Race;
};

/// A room for one race on the track, and where its server listens.
struct TrackRoom
{
    std::string RoomId;
    std::string Address;
    int WWWPort = 0;
    int RealtimePort = 0;
};

/// What the rules of the timed events need of the rooms.
class IEventHost
{
public:
    /// One for each link whose game gives that id. Nothing proves whose it is, so a stranger's may be among them.
    virtual std::vector<Venue> VenuesOf(const std::string& userId) = 0;
    /// Has that rider register and score. Giving it the same part again changes nothing.
    virtual void Cast(const RivalPart& part) = 0;
    /// The room of that name, which always has the same id. If there is none it is opened, with those rivals, in the
    /// language of the room that its racers come from. It goes once no player has been in it for a while.
    virtual TrackRoom OpenTrack(const std::string& name, const std::string& world,
                                const std::vector<RivalPart>& rivals = {}, const std::string& homeRoom = {}) = 0;

protected:
    ~IEventHost() = default;
};
}
