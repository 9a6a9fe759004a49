#include "Engine/Rendering/Camera.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/City/CitySpots.h"
#include "Client/City/Scenery/Scenery.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Journeys/Fixture/AtSpeed.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
/// Judges what the camera of the world shows by small pictures of it.
class Sight : public Testing::Journey
{
protected:
    static constexpr int Views = 3;
    /// Metres from the camera within which a surface can fill the picture.
    static constexpr float Near = 1.5f;
    /// The shares of the rider that must be seen, and of the picture that something near may take.
    static constexpr float LeastOfRider = 0.25f;
    static constexpr float MostOfPicture = 1.0f / 3;

    /// A bike has room there, and a rider could have come there from the road.
    std::optional<RespawnPointData::AnchorData> RandomPlace()
    {
        constexpr float Aside = 9;
        constexpr Vector3 HalfSize{0.5f, 0.6f, 1.2f};
        const std::vector<RespawnPointData>& roads = Services().Riding.Respawner.RespawnPointsData();
        const Vector3 road = roads[TheRandom.Range(0, static_cast<int>(roads.size()))].Position();
        const Vector3 place =
            OnGround(road + Vector3{TheRandom.Range(-Aside, Aside), 0, TheRandom.Range(-Aside, Aside)});
        const Quaternion heading = Quaternion::FromEuler(0, TheRandom.Range(0.0f, 360.0f), 0);
        const Vector3 way = place - road;
        if (std::abs(way.Y) > 1 || Physics::CastRay({road + Vector3::Up, way}, way.Length()) ||
            !Physics::OverlapBox(place + Vector3::Up, HalfSize, heading).empty())
            return std::nullopt;
        return RespawnPointData::AnchorData{place, heading};
    }

    /// Of the pixels of a picture, those that differ from the other's.
    static float Difference(const Texture& picture, const Texture& other)
    {
        int count = 0;
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = 0; x < picture.Width(); ++x)
            {
                const Color off = picture.GetPixel(x, y) - other.GetPixel(x, y);
                count += std::abs(off.R) + std::abs(off.G) + std::abs(off.B) > 0.02f;
            }
        return static_cast<float>(count) / static_cast<float>(picture.Width() * picture.Height());
    }

    static std::unique_ptr<Texture> Picture()
    {
        return Renderer::TakePicture({.Samples = 1, .ShadowMapSize = 0, .HasSoftShadows = false});
    }

    /// Empty if the picture is a good one.
    std::string FaultOfView()
    {
        const LocalPlayer& player = *Services().Riding.LocalPlayer;
        const auto show = [](const std::vector<Ref<Component>>& components, bool areShown) {
            for (const Ref<Component>& component : components)
                component->SetEnabled(areShown);
        };
        std::vector<Ref<Component>> rider;
        std::vector<Ref<Component>> others;
        const SceneObject& bike = player.Bike().Value()->GetSceneObject();
        const SceneObject& character = player.Character().Value()->View().Skin().Value()->GetSceneObject();
        const bool isCrashed = player.IsCrashed().Value();
        Camera& eye = *The<WorldCamera>().GetCamera();
        for (const Ref<Visual>& visual : Scene::FindAllAnywhere<Visual>())
        {
            const auto isBelow = [&](const SceneObject& root) {
                for (const SceneObject* object = &visual->GetSceneObject(); object; object = object->Parent())
                    if (object == &root)
                        return true;
                return false;
            };
            if (!visual->IsEnabled())
                continue;
            if (isBelow(character) || (!isCrashed && isBelow(bike)))
                rider.emplace_back(visual);
            else if (isBelow(eye.GetSceneObject()) || visual->GetSceneObject().Layer() == Layers::Named("Effects"))
                others.emplace_back(visual);
        }
        for (Canvas* canvas : Canvas::Running())
            others.emplace_back(canvas);
        show(others, false);

        const auto whole = Picture();
        show(rider, false);
        const auto empty = Picture();
        const float seen = Difference(*whole, *empty);
        const float far = std::exchange(eye.Far, Near);
        eye.Background = Color::Black;
        const auto dark = Picture();
        eye.Background = Color::White;
        const auto near = Picture();
        const float covered = 1 - Difference(*dark, *near);

        // Against nothing, for what there is to be seen of him.
        eye.Far = far;
        show(rider, true);
        const LayerMask layers = std::exchange(eye.VisibleLayers, LayersOf(rider));
        const auto alone = Picture();
        show(rider, false);
        const auto nobody = Picture();
        const float visible = Difference(*alone, *nobody);
        eye.VisibleLayers = layers;
        eye.Background = std::nullopt;
        show(rider, true);
        show(others, true);
        if (covered > MostOfPicture)
            return Format("something near covers {0:F2}", covered);
        return seen < LeastOfRider * visible || visible == 0
                   ? Format("{0:F2} of the rider is seen, who takes {1:F4}", seen / visible, visible)
                   : "";
    }

    static LayerMask LayersOf(const std::vector<Ref<Component>>& components)
    {
        LayerMask layers;
        for (const Ref<Component>& component : components)
            layers = layers | LayerMask::Of(component->GetSceneObject().Layer());
        return layers;
    }

    void Judge(const std::string& what)
    {
        ++Pictures;
        const Vector2 size = Screen::Size();
        Screen::SetSize(320, 180);
        const std::string fault = FaultOfView();
        Screen::SetSize(size.X, size.Y);
        if (fault.empty())
            return;
        const Vector3 place = OwnBike().Rigidbody().Position();
        ADD_FAILURE() << Format("{0} {1}, {2} at {3:F1}, {4:F1}, {5:F1}", World, what, fault, place.X, place.Y,
                                place.Z);
        if (++Faults < 60)
            Play(Format("shot {0}-{1}.png", World, Pictures));
    }

    Random TheRandom{1};
    int Pictures = 0;
    int Faults = 0;
};

TEST_F(Sight, WhoCrashesIntoAShopFrontIsSeenThroughItsAwning)
{
    constexpr int Shops = 3;
    World = "Varnholt";
    Start();
    int number = 0;
    for (const Ref<SceneryVisual>& visual : Scene::FindAllAnywhere<SceneryVisual>())
    {
        const auto* house = dynamic_cast<const Scenery*>(visual->Mesh.Get());
        if (!house || house->Wings.empty() || house->Wings[0].Front != FrontKind::Awning || number == Shops)
            continue;
        ++number;
        const Transform& place = visual->GetTransform();
        const Vector3 start = OnGround(place.PointToWorld({0, 0, -house->Wings[0].Size.Y / 2 - 8}));
        Services().Riding.LocalPlayer->Reset(start, place.Rotation(), "test");
        Play("pass 0.3");
        Play("press Up");
        Testing::SetSpeed(OwnBike(), 20);
        WaitUntil("it has crashed", [] { return OwnBike().IsCrashed().Value(); });
        Play("release Up");
        for (int moment = 0; moment < 3; ++moment)
        {
            Play("pass 0.25");
            Judge("before a shop");
        }
        Play(Format("shot shop{0}.png", number));
    }
    EXPECT_EQ(number, Shops);
}

TEST_F(Sight, SoakTheRiderIsSeenWhereverHeStandsAndCrashes)
{
    constexpr float SecondsAfterCrash[] = {0.3f, 0.6f, 0.8f};
    const int places = SoakOr(500, 12);
    for (const char* world : {"Varnholt", "HarbourCircuit", "Village"})
    {
        World = world;
        Start();
        for (int number = 0; number < places / 3;)
        {
            const auto place = RandomPlace();
            if (!place)
                continue;
            ++number;
            for (int view = 0; view < Views; ++view)
            {
                Services().Riding.LocalPlayer->Reset(place->Position, place->Rotation, "test");
                Play("pass 0.6");
                Judge(Format("view {0}", view));
                The<WorldCamera>().SwitchToNextPreset();
            }
            OwnBike().Rigidbody().SetVelocity(place->Rotation * Vector3::Forward * 20);
            for (int frame = 0; frame < 90 && !OwnBike().IsCrashed().Value(); ++frame)
                RunFrames();
            if (!OwnBike().IsCrashed().Value())
                OwnBike().CrushBike();
            for (const float seconds : SecondsAfterCrash)
            {
                Play(Format("pass {0}", seconds));
                Judge("crashed");
            }
        }
    }
    RecordProperty("pictures", Pictures);
}
}
