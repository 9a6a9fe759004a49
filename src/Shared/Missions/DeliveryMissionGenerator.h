#pragma once

#include "Shared/Missions/DeliveryTerms.h"
#include "Shared/Missions/MissionPlaces.h"

#include <functional>
#include <span>

namespace Engine
{
class Random;
}

namespace Game
{
namespace WebContent
{
struct Districts;
}

/// Draws the deliveries that a district offers. The order of its draws is part of its result.
class DeliveryMissionGenerator final
{
public:
    using District = WebContent::Districts;
    /// Whether a point lies in the district of that technical title.
    using DistrictTest = std::function<bool(const std::string& techTitle, Vector3 point)>;

    /// `content` and `random` must outlast it.
    DeliveryMissionGenerator(std::vector<DeliveryMissionBuildingData> buildings, const Content& content,
                             DistrictTest isInDistrict, Random& random);

    /// Whether a delivery can ever begin there. A world need not have every district of the game data.
    bool HasStartPoints(const District& district) const { return !StartPointsOf(district).empty(); }

    /// Draws a delivery that shares neither its start nor an end with those on offer. None if no end is left for the
    /// start that was drawn; none and an error if no start is left.
    std::optional<DeliveryTerms> CreateMission(Vector3 playerPosition, std::span<const DeliveryTerms> offered,
                                               const District& district);

    // What follows from a delivery's points and flags.

    /// Whole seconds.
    int GetMissionRequiredTime(const DeliveryTerms& mission, const District& district) const;
    int GetMissionBaseReward(const DeliveryTerms& mission, const District& district) const;
    /// The rate that the base reward is multiplied by.
    float GetMissionAdditionalReward(const DeliveryTerms& mission) const;

private:
    struct MissionGeneratorPoint
    {
        Vector3 Point;
        /// Never empty.
        std::vector<DeliveryMissionPackageTypes> PackageTypes;
    };

    const WebContent::MissionGeneratorSettings& DefaultSettings() const;
    std::vector<MissionGeneratorPoint> StartPointsOf(const District& district) const;
    std::vector<MissionGeneratorPoint> GetAvailableStartMissionPoints(Vector3 playerPosition,
                                                                      std::span<const DeliveryTerms> offered,
                                                                      const District& district) const;
    std::vector<Vector3> GetAvailableMissionPoints(std::span<const DeliveryTerms> offered, const DeliveryTerms& mission,
                                                   const District& district) const;
    bool CanBeDrawn(int mechanismId) const;
    int GetMechanismId(DeliveryMissionPackageTypes packageType, int exceptId);
    int GetEndPointsAmount(int mechanismId, const District& district);
    void DrawFlags(DeliveryTerms& mission, const District& district);

    std::vector<DeliveryMissionBuildingData> _buildings;
    const Content& _content;
    DistrictTest _isInDistrict;
    Random& _random;
    /// No two deliveries in a row have the same side task.
    int _lastMechanismId = 0;
};
}
