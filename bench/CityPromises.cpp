/*
 * Builds a large city as asset files, lets the whole game load it, and measures three things: what
 * distant visuals cost, how even the frames of a fast crossing are, and how long switching the
 * city off and on takes. A MadeUpWorld must exist before a Ride and outlive it, because the game
 * finds the city through the asset overlay that the world sets. The measurements declare them in
 * that order, so the game ends before its files are removed. A ride that did not go as planned
 * returns infinity, which no limit can admit.
 */
#include "Client/City/ZeltGraph.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Sectors/TextureChanger.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Random.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Terrain/Terrain.h"
#include "GameTime.h"
#include "Promise.h"
#include "WholeGame.h"

namespace
{
using namespace Game;

// Eight sectors of 200 m make a city of 1,600 m a side.
constexpr int SectorsASide = 8;
constexpr float SectorSize = 200;
constexpr float CitySize = SectorsASide * SectorSize;
constexpr int Houses = 3'000;
constexpr int Props = 12'000;
constexpr float PropDistance = 120;
/// A level street runs through the middle along z, with nothing on it.
constexpr float StreetX = CitySize / 2;
constexpr float StreetHalfWidth = 10;
constexpr float StreetHeight = 15;
/// Metres of a sector's radius: what the medium preset's view needs, and enough to keep the whole city switched on.
constexpr int StreamingRadius = 600;
// 3,200 m, which is more than the city's diagonal of about 2,263 m, so no sector is out of range
// from anywhere.
constexpr int WholeCityRadius = 2 * CitySize;

/// The files of a world on hills: solid houses and roads that are always there, and the looks of 15,000 things in
/// sectors, each sector with a streamed mesh of its own.
class MadeUpWorld
{
public:
    static constexpr const char* Name = "MadeUp";

    // The order matters: sectors come before things, which hang below the sectors' parts, and the
    // ground comes before things, which stand on its heights. The files are complete before the
    // overlay points to them.
    MadeUpWorld(int sectorRadius, float startZ)
    {
        _root.AddComponent<ZeltGraph>();
        AddGround();
        AddSectors(sectorRadius);
        Random random(1);
        // Only accepted places are counted, so places on the street are drawn again and the totals
        // stay exact. The first 3,000 become houses, the rest props. The fixed seed gives the same
        // city in each run.
        for (int count = 0; count < Houses + Props;)
        {
            // Staying a metre below the city's size keeps the sector index in range: 1599 / 200
            // cuts to 7, the last column or row.
            const Vector3 place{random.Range(0.0f, CitySize - 1), 0, random.Range(0.0f, CitySize - 1)};
            if (std::abs(place.X - StreetX) > StreetHalfWidth)
                AddThing(place, count++ < Houses);
        }
        // The scene below refers to this object by its name, as `#City/Start`.
        AddStatic(_root, {StreetX, StreetHeight, startZ}).SetName("Start");

        _writer.WriteTemplate("MadeUpCity", _root);
        _writer.SaveTo(_folder);
        Files::Write(_folder + "/scenes/Worlds/" + Name + ".json", R"({"Objects": [
            {"Template": "templates/world/Systems", "Components": [{"Type": "WorldEntryPoint",
                "Scene": {"Start": "#City/Start", "DistrictsConfig": "settings/TwoDistricts"}}]},
            {"Name": "Sun", "Rotation": [44, 38, 0], "Components": [{"Type": "Light"}, {"Type": "Atmosphere"}]},
            {"Template": "MadeUpCity"}]})");
        Loop::Reset();
        Paths::SetAssetOverlay(_folder);
    }

    ~MadeUpWorld()
    {
        // The overlay goes first, so that it never points to a folder that is gone.
        Paths::SetAssetOverlay({});
        Files::Remove(_folder);
    }

private:
    // The position is in the world, not relative to the parent, so things below a sector can be
    // given places in the city.
    static SceneObject& AddStatic(SceneObject& parent, Vector3 position = {})
    {
        SceneObject& object = SceneObject::Create("Thing", &parent);
        object.SetStatic(true);
        object.GetTransform().SetPosition(position);
        return object;
    }

    void AddGround()
    {
        constexpr float SlopeWidth = 30;
        const int side = _ground.HeightmapResolution();
        TerrainBlock<float> heights(side, side);
        for (int z = 0; z < side; ++z)
            for (int x = 0; x < side; ++x)
            {
                // Metres from the street's edge, negative on the street itself. There the blend is
                // 0 and the ground is level at 15 of 30 m, stored as 0.5. At 25 m from the middle,
                // `aside` is 15 and the height is half street, half noise; from 40 m on it is
                // noise alone.
                const float aside = std::abs(x * CitySize / (side - 1) - StreetX) - StreetHalfWidth;
                heights.At(x, z) = Math::Lerp(StreetHeight / _ground.Size().Y, Math::Noise(x * 0.011f, z * 0.009f),
                                              Math::Clamp01(aside / SlopeWidth));
            }
        _ground.SetHeights(0, 0, heights);
        SceneObject& object = AddStatic(_root);
        object.SetLayer(Layers::Named("Terrain"));
        object.AddComponent<Terrain>(&_ground).Material = Catalogue::Get<Material>("materials/Asphalt");
        object.AddComponent<TerrainCollider>(&_ground);
    }

    void AddSectors(int radius)
    {
        // Twenty by twenty slabs, 10 m apart, from -95 to 95 on both axes, which spreads them over
        // one sector around its centre.
        MeshBuilder slabs;
        for (int i = 0; i < 400; ++i)
            slabs.At(Vector3{i % 20 * 10.0f - 95, 0, i / 20 * 10.0f - 95}).AddBox({2, 0.1f, 2});
        const MeshData road = slabs.Take();
        for (int i = 0; i < SectorsASide * SectorsASide; ++i)
        {
            // Sectors are numbered row by row: number 10 is column 2, row 1, with its centre at x
            // 500 and z 300.
            const Vector3 center =
                (Vector3{i % SectorsASide + 0.5f, 0, i / SectorsASide + 0.5f} * SectorSize).WithY(StreetHeight);
            // The collider gets a bare pointer, so `_roads` keeps the mesh alive. Each mesh is
            // allocated on its own and stays in place while the vector grows.
            AddStatic(_root, center)
                .AddComponent<MeshCollider>(_roads.emplace_back(std::make_unique<Mesh>(road)).get());

            auto& sector = AddStatic(_root, center).AddComponent<Sector>();
            sector.RadiusSector = radius;
            SceneObject& part = AddStatic(sector.GetSceneObject(), center);
            part.AddComponent<SubSector>();
            part.AddComponent<MeshVisual>();
            // The visual above has no mesh yet; this names the one to stream, which is written
            // under the same number below.
            part.AddComponent<TextureChanger>().MeshNameFromDB = Format("{0}", i);
            _writer.WriteAsset(Format("MeshDB/{0}", i), Mesh(road));
            _parts.push_back(&part);
        }
    }

    void AddThing(Vector3 position, bool isHouse)
    {
        position.Y = _ground.Field().HeightAt(position.X, position.Z);
        // The row is cut to a whole number before it is multiplied, or its fraction would shift
        // the column. For x 450 and z 1250 this is 6 * 8 + 2.25, cut to 50. It must match the
        // order in which AddSectors fills `_parts`.
        const int sector = static_cast<int>(position.Z / SectorSize) * SectorsASide + position.X / SectorSize;
        auto& visual = AddStatic(*_parts[sector], position).AddComponent<MeshVisual>();
        visual.Mesh = Catalogue::Get<Mesh>(isHouse ? "meshes/street/BrickHouse" : "meshes/street/Lamp");
        visual.MaxDistance = isHouse ? Math::Infinity : PropDistance;
        // The collider hangs below the root and not the sector's part, so it does not depend on
        // whether that sector is switched on.
        if (isHouse)
            AddStatic(_root, position).AddComponent<BoxCollider>(Vector3{12, 13, 12}, Vector3{0, 9, 0});
    }

    const std::string _folder = Paths::Program() + "/made-up-city";
    AssetWriter _writer;
    SceneObject& _root = SceneObject::Create("City");
    TerrainData _ground{801, {CitySize, 30, CitySize}};
    std::vector<std::unique_ptr<Mesh>> _roads;
    std::vector<SceneObject*> _parts;
};

/// The whole game in the made-up world at the medium preset. The player is alone in the room, which makes the shortest
/// frame for the city to be compared with.
class Ride
{
public:
    Ride()
    {
        _game.World().Client.LocalDataStorage->Settings.GraphicSettings.SetValue({GraphicSettingsType::Medium});
        // Not measured: the game gets these frames to load and to settle after the change of
        // preset.
        Frames(120);
    }

    /// The seconds that they took.
    double Frames(int count)
    {
        const double start = _time.Seconds();
        for (int frame = 0; frame < count; ++frame)
            _game.RunFrame();
        return _time.Seconds() - start;
    }

    double Seconds() const { return _time.Seconds(); }
    SceneObject& City() const { return _game.World().City.Graph->GetSceneObject(); }
    BikePhysics& Bike() const { return *_game.World().Riding.LocalPlayer->BikePhysicsProvider().Value(); }

private:
    Bench::GameTime _time;
    /// The first notice of an event costs more than any part of the city.
    Bench::WholeGame _game{0, MadeUpWorld::Name, {.HasEvents = false}};
};

// Takes a copy, since sorting changes the order. There must be at least one value; with an even
// number it gives the upper of the middle two.
double MedianOf(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}

double AllOverNearest()
{
    constexpr int Nearest = 1'000;
    const MadeUpWorld world(WholeCityRadius, CitySize / 2);
    Ride ride;
    std::vector<Ref<MeshVisual>> visuals = ride.City().FindAllBelow<MeshVisual>();
    // With fewer visuals than were placed, the ratio would say nothing about the full city.
    if (visuals.size() < Houses + Props)
        return Math::Infinity;
    // The order is found once, from where the bike stands now; nothing here drives it away.
    std::ranges::sort(visuals, {}, [eye = ride.Bike().Rigidbody().Position()](const Ref<MeshVisual>& visual) {
        return Distance(visual->GetTransform().Position(), eye);
    });

    // The two take turns, so that a busy moment of the machine weighs on both.
    const auto timeWith = [&](bool hasAll) {
        for (const Ref<MeshVisual>& visual : std::span(visuals).subspan(Nearest))
            visual->SetEnabled(hasAll);
        // Switching the visuals costs time of its own, which these frames keep out of the measured
        // ones.
        ride.Frames(6);
        return ride.Frames(60);
    };
    std::vector<double> ratios(41);
    for (double& ratio : ratios)
    {
        // A statement of its own, since the two operands of a division may be evaluated in either
        // order.
        const double all = timeWith(true);
        ratio = all / timeWith(false);
    }
    return MedianOf(ratios);
}

/// Each frame counts with the least that it took in a few equal crossings, since the machine's noise only adds.
double WorstFrameOverMedian()
{
    constexpr float MetresPerSecond = 200 / 3.6f;
    constexpr float Margin = 20;
    constexpr int RunUpFrames = 90;
    const MadeUpWorld world(StreamingRadius, Margin);
    // The way between the margins is 1,560 m, about 28 s at full speed. The run-up speeds up
    // evenly and so covers only about half the distance of 90 full frames, which is why 45 are
    // taken off.
    std::vector<double> frames(
        (CitySize - 2 * Margin) / MetresPerSecond / Bench::WholeGame::FrameSeconds - RunUpFrames / 2, Math::Infinity);
    for (int crossing = 0; crossing < 5; ++crossing)
    {
        // The same seed before each crossing, so that a frame has much the same work in all five
        // and their least times can be compared.
        Random::Shared().Seed(1);
        Ride ride;
        // No bike of a new player is as fast by itself.
        RigidBody& body = ride.Bike().Rigidbody();
        float speed = 0;
        DisposableSlot pushing;
        // Sideways drift is removed and the fall is kept, so the bike follows the street and still
        // rests on it. The speed is captured by reference, so the loop below can raise it. The
        // subscription is declared after the ride and ends before the body is gone.
        pushing = Loop::Subscribe(Phase::PhysicsStep, [&] { body.SetVelocity({0, body.Velocity().Y, speed}); });
        for (int frame = 1; frame <= RunUpFrames; ++frame)
        {
            speed = MetresPerSecond * frame / RunUpFrames;
            ride.Frames(1);
        }
        for (double& seconds : frames)
            seconds = std::min(seconds, ride.Frames(1));
        // At full speed the bike ends near z 1580. Anything short of 1560 means that it was held
        // up and did not cross the whole city.
        if (ride.Bike().IsCrashed().Value() || body.Position().Z < CitySize - 2 * Margin)
            return Math::Infinity;
    }
    return std::ranges::max(frames) / MedianOf(frames);
}

double OffAndOnMilliseconds()
{
    const MadeUpWorld world(WholeCityRadius, CitySize / 2);
    Ride ride;
    std::vector<double> times(9);
    for (double& milliseconds : times)
    {
        // Two frames each, so that a physics step is among them.
        const double start = ride.Seconds();
        // Off comes first, so each round ends with the city on, as the next one expects to find
        // it.
        for (const bool isOn : {false, true})
        {
            ride.City().SetActive(isOn);
            ride.Frames(2);
        }
        milliseconds = (ride.Seconds() - start) * 1000;
        // Not timed: what switching on leaves behind should not weigh on the next round.
        ride.Frames(30);
    }
    return MedianOf(times);
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("City: a frame with 15,000 visuals / with the 1,000 nearest", AllOverNearest, 1.3, "x"),
    Bench::Promise::Amount("City: the worst frame of a crossing at 200 km/h / the median", WorstFrameOverMedian, 4,
                           "x"),
    Bench::Promise::Amount("City: switching it off and on", OffAndOnMilliseconds, 50, "ms"),
};
}
