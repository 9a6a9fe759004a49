#pragma once

#include "Runtime/Game.h"

#include <span>
#include <string>
#include <vector>

namespace Engine
{
class Random;
}

namespace Game
{
class Content;
struct StuntMissionDTO;

struct StuntZonePlace
{
    std::string MissionId;
    /// Its district's code. Those outside all districts count as one more.
    std::string District;
};

/// Draws stunt missions for the zones of a city.
class StuntMissionGenerator
{
public:
    /// `content` and `random` must outlive it.
    StuntMissionGenerator(std::vector<StuntZonePlace> zones, const Content& content, Random& random)
        : _zones(std::move(zones)), _content(content), _random(random)
    {
    }

    bool HasZones() const { return !_zones.empty(); }
    /// Makes one for the first zone of each district that is not `listed`, so that its zones take turns.
    std::vector<StuntMissionDTO> GenerateMissions(int missionsCount, std::span<const std::string> listed) const;

private:
    StuntMissionDTO GenerateMission(const StuntZonePlace& zone) const;

    std::vector<StuntZonePlace> _zones;
    const Content& _content;
    Random& _random;
};
}
