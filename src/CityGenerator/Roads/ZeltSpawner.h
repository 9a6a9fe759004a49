#pragma once

#include "CityGenerator/Geometry/Extrusions.h"
#include "CityGenerator/Geometry/Surfaces.h"

namespace Game::CityGenerator
{
enum class SpawnerType
{
    Template,      ///< copies along the path
    MeshExtrusion, ///< one mesh swept along it
    RoadMarkings,  ///< a painted strip on it
    PowerLines,    ///< poles along it, with cables between them
};
DESCRIBE_ENUM(SpawnerType, Template, MeshExtrusion, RoadMarkings, PowerLines)

enum class SplineMeshType
{
    GuardRail,
    Sidewalk,
    Barrier,
};
DESCRIBE_ENUM(SplineMeshType, GuardRail, Sidewalk, Barrier)

enum class RoadMarkings
{
    DoubleLine,
    LeftPassLine,
    RightPassLine,
    OneWayLine,
    OneWayWhite_Yellow_Line,
    SixLane,
    FourLane,
    TwoLane,
};
DESCRIBE_ENUM(RoadMarkings, DoubleLine, LeftPassLine, RightPassLine, OneWayLine, OneWayWhite_Yellow_Line, SixLane,
              FourLane, TwoLane)

/// A concrete wall that narrows in two steps, in metres.
struct BarrierSection
{
    RECORD(BarrierSection)

    float BottomWidth = 1;
    float MiddleWidth = 0.5f;
    float TopWidth = 0.25f;
    float BottomHeight = 0.5f;
    /// Above the middle.
    float TopHeight = 1;
};

/// What stands along a path. Materials and the pole that are left out are the generator's own.
struct SpawnerSettings
{
    RECORD(SpawnerSettings)

    SpawnerType SpawnType = SpawnerType::RoadMarkings;
    /// The stretch that is dressed, in shares of the path's length.
    float NormalizedOffsetMin = 0;
    float NormalizedOffsetMax = 1;
    /// Metres to the right.
    float PathOffset = 0;
    /// Turns what is made round; it stays on its side.
    bool ReverseDirection = false;
    bool SetToGround = false;
    bool MakeStatic = true;

    CityGenerator::RoadMarkings RoadMarkings = CityGenerator::RoadMarkings::DoubleLine;

    Ref<SceneObject> Template;
    /// Metres between copies or poles.
    float Spacing = 1;
    /// In a copy's own axes.
    Quaternion RotationCorrection;
    /// In the world's axes.
    Vector3 PositionCorrection;
    /// Copies stand upright, whatever the slope.
    bool WorldUp = false;

    Ref<SceneObject> TelegraphTemplate;
    /// A cable sags by half as many metres.
    float CableDrop = 1.5f;

    CityGenerator::SplineMeshType SplineMeshType = CityGenerator::SplineMeshType::GuardRail;
    /// Puts the rail or the curb on the other side.
    bool LeftFacing = false;
    Ref<Material> RailMaterial;
    Ref<Material> PostMaterial;
    SideWalkSection SideWalk;
    Ref<Material> SideWalkMaterial;
    Ref<Material> SideWalkEdgeMaterial;
    BarrierSection Barrier;
    Ref<Material> BarrierMaterial;
};

/// The road that a spawner dresses.
struct SpawnerPath
{
    Points Spline;
    /// The width of a strip of markings.
    float Width = 0;
    EndDirections Ends;
    float OffsetYMarkings = 0.08f;
    /// Set for the left side of a road, whose markings mirror those of the right.
    bool FlipUvs = false;
};

/// Dresses a path. What it makes are the children of its object, and each generation replaces the last.
class ZeltSpawner final : public Component
{
public:
    static constexpr const char* MarkingsName = "Markings";

    /// Makes one on a new object.
    static ZeltSpawner& Create(SceneObject* parent, SpawnerSettings settings);

    /// The points whose next point lies in the range of shares; the whole path if those are fewer than three.
    static Points NormalizeSpline(PointSpan spline, float minVal, float maxVal);

    void SetPath(SpawnerPath path, bool regenerate);
    /// Warns and leaves what there is if the path or the template is missing.
    void Generate();

    SpawnerSettings Settings;

private:
    void LoadResources();
    void ClearPreviousObjects();
    std::vector<SceneObject*> GenerateTemplateAlongPath(Ref<SceneObject> original, PointSpan path);
    SceneObject& PlaceTemplate(const SceneObject& original, Vector3 position, Vector3 forward);
    void StringCables(std::span<SceneObject* const> poles) const;
    void GenerateSplineMesh(PointSpan path, const EndDirections& ends);
    void GenerateRoadMarkingMesh(PointSpan path, const EndDirections& ends);

    SpawnerPath _path;
    bool _hasLoadedResources = false;
};
}
