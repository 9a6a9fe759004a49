#pragma once

// What is put into the city to mark a place, and the records that the game reads of it.

#include "Engine/Scene/Asset.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"
#include "Shared/Missions/MissionPlaces.h"

#include <span>

namespace Game
{
/// The doors at which deliveries begin and end.
class DeliveryMissionBuilding final : public Component
{
    OBJECT_TYPE(DeliveryMissionBuilding)

    /// The positions of those that are active. A missing one is logged.
    std::vector<Vector3> ConvertPoints(std::span<const Ref<Transform>> transforms) const;
    DeliveryMissionBuildingData GetData() const;
    /// Whether it has any door.
    bool Validate() const { return !ConvertPoints(_startPoints).empty() || !ConvertPoints(_endPoints).empty(); }

private:
    std::vector<Ref<Transform>> _startPoints;
    std::vector<Ref<Transform>> _endPoints;
    DeliveryMissionPackageTypes _startPackageTypes = DeliveryMissionPackageTypes::Unknown;
    DeliveryMissionPackageTypes _endPackageTypes = DeliveryMissionPackageTypes::Unknown;
    int _allowedAmount = 1;
};

/// Where a pursuit can begin.
class FollowMissionMarker final : public Component
{
    OBJECT_TYPE(FollowMissionMarker)

    FollowMissionPointData GetData() const { return {GetTransform().Position(), _radius}; }

private:
    /// Metres.
    float _radius = 5;
};

enum class CollectableBonusType
{
    Unique,
    Repeatable,
};
DESCRIBE_ENUM(CollectableBonusType, Unique, Repeatable)

enum class CollectableVisualType
{
    Air,
    Ground,
};
DESCRIBE_ENUM(CollectableVisualType, Air, Ground)

struct CollectableData
{
    Vector3 Position;
    CollectableBonusType BonusType = CollectableBonusType::Unique;
    CollectableVisualType VisualType = CollectableVisualType::Air;
    /// The code in the game data: that of the collectable if it is unique, else that of its kind.
    std::string BonusCode;
    /// What the player's state knows a repeatable one by.
    int BonusId = 0;
};

class CollectableMarker final : public Component
{
    OBJECT_TYPE(CollectableMarker)

    CollectableData GetData() const;

private:
    CollectableBonusType _bonusType = CollectableBonusType::Unique;
    CollectableVisualType _visualType = CollectableVisualType::Air;
    std::string _bonusCode;
    int _bonusId = 0;
};

class GarageBuilding final : public Component
{
    OBJECT_TYPE(GarageBuilding)

    Vector3 EntryInGaragePoint() const { return _entryInGaragePoint->Position(); }
    Vector3 DirectionExit() const { return _entryInGaragePoint->Forward(); }
    /// The garage's code in the game data.
    const std::string& Code() const { return _code; }
    bool Validate() const { return static_cast<bool>(_entryInGaragePoint); }

private:
    /// Where the bike enters, facing the way out.
    Ref<Transform> _entryInGaragePoint;
    std::string _code;
};

/// The side walls of a building.
class BuildView final : public Component
{
    OBJECT_TYPE(BuildView)

    Ref<Transform> LeftEdgeWall;
    Ref<Transform> RightEdgeWall;
};

/// The level of detail that an object belongs to.
class LODElement final : public Component
{
    OBJECT_TYPE(LODElement)

    uint8_t LOD = 0;
};

/// Marks the object below which roads were joined into one mesh.
class CombineRoadView final : public Component
{
    OBJECT_TYPE(CombineRoadView)
};

/// What the picture for the map shows an object as.
class ScreenshotMaterialContent final : public Component
{
    OBJECT_TYPE(ScreenshotMaterialContent)

    enum class ContentType
    {
        Water,
        Roads,
        Buildings,
        Ground,
        Sidewalks,
    };

    ContentType Content = ContentType::Water;
    bool AreChildrenIncluded = false;
};
DESCRIBE_ENUM(ScreenshotMaterialContent::ContentType, Water, Roads, Buildings, Ground, Sidewalks)

/// Marks the root of a template's copy.
class TemplateRootTag final : public Component
{
    OBJECT_TYPE(TemplateRootTag)

    std::string AssetPath;
};

class CityMissionsData final : public Asset
{
    OBJECT_TYPE(CityMissionsData)

    std::vector<Vector3> MissionBuildings;
};
}
