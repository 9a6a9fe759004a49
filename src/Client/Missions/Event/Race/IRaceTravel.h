#pragma once

#include "Runtime/Game.h"

#include <string>

namespace Game
{
struct EventStartInfoData;

/// Takes the player to the circuit of a race, and home again. It outlasts the worlds between which it goes, so a race
/// ends with the world that it was called in.
class IRaceTravel
{
public:
    /// The race for which the present world was loaded; empty at home.
    virtual const std::string& RaceId() const = 0;
    /// `world` is the name of the circuit's scene. Who does not get into the race's room is brought home at once.
    virtual void GoToTrack(std::string raceId, std::string world, const EventStartInfoData& start) = 0;
    /// Leads back to the world and the room that the player has come from.
    virtual void GoHome() = 0;

protected:
    ~IRaceTravel() = default;
};
}
