#include "Promise.h"

#include "Client/Sectors/ResourceManager.h"
#include "Client/Sectors/SectorManager.h"
#include "Client/Sectors/TextureChanger.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Random.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Terrain/Terrain.h"

#include <thread>

namespace
{
using namespace Game;

constexpr float FrameSeconds = 1.0f / 60;
constexpr int SectorsASide = 8;
constexpr float SectorSize = 200;
constexpr float CitySize = SectorsASide * SectorSize;
constexpr int Houses = 3'000;
constexpr int Props = 12'000;
constexpr float PropDistance = 120;
constexpr float ViewDistance = 400;

double ThreadSeconds()
{
    return Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
}

/// A made-up city on hills: solid houses and roads that are always there, and the looks of 15,000 things in sectors,
/// each sector with a streamed mesh of its own. A ball rolls where the rider would be.
class City
{
public:
    City()
    {
        Presentation::Settings().ViewDistance = ViewDistance;
        SceneObject::Create("Sun").AddComponent<Light>().GetTransform().SetRotation(Quaternion::FromEuler(44, 38, 0));
        AddGround();
        AddSectors();
        Random random(1);
        for (int i = 0; i < Houses + Props; ++i)
            AddThing({random.Range(0.0f, CitySize - 1), 0, random.Range(0.0f, CitySize - 1)}, i < Houses);
        _ball.GetSceneObject().AddComponent<SphereCollider>();
        MoveTo(CitySize / 2);
    }

    ~City()
    {
        _sectors.Dispose();
        Paths::SetAssetOverlay({});
        Files::Remove(_folder);
    }

    void Stream()
    {
        _sectors.Init(
            {GraphicSettingsType::Medium, &_meshes, Catalogue::Get<SectorLoadSettings>("settings/SectorLoadSettings")});
        _sectors.SwitchTarget([this] { return _camera.GetTransform().Position(); });
    }

    void KeepNearest(size_t count)
    {
        std::ranges::sort(_looks, {}, [this](const SceneObject* look) {
            return Distance(look->GetTransform().Position(), _camera.GetTransform().Position());
        });
        for (SceneObject* look : std::span(_looks).subspan(count))
            look->SetActive(false);
    }

    void MoveTo(float z)
    {
        const Vector3 place{CitySize / 2, _terrain.HeightAt({CitySize / 2, 0, z}) + 0.5f, z};
        _ball.SetPose(place, {});
        _camera.GetTransform().SetPosition(place + Vector3{0, 2, -5});
    }

    /// All of a frame but the driver's work.
    void Frame()
    {
        Loop::RunFrame(FrameSeconds);
        _list.Build(_camera, PictureQuality::Of(QualityLevel::Medium).ShadowMapSize);
    }

    SceneObject& Root = SceneObject::Create("City");

private:
    static SceneObject& AddStatic(SceneObject& parent, Vector3 position = {})
    {
        SceneObject& object = SceneObject::Create("Thing", &parent);
        object.SetStatic(true);
        object.GetTransform().SetPosition(position);
        return object;
    }

    void AddGround()
    {
        const int side = _ground.HeightmapResolution();
        TerrainBlock<float> heights(side, side);
        for (int z = 0; z < side; ++z)
            for (int x = 0; x < side; ++x)
                heights.At(x, z) = Math::Noise(x * 0.011f, z * 0.009f);
        _ground.SetHeights(0, 0, heights);
        _terrain.GetSceneObject().AddComponent<TerrainCollider>(&_ground);
    }

    void AddSectors()
    {
        MeshBuilder slabs;
        for (int i = 0; i < 400; ++i)
            slabs.At(Vector3{i % 20 * 10.0f - 95, 0, i / 20 * 10.0f - 95}).AddBox({2, 0.1f, 2});
        const MeshData road = slabs.Take();
        AssetWriter writer;
        for (int i = 0; i < SectorsASide * SectorsASide; ++i)
        {
            const Vector3 center = Vector3{i % SectorsASide + 0.5f, 0, i / SectorsASide + 0.5f} * SectorSize;
            const Mesh& mesh = *_roads.emplace_back(std::make_unique<Mesh>(road));
            AddStatic(Root, center).AddComponent<MeshCollider>(_roads.back().get());

            auto& sector = AddStatic(Root, center).AddComponent<Sector>();
            sector.RadiusSector = ViewDistance + SectorSize;
            SceneObject& part = AddStatic(sector.GetSceneObject(), center);
            part.AddComponent<SubSector>();
            part.AddComponent<MeshVisual>();
            part.AddComponent<TextureChanger>().MeshNameFromDB = Format("{0}", i);
            writer.WriteAsset(Format("MeshDB/{0}", i), mesh);
            _parts.push_back(&part);
        }
        writer.SaveTo(_folder);
        Paths::SetAssetOverlay(_folder);
    }

    void AddThing(Vector3 position, bool isHouse)
    {
        position.Y = _terrain.HeightAt(position);
        const int sector = static_cast<int>(position.Z / SectorSize) * SectorsASide + position.X / SectorSize;
        auto& visual = AddStatic(*_parts[sector], position).AddComponent<MeshVisual>();
        visual.Mesh = Catalogue::Get<Mesh>(isHouse ? "meshes/street/BrickHouse" : "meshes/street/Lamp");
        visual.MaxDistance = isHouse ? Math::Infinity : PropDistance;
        _looks.push_back(&visual.GetSceneObject());
        if (isHouse)
            AddStatic(Root, position).AddComponent<BoxCollider>(Vector3{12, 13, 12}, Vector3{0, 9, 0});
    }

    const std::string _folder = Paths::Program() + "/made-up-city";
    TerrainData _ground{801, {CitySize, 30, CitySize}};
    Terrain& _terrain = AddStatic(Root).AddComponent<Terrain>(&_ground);
    Camera& _camera = SceneObject::Create("Camera").AddComponent<Camera>();
    RigidBody& _ball = SceneObject::Create("Ball").AddComponent<RigidBody>();
    std::vector<std::unique_ptr<Mesh>> _roads;
    std::vector<SceneObject*> _parts;
    std::vector<SceneObject*> _looks;
    ResourceManager _meshes;
    SectorManager _sectors;
    DrawList _list;
};

double QuickestFrame(City& city)
{
    double quickest = Math::Infinity;
    for (int round = 0; round < 30; ++round)
    {
        constexpr int Frames = 60;
        const double start = ThreadSeconds();
        for (int frame = 0; frame < Frames; ++frame)
        {
            city.MoveTo(CitySize / 2);
            city.Frame();
        }
        quickest = std::min(quickest, (ThreadSeconds() - start) / Frames);
    }
    return quickest;
}

double AllOverNearest()
{
    City city;
    const double all = QuickestFrame(city);
    city.KeepNearest(1'000);
    return all / QuickestFrame(city);
}

/// Each frame counts with the least that it took in a few crossings, since the machine's noise only adds.
double WorstFrameOverMedian()
{
    constexpr float MetresPerFrame = 200 / 3.6f * FrameSeconds;
    constexpr int WarmUpFrames = 60;
    std::vector<double> frames(CitySize / MetresPerFrame, Math::Infinity);
    for (int crossing = 0; crossing < 3; ++crossing)
    {
        {
            City city;
            city.Stream();
            for (int frame = -WarmUpFrames; frame < std::ssize(frames); ++frame)
            {
                const double start = ThreadSeconds();
                city.MoveTo(std::max(frame, 0) * MetresPerFrame);
                city.Frame();
                if (frame >= 0)
                    frames[frame] = std::min(frames[frame], ThreadSeconds() - start);
                else
                    std::this_thread::sleep_for(std::chrono::milliseconds(2)); // for the first meshes
            }
        }
        Loop::Reset();
    }
    std::ranges::sort(frames);
    return frames.back() / frames[frames.size() / 2];
}

void OffAndOn(benchmark::State& state)
{
    City city;
    city.Frame();
    for (auto _ : state)
        for (const bool isOn : {false, true})
        {
            city.Root.SetActive(isOn);
            city.Frame();
        }
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("City: a frame with 15,000 visuals / with the 1,000 nearest", AllOverNearest, 1.3, "x"),
    Bench::Promise::Amount("City: the worst frame of a crossing at 200 km/h / the median", WorstFrameOverMedian, 4,
                           "x"),
    Bench::Promise::Microseconds("City: switching it off and on", OffAndOn, 50'000),
};
}
