#include "CityGenerator/Sectors/SectorCutting.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Simplification.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "CityGenerator/Terrain/Foundations.h"
#include "Client/Sectors/ResourceManager.h"
#include "Client/Sectors/Sector.h"
#include "Client/Sectors/TextureChanger.h"
#include "Engine/Base/Format.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/AssetWriter.h"

namespace Game::CityGenerator
{
namespace
{
constexpr float SectorSide = 200;
/// Metres from a sector's centre within which its small things are there: 260 beyond its corner.
constexpr int SectorRadius = 400;
/// Metres that houses are seen from further away.
constexpr int HousesRadius = 400;
/// Metres: the squares in which what is always there is joined. Flat ground has few triangles, so its squares are wide;
/// rails, bridges and curbstones have many.
constexpr float WideSide = 480;
constexpr float NarrowSide = 120;
/// Metres beyond which curbstones and fences are thinner than a pixel, or nearly.
constexpr float CurbDistance = 100;
constexpr float FenceDistance = 160;
/// Metres that a look may be off. Markings lie on roads, but a rail is only as fine as its profile.
constexpr float LookTolerance = 0.006f;
constexpr float RailTolerance = 0.03f;

/// Surfaces that one draw call can show.
struct Joined
{
    Ref<Engine::Material> Material;
    int Layer = 0;
    bool CastsShadows = false;
    float MaxDistance = 0;
    MeshBuilder Mesh;
};

using Surfaces = std::vector<Joined>;
using Square = std::pair<int, int>;

Square SquareOf(Vector3 place, float side)
{
    return {Math::FloorToInt(place.X / side), Math::FloorToInt(place.Z / side)};
}

/// In runs of triangles, so that a long rail is shared out among the squares that it passes.
void Join(const MeshVisual& visual, const MeshData& mesh, const std::function<Surfaces&(Vector3 place)>& surfacesAt)
{
    constexpr size_t IndicesInRun = 3 * 256;
    const Matrix4& toWorld = visual.GetTransform().LocalToWorld();
    const int layer = visual.GetSceneObject().Layer();
    for (std::span<const uint32_t> rest = mesh.Indices; !rest.empty();)
    {
        const std::span<const uint32_t> run = rest.first(std::min(rest.size(), IndicesInRun));
        rest = rest.subspan(run.size());
        Bounds box{mesh.Positions[run[0]], {}};
        for (const uint32_t index : run)
            box.Encapsulate(mesh.Positions[index]);

        Surfaces& surfaces = surfacesAt(toWorld.TransformPoint(box.Center));
        auto joined = std::ranges::find_if(surfaces, [&](const Joined& other) {
            return other.Material == visual.Material && other.Layer == layer &&
                   other.CastsShadows == visual.CastsShadows && other.MaxDistance == visual.MaxDistance;
        });
        if (joined == surfaces.end())
            joined = surfaces.insert(joined, {visual.Material, layer, visual.CastsShadows, visual.MaxDistance});
        joined->Mesh.At(toWorld).Colored(visual.Tint).AddMesh(mesh, run);
    }
}

SceneObject& Show(Joined& surface, SceneObject& parent)
{
    SceneObject& object = AddSurface(&parent, "Surfaces", surface.Mesh.Take(),
                                     {.Material = surface.Material, .CastsShadows = surface.CastsShadows});
    object.SetLayer(surface.Layer);
    object.Find<Visual>()->MaxDistance = surface.MaxDistance;
    return object;
}

struct SectorContents
{
    Objects Houses;
    Objects Props;
    CityGenerator::Surfaces Surfaces;
};

class Cutter
{
public:
    /// The house goes into a sector, and a stand-in with its colliders takes its place.
    void AddHouse(SceneObject& house)
    {
        float depth = 0;
        if (SceneObject* foundation = house.FindChild(FoundationName))
        {
            depth = house.GetTransform().Position().Y - foundation->Find<MeshVisual>()->WorldBounds().Min().Y;
            LeaveLevels(house, foundation->Find<Visual>());
            const MeshVisual& look = *foundation->Find<MeshVisual>();
            JoinInSectors(look, look.Mesh->Data());
            foundation->DestroyImmediate();
        }
        // One with other colliders than boxes on its root stays whole.
        const std::vector<Ref<BoxCollider>> boxes = house.FindAll<BoxCollider>();
        if (boxes.size() != house.FindAllBelow<Collider>().size())
            return;

        const Transform& transform = house.GetTransform();
        SceneObject& standIn = CreateObject(house.Name(), house.Parent());
        standIn.SetLayer(house.Layer());
        standIn.GetTransform().SetPose(transform.Position(), transform.Rotation());
        for (const Ref<BoxCollider>& box : boxes)
        {
            Bounds solid{Scale(box->Center(), transform.Scale()), Scale(box->Size(), transform.Scale())};
            if (box == boxes[0])
                solid.Encapsulate(solid.Center.WithY(-depth));
            standIn.AddComponent<BoxCollider>(solid.Size, solid.Center);
            box->DestroyImmediate();
        }
        At(transform.Position()).Houses.emplace_back(&house);
    }

    /// Nothing touches it, and it is seen from as far as the houses before it.
    void AddYardObject(SceneObject& object) { At(object.GetTransform().Position()).Houses.emplace_back(&object); }
    void AddProp(SceneObject& prop) { At(prop.GetTransform().Position()).Props.emplace_back(&prop); }

    /// Only if the generator made it. What is solid stays for its collider, and for the material that a bike reads.
    void AddLook(MeshVisual& visual)
    {
        SceneObject& object = visual.GetSceneObject();
        if (!SurfaceOf(object) || !visual.IsRunning() || !visual.Properties.IsEmpty())
            return;
        const bool isSolid = object.Find<MeshCollider>();
        if (!isSolid && object.Find<Collider>())
            return;

        // Markings weigh next to nothing, and would cost a draw call for each kind in each sector.
        const float side = visual.CastsShadows || visual.MaxDistance < Math::Infinity ? NarrowSide : WideSide;
        // A road has a strip for each lane, and a fence a box for each of its blocks. Markings and cables stay whole.
        const MeshData& whole = visual.Mesh->Data();
        const MeshData look = isSolid || visual.CastsShadows
                                  ? Simplified(whole, isSolid && visual.CastsShadows ? RailTolerance : LookTolerance)
                                  : whole;
        if (isSolid || visual.MaterialOf(0).IsDecal)
            Join(visual, look, [&](Vector3 place) -> Surfaces& { return _lasting[{side, SquareOf(place, side)}]; });
        else
            JoinInSectors(visual, look);

        if (isSolid)
            visual.SetEnabled(false);
        else if (object.Children().empty())
            object.DestroyImmediate();
        else
            visual.DestroyImmediate();
    }

    void Write(SceneObject& city, const std::string& world, AssetWriter& writer)
    {
        SceneObject& lasting = CreateObject("Surfaces", &city);
        for (auto& [square, surfaces] : _lasting)
            for (Joined& surface : surfaces)
                Show(surface, lasting);

        SceneObject& holder = CreateObject("Sectors", &city);
        for (auto& [index, contents] : _sectors)
        {
            const std::string name = Format("Sector_{0}_{1}", index.first, index.second);
            SceneObject& object = CreateObject(name, &holder);
            Sector& sector = object.AddComponent<Sector>();
            sector.FreezeCenterPoint = true;
            sector.CenterPoint = Vector2{index.first + 0.5f, index.second + 0.5f} * SectorSide;
            sector.RadiusSector = SectorRadius;

            AddSubSector("Props", contents.Props, object);
            SubSector& houses = AddSubSector("Houses", contents.Houses, object);
            houses.AdditionalLoadRadius = HousesRadius;
            for (int number = 0; Joined & surface : contents.Surfaces)
                Stream(surface, Format("{0}/{1}_{2}", world, name, number++), houses.GetSceneObject(), writer);
        }
    }

private:
    SectorContents& At(Vector3 place) { return _sectors[SquareOf(place, SectorSide)]; }

    static void LeaveLevels(SceneObject& house, Ref<Visual> visual)
    {
        DetailLevels* detail = house.Find<DetailLevels>();
        if (!detail)
            return;
        std::vector<DetailLevel> levels = detail->Levels();
        for (DetailLevel& level : levels)
            std::erase(level.Visuals, visual);
        detail->SetLevels(std::move(levels));
    }

    void JoinInSectors(const MeshVisual& visual, const MeshData& mesh)
    {
        Join(visual, mesh, [this](Vector3 place) -> Surfaces& { return At(place).Surfaces; });
    }

    static SubSector& AddSubSector(std::string name, const Objects& members, SceneObject& sector)
    {
        SceneObject& object = CreateObject(std::move(name), &sector);
        for (const Ref<SceneObject>& member : members)
            member->SetParent(&object);
        return object.AddComponent<SubSector>();
    }

    static void Stream(Joined& surface, const std::string& name, SceneObject& subSector, AssetWriter& writer)
    {
        SceneObject& object = Show(surface, subSector);
        const Ref<Mesh> mesh = std::exchange(object.Find<MeshVisual>()->Mesh, nullptr);
        writer.WriteAsset(std::string(ResourceManager::MeshPath) + name, *mesh);
        object.AddComponent<TextureChanger>().MeshNameFromDB = name;
    }

    std::map<Square, SectorContents> _sectors;
    /// By the side of their square, and the square.
    std::map<std::pair<float, Square>, Surfaces> _lasting;
};
}

void CutIntoSectors(SceneObject& city, const std::string& world, AssetWriter& writer)
{
    Cutter cutter;
    for (const Ref<ZeltCell>& cell : city.FindAllBelow<ZeltCell>())
    {
        const CellObjects& made = cell->Made();
        if (made.Border)
            made.Border->Find<Visual>()->MaxDistance = CurbDistance;
        for (const Ref<SceneObject>& fence : made.Fences)
            fence->Find<Visual>()->MaxDistance = FenceDistance;
        for (const Ref<SceneObject>& house : made.Buildings)
            cutter.AddHouse(*house);
        for (const Ref<SceneObject>& object : made.YardObjects)
            cutter.AddYardObject(*object);
        for (const Objects& props : {made.PlacedObjects, made.CreatedObstacles})
            for (const Ref<SceneObject>& prop : props)
                cutter.AddProp(*prop);
    }
    for (const Ref<MeshVisual>& visual : city.FindAllBelow<MeshVisual>())
        cutter.AddLook(*visual);
    cutter.Write(city, world, writer);
}
}
