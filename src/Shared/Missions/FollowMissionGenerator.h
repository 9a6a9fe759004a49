#pragma once

#include "Shared/User/MissionData.h"

#include <optional>
#include <span>

namespace Engine
{
class Random;
}

namespace Game::WebContent
{
struct FollowMissonsSettings;
}

namespace Game
{
/// Draws pursuits, and puts them on the start points of a city.
class FollowMissionGenerator
{
public:
    /// `settings` and `random` must outlive it.
    FollowMissionGenerator(const WebContent::FollowMissonsSettings& settings,
                           std::vector<FollowMissionPointData> startPoints, Random& random)
        : _settings(settings), _startPoints(std::move(startPoints)), _random(random)
    {
    }

    const WebContent::FollowMissonsSettings& Settings() const { return _settings; }
    bool HasStartPoints() const { return !_startPoints.empty(); }
    bool HasStartPointAt(Vector3 position) const;

    /// None if every start point has an offer or is near the player.
    std::optional<FollowMissionGeneratedData> TryGenerate(Vector3 playerPosition, float currentTime,
                                                          std::span<const FollowMissionGeneratedData> offered) const;
    FollowMissionGeneratedData GenerateMissionOnPoint(FollowMissionPointData startPoint, float currentTime) const;

private:
    const FollowMissionPointData* TryFindStartPoint(Vector3 playerPosition,
                                                    std::span<const FollowMissionGeneratedData> offered) const;
    int CalcBaseReward(float missionDuration) const;
    FollowMissionTargetType GetTargetType() const;

    const WebContent::FollowMissonsSettings& _settings;
    std::vector<FollowMissionPointData> _startPoints;
    Random& _random;
};
}
