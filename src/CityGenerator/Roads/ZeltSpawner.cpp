/*
 * Turns a stored path into scene objects: copies of a template, poles with cables, a swept rail,
 * barrier or sidewalk, or a strip of road markings. SetPath stores the path, fills in missing
 * materials the first time, and may call Generate, which trims, shifts and perhaps reverses the
 * points before it picks one generator by SpawnType. The generators check their input first and
 * only then clear the children of the spawner's object, so a failed run keeps the earlier result.
 * Those children are the only record of what was made, so anything else put below the object is
 * destroyed too.
 */
#include "CityGenerator/Roads/ZeltSpawner.h"

#include "CityGenerator/Geometry/Profiles.h"
#include "CityGenerator/Roads/GuardRail.h"
#include "Client/City/ZeltTelegraphPole.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Layers.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

DESCRIBE(BarrierSection, FIELD(BottomWidth), FIELD(MiddleWidth), FIELD(TopWidth), FIELD(BottomHeight),
         FIELD(TopHeight));
DESCRIBE(SpawnerSettings, FIELD(SpawnType), FIELD(NormalizedOffsetMin), FIELD(NormalizedOffsetMax), FIELD(PathOffset),
         FIELD(ReverseDirection), FIELD(SetToGround), FIELD(MakeStatic), FIELD(RoadMarkings), FIELD(Template),
         FIELD(Spacing), FIELD(RotationCorrection), FIELD(PositionCorrection), FIELD(WorldUp), FIELD(TelegraphTemplate),
         FIELD(CableDrop), FIELD(SplineMeshType), FIELD(LeftFacing), FIELD(RailMaterial), FIELD(PostMaterial),
         FIELD(SideWalk), FIELD(SideWalkMaterial), FIELD(SideWalkEdgeMaterial), FIELD(Barrier), FIELD(BarrierMaterial));

namespace
{
/// In the order of `RoadMarkings`.
constexpr std::array MarkingMaterials{"DoubleLineMarking", "LeftLineMarking", "RightLineMarking", "OneWayWhiteLine",
                                      "OneWayLine",        "SixLaneMarking",  "FourLaneMarking",  "TwoLaneMarking"};

constexpr float CableRadius = 0.0268224f;
constexpr int CableSides = 6;
// A cable is sampled in about this many steps whatever its length, so a span of 48 m gets a point
// every 4 m.
constexpr float CableIntervals = 12;

// The outline runs up one side and down the other, symmetric about the path. With the default
// section the half widths are 0.5, 0.25 and 0.125 at heights 0, 0.5 and 1.5.
Points ProfileOf(const BarrierSection& section)
{
    const float top = section.BottomHeight + section.TopHeight;
    return {
        {section.BottomWidth / 2, 0}, {section.MiddleWidth / 2, section.BottomHeight},  {section.TopWidth / 2, top},
        {-section.TopWidth / 2, top}, {-section.MiddleWidth / 2, section.BottomHeight}, {-section.BottomWidth / 2, 0}};
}

// Cables join points with the same index, so both poles need equally many; otherwise the loop in
// CablesBetween would read past the end of the shorter list.
bool ValidPoleData(const ZeltTelegraphPole* a, const ZeltTelegraphPole* b)
{
    return a && b && !a->CablePoints.empty() && a->CablePoints.size() == b->CablePoints.size();
}

MeshData CablesBetween(const ZeltTelegraphPole& a, const ZeltTelegraphPole& b, float drop)
{
    const float span = Distance(a.GetTransform().Position(), b.GetTransform().Position());
    // Poles at the same place would give a spacing of 0, hence the fixed fallback.
    const float spacing = span > 0 ? span / CableIntervals : 0.1f;
    const Points shape = GenerateCableShape(CableSides, CableRadius);
    MeshData cables;
    for (size_t k = 0; k < a.CablePoints.size(); ++k)
    {
        const Vector3 start = a.GetTransform().PointToWorld(a.CablePoints[k]);
        const Vector3 end = b.GetTransform().PointToWorld(b.CablePoints[k]);
        // The middle point only pulls the curve: halfway along it has a weight of one half, so a
        // drop of 1.5 lowers the cable by 0.75.
        const Points line = CreateBezier(Points{start, (start + end) / 2 + Vector3::Down * drop, end}, spacing);
        Append(cables, ExtrudeRail(shape, line));
    }
    return cables;
}
}

// The object stays empty until SetPath is called, since neither resources nor a path are there
// yet.
ZeltSpawner& ZeltSpawner::Create(SceneObject* parent, SpawnerSettings settings)
{
    SceneObject& object = CreateObject("ZeltSpawnerSpline", parent);
    object.SetLayer(Layers::Named("Default"));
    ZeltSpawner& spawner = object.AddComponent<ZeltSpawner>();
    spawner.Settings = std::move(settings);
    return spawner;
}

// Each point is judged by the share walked at the end of its segment. With five points 10 m apart
// and a range of 0.25 to 0.75, the first three are kept, as their segments end at 0.25, 0.5 and
// 0.75. A path of length 0 divides 0 by 0, fails the comparisons and comes back whole.
Points ZeltSpawner::NormalizeSpline(PointSpan spline, float minVal, float maxVal)
{
    const float total = FindTotalDistOfPoints(spline);
    Points range;
    float walked = 0;
    for (size_t i = 0; i + 1 < spline.size(); ++i)
    {
        walked += Distance(spline[i], spline[i + 1]);
        // While nothing has been kept the walk goes on, so a single long segment that leaps over
        // the range still adds its start.
        if (!range.empty() && walked / total > maxVal)
            break;
        if (walked / total >= minVal)
            range.push_back(spline[i]);
    }
    // The loop adds only the starts of segments, so the last point has to be added here.
    if (maxVal >= 0.99f && !spline.empty())
        range.push_back(spline.back());
    return range.size() > 2 ? range : Points(spline.begin(), spline.end());
}

void ZeltSpawner::SetPath(SpawnerPath path, bool regenerate)
{
    _path = std::move(path);
    // The flag is set before loading, so this happens once, for the SpawnType set at that moment.
    // Settings should be complete before the first path is given.
    if (!std::exchange(_hasLoadedResources, true))
        LoadResources();
    if (regenerate)
        Generate();
}

void ZeltSpawner::LoadResources()
{
    const auto fill = [](Ref<Material>& material, const char* name) {
        if (!material)
            material = LoadMaterial(name);
    };
    // Markings pick their material by kind at each generation and use none of those below.
    if (Settings.SpawnType == SpawnerType::RoadMarkings)
        return;
    if (!Settings.TelegraphTemplate)
        Settings.TelegraphTemplate = LoadTemplate("PowerPole");
    fill(Settings.SideWalkMaterial, "SideWalk");
    fill(Settings.SideWalkEdgeMaterial, "SideWalkEdge");
    fill(Settings.BarrierMaterial, "Concrete");
    fill(Settings.RailMaterial, "GuardRail");
    fill(Settings.PostMaterial, "GuardRail");
}

void ZeltSpawner::Generate()
{
    // An end that is trimmed is not cut like the road's.
    EndDirections ends{Settings.NormalizedOffsetMin == 0 ? _path.Ends.Start : Vector3::Zero,
                       Settings.NormalizedOffsetMax == 1 ? _path.Ends.End : Vector3::Zero};
    const bool isOnGround = Settings.SetToGround && Settings.SpawnType != SpawnerType::RoadMarkings;
    // The shift comes before the reversal, so the side is that of the path's original direction.
    // Markings are not put on the ground here; they are raised above the path later.
    Points path = OffsetPath(NormalizeSpline(_path.Spline, Settings.NormalizedOffsetMin, Settings.NormalizedOffsetMax),
                             Settings.PathOffset, ends, isOnGround ? PlaceOn::Ground : PlaceOn::Nothing);
    if (Settings.ReverseDirection)
    {
        std::ranges::reverse(path);
        // The first point is now the former last one, so the end directions must change places
        // with the points.
        ends = ends.Swapped();
    }

    switch (Settings.SpawnType)
    {
    case SpawnerType::Template: GenerateTemplateAlongPath(Settings.Template, path); break;
    case SpawnerType::MeshExtrusion: GenerateSplineMesh(path, ends); break;
    case SpawnerType::RoadMarkings: GenerateRoadMarkingMesh(path, ends); break;
    case SpawnerType::PowerLines: StringCables(GenerateTemplateAlongPath(Settings.TelegraphTemplate, path)); break;
    }
    for (SceneObject* made : GetSceneObject().Children())
        made->SetStatic(Settings.MakeStatic);
}

void ZeltSpawner::ClearPreviousObjects()
{
    // The list is read afresh each time because it shrinks as children are destroyed.
    while (!GetSceneObject().Children().empty())
        DestroyObject(GetSceneObject().Children().back());
}

// The copies are returned in path order, which StringCables relies on to find neighbours. After a
// warning the result is empty, and no cables are strung.
std::vector<SceneObject*> ZeltSpawner::GenerateTemplateAlongPath(Ref<SceneObject> original, PointSpan path)
{
    if (!original || path.empty())
    {
        LogSink::Warning(original ? "Path is Empty?" : "The template of " + GetSceneObject().Path() + " is empty");
        return {};
    }
    ClearPreviousObjects();
    std::vector<SceneObject*> copies;
    WalkPath(path, Settings.Spacing, 0.5f,
             [&](Vector3 point, Vector3 direction) { copies.push_back(&PlaceTemplate(*original, point, direction)); });
    return copies;
}

SceneObject& ZeltSpawner::PlaceTemplate(const SceneObject& original, Vector3 position, Vector3 forward)
{
    // Dropping the height from the heading leaves only the turn about the vertical, so a pole on a
    // slope does not lean.
    const Quaternion along = Quaternion::LookRotation(Settings.WorldUp ? forward.WithY(0) : forward);
    return Instantiate(original, {.Parent = &GetSceneObject(),
                                  .Position = position + Settings.PositionCorrection,
                                  .Rotation = along * Settings.RotationCorrection});
}

// Each span hangs below the pole it starts from, so it goes when that pole is destroyed. Four
// poles give three spans; a pair without matching cable points leaves a gap.
void ZeltSpawner::StringCables(std::span<SceneObject* const> poles) const
{
    for (size_t i = 0; i + 1 < poles.size(); ++i)
    {
        const ZeltTelegraphPole* from = poles[i]->Find<ZeltTelegraphPole>();
        const ZeltTelegraphPole* to = poles[i + 1]->Find<ZeltTelegraphPole>();
        if (ValidPoleData(from, to))
            AddSurface(poles[i], "PowerLines", CablesBetween(*from, *to, Settings.CableDrop),
                       {.Material = LoadMaterial("PowerLineMaterial"), .CastsShadows = false});
    }
}

void ZeltSpawner::GenerateSplineMesh(PointSpan path, const EndDirections& ends)
{
    if (path.size() < 2)
        return LogSink::Warning("No Path is Present");
    ClearPreviousObjects();

    SceneObject* parent = &GetSceneObject();
    switch (Settings.SplineMeshType)
    {
    case SplineMeshType::GuardRail:
        GenerateGuardRailandPost(parent, path, Settings.LeftFacing, Settings.RailMaterial, Settings.PostMaterial, true);
        break;
    case SplineMeshType::Barrier:
        AddSurface(parent, "Barrier", ExtrudeRail(ProfileOf(Settings.Barrier), path),
                   {.Material = Settings.BarrierMaterial, .IsSolid = true});
        break;
    // Only the sidewalk uses the end directions. Its declarations have no braces of their own, so
    // a case added after it would jump past their initialisation and not compile.
    case SplineMeshType::Sidewalk:
        auto [body, curb] = ExtrudeDetailedSideWalk(path, Settings.LeftFacing, Settings.SideWalk, ends);
        SceneObject& sideWalk = AddSurface(parent, "SideWalk", std::move(body),
                                           {.Material = Settings.SideWalkMaterial, .Layer = "Road", .IsSolid = true});
        AddSurface(&sideWalk, "SideWalkEdge", std::move(curb),
                   {.Material = Settings.SideWalkEdgeMaterial, .IsSolid = true});
        break;
    }
}

void ZeltSpawner::GenerateRoadMarkingMesh(PointSpan path, const EndDirections& ends)
{
    if (path.size() < 2)
        return LogSink::Warning("No Path is Present");
    ClearPreviousObjects();

    MeshData strip =
        CreateRoad(Moved(GetOptimizedPoints(path), Vector3::Up * _path.OffsetYMarkings), _path.Width, ends);
    // Both coordinates change sign, so (0.25, 3) becomes (-0.25, -3): the pattern is turned by
    // half a turn, not mirrored along one axis.
    if (_path.FlipUvs)
        for (Vector2& uv : strip.Uvs)
            uv = -uv;
    // The enum value is the index into MarkingMaterials, so both lists must change together; a
    // value beyond the array makes `at` throw.
    AddSurface(&GetSceneObject(), MarkingsName, std::move(strip),
               {.Material = LoadMaterial(MarkingMaterials.at(static_cast<size_t>(Settings.RoadMarkings))),
                .Layer = "Effects",
                .CastsShadows = false});
}
}
