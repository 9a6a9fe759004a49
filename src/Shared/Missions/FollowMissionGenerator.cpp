/*
 * Turns the ranges and weights of the settings into concrete pursuit offers. TryGenerate looks for
 * a start point that is neither taken by an offer nor close to the player, then has
 * GenerateMissionOnPoint draw the terms for it; a caller that already has a point can go straight
 * to the second step. No offers are kept here, so the caller must pass in the current ones for
 * taken points to be skipped.
 */
#include "Shared/Missions/FollowMissionGenerator.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"
#include "Engine/Net/SecureRandom.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game
{
bool FollowMissionGenerator::HasStartPointAt(Vector3 position) const
{
    // The comparison is strict, so a point whose radius is 0 matches nothing, not even its own
    // position.
    return std::ranges::any_of(_startPoints, [position](const FollowMissionPointData& point) {
        return Distance(point.Position, position) < point.Radius;
    });
}

std::optional<FollowMissionGeneratedData> FollowMissionGenerator::TryGenerate(
    Vector3 playerPosition, float currentTime, std::span<const FollowMissionGeneratedData> offered) const
{
    const FollowMissionPointData* point = TryFindStartPoint(playerPosition, offered);
    return point ? std::optional(GenerateMissionOnPoint(*point, currentTime)) : std::nullopt;
}

const FollowMissionPointData* FollowMissionGenerator::TryFindStartPoint(
    Vector3 playerPosition, std::span<const FollowMissionGeneratedData> offered) const
{
    const int count = static_cast<int>(_startPoints.size());
    const int offset = _random.Range(0, count);
    for (int i = 0; i < count; ++i)
    {
        // Starts at a random point and wraps around, so each point is tried once at most: 5 points
        // with offset 3 are visited as 3, 4, 0, 1, 2. Without points the loop doesn't run, and the
        // remainder by zero is never reached.
        const FollowMissionPointData& point = _startPoints[(i + offset) % count];
        // Offers are matched by place, since each one gets a fresh id that says nothing of its
        // point.
        const bool isTaken = std::ranges::any_of(offered, [&point](const FollowMissionGeneratedData& mission) {
            return Approximately(mission.StartPoint.Position, point.Position);
        });
        if (!isTaken && Distance(point.Position, playerPosition) > _settings.DistanceToStartPoint)
            return &point;
    }
    return nullptr;
}

FollowMissionGeneratedData FollowMissionGenerator::GenerateMissionOnPoint(FollowMissionPointData startPoint,
                                                                          float currentTime) const
{
    // Drawn before the rest because the base reward is worked out from the same value.
    const float duration = _random.Range(_settings.MinTimer, _settings.MaxTimer);
    return {.Id = SecureRandom::Guid(),
            .StartPoint = startPoint,
            .Duration = duration,
            .BaseReward = CalcBaseReward(duration),
            .DetectionDistance = _random.Pick(_settings.DectectionDistances).Distance,
            .FollowDistance = _random.Pick(_settings.FollowDistances).Distance,
            .IsCarefulTarget = _random.Chance(_settings.CarefullTargetChance / 100),
            .TargetType = GetTargetType(),
            .GenerationTime = currentTime};
}

int FollowMissionGenerator::CalcBaseReward(float missionDuration) const
{
    // Pay is proportional to time and rounded up: with 100 soft per 60 seconds, a pursuit of 100
    // seconds gives 166.67, so 167. RewardTimer must not be 0.
    return Math::CeilToInt(missionDuration / _settings.RewardTimer * static_cast<float>(_settings.RewardSoft));
}

FollowMissionTargetType FollowMissionGenerator::GetTargetType() const
{
    // The three chances are weights and need not add up to 100. With car 50, bike 30 and
    // pedestrian 20, vehicles is 80; a draw of 60 is past the car's 50 but below 80, so it gives a
    // bike.
    const float vehicles = _settings.TargetChanceCar + _settings.TargetChanceBike;
    const float drawn = _random.Value() * (vehicles + _settings.TargetChancePedestrian);
    if (drawn < _settings.TargetChanceCar)
        return FollowMissionTargetType::Car;
    return drawn < vehicles ? FollowMissionTargetType::Bike : FollowMissionTargetType::Pedestrian;
}
}
