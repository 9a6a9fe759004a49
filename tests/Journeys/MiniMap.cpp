#include "Client/UI/Map/MiniMap.h"
#include "Client/City/CitySpots.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/BigMap.h"
#include "Client/UI/Map/ChunkMapView.h"
#include "Client/UI/Map/MapScroller.h"
#include "Client/UI/Map/MapView.h"
#include "Client/UI/Map/SimpleMap.h"
#include "Client/UI/Map/SimpleMapItem.h"
#include "Client/UI/Widgets/UILine.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Palette.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;

namespace
{
class MiniMap : public Testing::Journey
{
protected:
    static Game::MiniMap& Dial() { return The<Game::MiniMap>(); }
    static IPlayer& Me() { return *Services().Riding.LocalPlayer; }
    static Vector2 OnScreen(const MapMarkHandle& mark) { return mark->GetTransform().Position().XY(); }
    static MapMarkHandle MyMark() { return Dial().GetMarksOfType({MapMarkType::Player}).at(0); }
    static Vector2 Middle() { return UiRect::Of(Dial()).WorldRect().Center(); }
    static float PixelsPerMetre()
    {
        return Dial().GetSceneObject().FindChild("View/Turn/Zoom")->GetTransform().Scale().X;
    }

    template <class Map>
    static Map& OverTheDisplay(const std::string& address)
    {
        Map& map = Instantiate(*Catalogue::Get<Map>(address));
        map.GetSceneObject().SetParent(&The<WorldUiProvider>().GetSceneObject(), Keep::LocalPlacement);
        return map;
    }

    /// The colour of a map's picture under a point of the screen. Throws where there is none.
    static Color PictureAt(const Component& map, Vector2 point)
    {
        for (const Ref<ChunkMapView>& chunk : map.GetSceneObject().FindAllBelow<ChunkMapView>())
            if (const UiRect& rect = chunk->GetRect(); rect.ContainsScreenPoint(point))
            {
                const Texture& texture = *chunk->GetTexture();
                const Vector2 pixel =
                    (rect.ScreenToLocal(point) - rect.LocalRect().Min()) / rect.Width() * texture.Width();
                return texture.GetPixel(static_cast<int>(pixel.X), static_cast<int>(pixel.Y));
            }
        throw std::runtime_error("The map has no picture there");
    }

    /// Metres from the own mark, that way on the screen, to where the picture has clearly another colour; 30 at most.
    static int SameColorTowards(Vector2 direction)
    {
        const Color under = PictureAt(Dial(), OnScreen(MyMark()));
        int metres = 0;
        for (; metres < 30; ++metres)
        {
            const Color there = PictureAt(Dial(), OnScreen(MyMark()) + direction * PixelsPerMetre() * metres);
            if (std::abs(there.R - under.R) + std::abs(there.G - under.G) + std::abs(there.B - under.B) > 0.2f)
                break;
        }
        return metres;
    }
};

TEST_F(MiniMap, TheOwnMarkIsOnTheBikesStreetInAllFourCornersOfTheCity)
{
    World = "Varnholt";
    Start();
    const CitySpots& city = The<CitySpots>();
    for (const Vector2 corner : {Vector2{-1, -1}, Vector2{-1, 1}, Vector2{1, 1}, Vector2{1, -1}})
    {
        SCOPED_TRACE(Format("corner {0} {1}", corner.X, corner.Y));
        std::vector<CityPose> poses;
        for (const auto& [name, line] : city.Streets)
            if (const auto pose = city.OnStreet(name, 30); pose && city.OnStreet(name, 60))
                poses.push_back(*pose);
        const CityPose pose =
            std::ranges::max(poses, {}, [corner](const CityPose& each) { return Dot(each.Position.XZ(), corner); });
        Me().Reset(pose.Position + Vector3::Up, pose.Rotation(), "test");
        Play(Format("pass 2; shot corner{0}{1}.png", corner.X, corner.Y));

        // The street runs up the map, and the mark is on its centre line.
        EXPECT_LT(Distance(OnScreen(MyMark()), Middle()), 0.5f);
        EXPECT_GE(std::min(SameColorTowards(Vector2::Up), SameColorTowards(Vector2::Down)), 15);
        EXPECT_LT(SameColorTowards(Vector2::Left), 15);
        EXPECT_NEAR(SameColorTowards(Vector2::Left), SameColorTowards(Vector2::Right), 2);
    }
}

TEST_F(MiniMap, LeadsToAMissionHalfAMinuteAwayFromEveryStreet)
{
    using enum MapMarkType;
    constexpr float HalfAMinute = 500; // metres, at 60 km/h
    World = "Varnholt";
    Start();
    Play("pass 1");
    const MapMarks offers =
        Dial().GetMarksOfType({DeliveryMission, FollowMission, StuntMission, FastTrack, BikeDeliveryMission});
    const auto nearestTo = [&](Vector3 place) {
        return std::ranges::min(offers, {}, [&](const auto& offer) { return Distance(offer->Position(), place); });
    };
    const auto metresToNearest = [&](const CityPose& pose) {
        return Distance(nearestTo(pose.Position)->Position(), pose.Position);
    };
    const CityPose farthest = std::ranges::max(The<CitySpots>().RespawnPoints, {}, metresToNearest);
    EXPECT_LT(metresToNearest(farthest), HalfAMinute) << farthest.Position.X << " " << farthest.Position.Z;

    Me().Reset(farthest.Position + Vector3::Up, farthest.Rotation(), "test");
    Play("pass 2; shot farthest.png");
    const MapMarkHandle shown = nearestTo(farthest.Position);
    EXPECT_TRUE(shown->GetSceneObject().IsActiveInScene());
    EXPECT_FALSE(shown->Bounded().Value());
}

TEST_F(MiniMap, TurnsAndZoomsWithTheRide)
{
    World = "Varnholt";
    Start();
    const auto north = [] {
        return Dial().GetSceneObject().FindChild("Compass/North")->GetTransform().Position().XY();
    };
    const auto expectWayUp = [&] {
        const Vector3 way = Me().WorldRotation() * Vector3::Forward;
        EXPECT_NEAR(SignedAngle(Vector2::Up, north() - Middle()), SignedAngle(way.XZ(), Vector2::Up), 3);
        EXPECT_LT(Angle(MyMark()->GetSceneObject().FindChild("Arrow")->GetTransform().Up().XY(), Vector2::Up), 3);
    };
    Play("pass 1");
    expectWayUp();
    const Vector2 northAtRest = north();
    const float scaleAtRest = PixelsPerMetre();

    Play("press Up; hold Left 1.5");
    WaitUntil("the bike is fast", [] { return OwnBike().SpeedKilometersPerHour() > 55; });
    expectWayUp();
    EXPECT_GT(Angle(northAtRest - Middle(), north() - Middle()), 10);
    EXPECT_LT(PixelsPerMetre(), scaleAtRest * 0.95f);
    EXPECT_LT(Distance(OnScreen(MyMark()), Middle()), 0.5f);
}

TEST_F(MiniMap, ATrackedMarkIsHeldAtTheEdgeAndItsMarkerLeadsThere)
{
    World = "Varnholt";
    Start();
    Play("pass 1");
    const MapMarkHandle gate = std::ranges::max(Dial().GetMarksOfType({MapMarkType::SpeedCheck}), {},
                                                [](const MapMarkHandle& mark) { return mark->DistanceToTarget(); });
    EXPECT_FALSE(gate->GetSceneObject().IsActiveInScene());

    Services().Missions.Tracker.TryTrackMarker(gate->Code(), gate->Position(), gate->Activity());
    const Quaternion towards = Quaternion::LookRotation((gate->Position() - Me().WorldPosition()).WithY(0));
    Me().Reset(Me().WorldPosition(), towards * Quaternion::FromEuler(0, -90, 0), "test");
    Play("pass 2; expect MiniMap/Tip; expect Markers/Tip; expect no Markers/Distance; shot right.png");
    const Vector2 held = OnScreen(gate) - Middle();
    EXPECT_LT(Angle(held, Vector2::Right), 5);
    EXPECT_NEAR(held.Length() / UiRect::Of(Dial()).WorldRect().Width, 0.4f, 0.06f);
    EXPECT_LT(Angle(gate->GetSceneObject().FindChild("Body/Direction")->GetTransform().Up().XY(), Vector2::Right), 5);

    Me().Reset(Me().WorldPosition(), towards, "test");
    Play("pass 2; expect no Markers/Tip; shot ahead.png");
    Play(Format("expect Markers/'{0}*m'", Math::CeilToInt(Distance(gate->Position(), Me().WorldPosition()))));

    const MapMarkHandle route = Dial().GetMarksOfType({MapMarkType::NavigationPath}).at(0);
    CanvasMesh line;
    route->GetSceneObject().Find<UILine>()->BuildMesh(line, {});
    ASSERT_FALSE(line.Vertices.empty());
    const Vector2 end = route->GetTransform().PointToWorld(Vector3::FromXY(line.Vertices.back().Position)).XY();
    EXPECT_LT(Distance((end - Middle()) / PixelsPerMetre(), Vector2::Up * gate->DistanceToTarget()), 40);

    Me().Reset(gate->Position() + Vector3::Up, towards, "test");
    Play("pass 2; expect no Markers/Badge");
    EXPECT_TRUE(gate->Bounded().Value());
}

TEST_F(MiniMap, TheBigMapOpensOnThePlayerWithEveryPlace)
{
    World = "Varnholt";
    Start();
    Play("pass 1");
    BigMap& map = OverTheDisplay<BigMap>("templates/map/BigMap");
    Disposable shown = map.Init(Services().Interface.Map);
    EXPECT_LT(Distance(map.MapView().WorldFocusPosition().XZ(), Me().WorldPosition().XZ()), 1);
    Play(
        "pass 0.5; shot middle.png; move 700 300; wheel 4; pass 0.2; shot near.png; wheel -20; pass 0.2; shot far.png");
    const std::pair<MapMarkType, size_t> kinds[] = {{MapMarkType::Garage, 3},
                                                    {MapMarkType::SpeedCheck, 6},
                                                    {MapMarkType::JumpCheck, 6},
                                                    {MapMarkType::StuntCheck, 3}};
    for (const auto& [kind, count] : kinds)
    {
        EXPECT_EQ(map.GetMarksOfType({kind}).size(), count);
        EXPECT_EQ(Dial().GetMarksOfType({kind}).size(), count);
    }
    shown.Dispose();
}

TEST_F(MiniMap, MarksFollowWhatThePlayerAchievesAndAGarageIsLeftByItsMark)
{
    Start({.Soft = 50000});
    const auto owned = [] {
        return std::ranges::count_if(Dial().GetMarksOfType({MapMarkType::Garage}), [](const MapMarkHandle& mark) {
            return mark->GetSceneObject().FindChild("Body/Sign/Badge")->Find<Image>()->GetColor() ==
                   Palette::Named("Good");
        });
    };
    const auto progress = [] {
        const MapMarkHandle gate = Dial().GetMarksOfType({MapMarkType::SpeedCheck}).at(0);
        return gate->GetSceneObject().FindChild("Body/Sign/Progress/Text")->Find<Label>()->GetText();
    };
    Play("pass 0.5; shot village.png");
    EXPECT_EQ(owned(), 1);
    EXPECT_THAT(progress(), testing::StartsWith("0/"));

    const Transform& gate = The<SpeedCheck>().GetTransform();
    OwnBike().ResetState(gate.Position() - gate.Forward() * 45, gate.Rotation());
    Play("press Up; wait RecordSet; release Up; pass 0.1");
    EXPECT_THAT(progress(), testing::Not(testing::StartsWith("0/")));

    Play("put at HarbourGarage; click PurchaseGarageWindow/Buy; wait no PurchaseGarageWindow");
    EXPECT_EQ(owned(), 2);
    Play("click EnterGarage; click Ride; wait MapExitFromGarageWindow; shot exit.png;"
         "click MapGaragePointMark/'1'; click MapExitFromGarageWindow/Ride; wait Speedometer; pass 1");
    EXPECT_LT(Dial().SelectPoint("oldtown")->DistanceToTarget(), 4);
}

TEST_F(MiniMap, AnotherRiderIsShownWhereHeIsForAsLongAsHeIsInTheRoom)
{
    Start();
    Testing::SecondGame& other = Join();
    other.Play("hold Up 3; hold Down 1");
    Play("pass 2; shot riders.png");
    const MapMarkHandle mark = Dial().GetMarksOfType({MapMarkType::OtherPlayers}).at(0);
    EXPECT_TRUE(mark->GetSceneObject().IsActiveInScene());
    const float metres = Distance(mark->Position(), Me().WorldPosition());
    EXPECT_GT(metres, 15);
    EXPECT_NEAR((OnScreen(mark) - Middle()).Y / PixelsPerMetre(), metres, 3);

    other.Kill();
    WaitUntil("his mark is gone", [&] { return !mark; });
    EXPECT_TRUE(Dial().GetMarksOfType({MapMarkType::OtherPlayers}).empty());
}

TEST_F(MiniMap, AWindowsStillMapShowsItsMarkersAndOnlyTheLatest)
{
    using Kind = SimpleMapMarkerKind;
    Start();
    SimpleMap& map = OverTheDisplay<SimpleMap>("templates/map/SimpleMap");
    UiRect& frame = UiRect::Of(map);
    frame.SetSize({700, 700});

    Disposable shown =
        map.Init({.Reach = {150, 150},
                  .Markers = {{.Kind = Kind::Route, .Points = {{-120, 0, -120}, {-120, 0, 0}, {0, 0, 0}, {0, 0, 150}}},
                              {.Kind = Kind::StuntZone,
                               .Position = {90, 0, -60},
                               .Points = {{50, 0, -100}, {50, 0, -30}, {140, 0, -30}}},
                              {.Kind = Kind::DeliveryStart, .Position = {-120, 0, -120}},
                              {.Kind = Kind::GarageForSale, .Position = {-60, 0, 60}},
                              {.Kind = Kind::DeliveryEnd, .Position = {0, 0, 150}, .Number = 2}}});
    Play("pass 1; expect SimpleMap/'2'; shot markers.png");
    EXPECT_NO_THROW(PictureAt(map, frame.WorldRect().Center()));
    const Rect north = UiRect::Of(*map.GetSceneObject().FindAllBelow<SimpleMapItem>().back()).WorldRect();
    EXPECT_NEAR(north.Center().X, frame.WorldRect().Center().X, 0.5f);
    EXPECT_NEAR(north.Max().Y, frame.WorldRect().Max().Y - 10, 9);

    shown.Dispose();
    const Vector3 atShore{-180, 0, 0};
    shown = map.Init({.Center = atShore, .Markers = {{.Kind = Kind::Follow, .Position = atShore}}});
    const auto items = map.GetSceneObject().FindAllBelow<SimpleMapItem>();
    ASSERT_EQ(items.size(), 1);
    Play("pass 0.1; shot shore.png");
    const float place = UiRect::Of(*items.front()).WorldRect().Center().X;
    EXPECT_LT(place, frame.WorldRect().Center().X - 20) << "the map is filled with streets, not with the sea";
    EXPECT_GT(place, frame.WorldRect().Min().X);
    shown.Dispose();
}
}
