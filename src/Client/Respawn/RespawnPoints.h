#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class BikeColliderDetector;

/// A place where a bike can be stood.
struct RespawnPointData
{
    enum class PointType
    {
        Basic,    ///< on a road
        Tutorial, ///< where a player without a garage begins
        Race,
        CheckPoint,
        Campaign, ///< of the mission that `Tag` names
        Start,
    };

    struct AnchorData
    {
        /// Lies on the ground.
        Vector3 Position;
        Quaternion Rotation;

        bool operator==(const AnchorData&) const = default;
    };

    Vector3 Position() const { return Anchor.Position; }
    /// The tag does not count.
    bool operator==(const RespawnPointData& other) const;

    AnchorData Anchor;
    PointType Type = PointType::Basic;
    std::string Tag;
    /// It was placed by hand, and not baked along a road.
    bool IsCustomPoint = false;
    /// Only active points are found by their type.
    bool IsActive = true;
};
DESCRIBE_ENUM(RespawnPointData::PointType, Basic, Tutorial, Race, CheckPoint, Campaign, Start)

/// A respawn point among the places of a city. Those along the roads are baked and need none.
class RespawnPoint final : public Component
{
    OBJECT_TYPE(RespawnPoint)

    /// Called by a tool that places points.
    void Init(RespawnPointData::PointType pointType, std::string dataTag, bool isCustomPoint);
    RespawnPointData GetRespawnPointData() const;

    /// Debug lines for this frame: a ball at the place and a small one ahead of it, in the colour of its type.
    void DrawGizmo() const;
    /// None: that of its type again.
    void SetGizmosColorOverride(std::optional<Color> color) { _colorOverride = color; }

private:
    /// None: its own object.
    Ref<Transform> _anchor;
    RespawnPointData::PointType _pointType = RespawnPointData::PointType::Basic;
    std::string _tag;
    bool _isCustomPoint = true;

    std::optional<Color> _colorOverride;
};

/// Stands beside a trigger and its `BikeColliderDetector`. One of the type `Basic` sends the bike to the respawn point
/// nearest to its anchor; the others only tell whoever listens.
class RespawnDetector final : public Component
{
    OBJECT_TYPE(RespawnDetector)

    RespawnPointData::PointType Type() const { return _pointType; }
    const Transform& Anchor() const { return _anchor ? *_anchor : GetTransform(); }
    Observable<> BikeInteracted() const;

private:
    RespawnPointData::PointType _pointType = RespawnPointData::PointType::Basic;
    // None: those of its own object.
    Ref<BikeColliderDetector> _detector;
    Ref<Transform> _anchor;
};

/// The respawn points of a race. Their objects are shown from when the bike enters its area until it enters another.
class RaceAreaRespawnPoints final : public Component
{
    OBJECT_TYPE(RaceAreaRespawnPoints)

    Observable<> BikeEntered() const;
    void SetPointsShown(bool areShown) const;

private:
    Ref<BikeColliderDetector> _bikeColliderDetector;
    std::vector<Ref<RespawnPoint>> _respawnPoints;
};
}
