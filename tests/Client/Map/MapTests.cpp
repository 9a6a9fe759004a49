/*
 * Drives the big map, the mini map and the on-screen markers through a simulated screen, input and
 * tutorial. A fixture keeps the wanted places in one table; map sources read it to build marks,
 * and two commands tell an open map that a code was changed or merely moved. Tests edit the table,
 * fire a command, run frames and then compare marks, positions and pool counts. The tracker, the
 * active mission and the tutorial are shared by whatever a test opens. Two smaller tests at the
 * end need no map: they check the camera's limits and the mini map's fading by numbers alone.
 */
#include "Client/City/CitySpots.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/InterfaceTest.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/IMission.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Map/BigMap.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/UI/Map/MapMarkLooks.h"
#include "Client/UI/Map/MapScroller.h"
#include "Client/UI/Map/MapView.h"
#include "Client/UI/Map/MiniMap.h"
#include "Client/UI/Map/MiniMapFader.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/UI/Map/UIMarkersView.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Records.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Camera.h"

#include <gmock/gmock.h>

using namespace Game;
using testing::ElementsAre;

namespace
{
struct PinParams
{
    std::string Code;
    Vector3 Position;
    MapSurface Surface;
};

/// A mark that can be moved, and counts how often it is placed. One whose code begins with "rider" moves by itself.
class Pin final : public MapMark<PinParams>
{
    GAME_COMPONENT(Pin, PinParams)

    MapMarkType Type() const override { return MapMarkType::Event; }
    // A position given by an update takes precedence over the one that the pin was created with.
    Vector3 Position() const override { return _moved.value_or(InputParams().Position); }
    std::string Code() const override { return InputParams().Code; }
    bool CanMove() const override { return Code().starts_with("rider"); }
    void UpdatePosition(Vector3 position) override { _moved = position; }
    void UpdateVisual() override { ++Placings; }

    int Placings = 0;

private:
    void Init() override
    {
        // Pins are pooled, so a copy may come back with the place of its former use. It has to be
        // forgotten before the base class initialises the mark.
        _moved.reset();
        MapMarkBase::Init();
    }

    std::optional<Vector3> _moved;
};
DESCRIBE_TYPE(Pin, Component);

// A mission of which only the kind varies. Its identifier equals the code of the marks that should
// belong to it, and its place is the middle of the city picture.
struct Errand final : IMission
{
    explicit Errand(MissionType kind) : Kind(kind) {}

    MissionType Type() const override { return Kind; }
    std::string ID() const override { return "errand"; }
    Vector3 Position() const override { return {500, 0, 700}; }
    Vector3 GpsArrowTargetPosition() const override { return Position(); }
    int Reward() const override { return 0; }
    Observable<> Expired() const override { return {}; }
    double TimeLeft() const override { return 0; }
    void Dispose() override {}
    std::string AnalyticsStageCoords() const override { return {}; }
    std::string AnalyticsStageType() const override { return {}; }
    std::string AnalyticsStageMode() const override { return {}; }
    std::string AnalyticsMode() const override { return {}; }
    std::string AnalyticsDifficulty() const override { return {}; }
    int AnalyticsBaseTime() const override { return 0; }
    int AnalyticsActiveTime() const override { return 0; }

    MissionType Kind;
};

class Map : public Testing::InterfaceTest
{
protected:
    Map()
    {
        Client.Tutorial = &Tutorial;
        // The picture spans x from -1000 to 2000 and z from -800 to 2200. Its centre is therefore
        // (500, 700), the place that many tests use to expect a mark in the middle of the screen.
        SceneObject::Create("City").AddComponent<CityMapPicture>().Area = {-1000, -800, 3000, 3000};
        Screen.AddComponent<Canvas>();
        Screen.AddComponent<HitTester>();
        PinTemplate.GetSceneObject().AddComponent<MapMarkLooks>();
    }
    // The opened maps refer to the tracker, missions and other members here. They are closed in
    // the destructor's body because the members are destroyed right after it.
    ~Map() override { Owner.Clear(); }

    /// A map whose one source has a mark for each of `Places`: a pin, or else a garage.
    template <class Surface>
    Surface& Open(const std::string& address, bool hasPins = false)
    {
        // Reads the table anew at each call, so a test must edit it before it announces the
        // change. Codes come in sorted order, which tests that index the marks rely on.
        const auto enumerate = [this, hasPins] {
            std::vector<WantedMapMark> wanted;
            for (const auto& [code, place] : Places)
                wanted.push_back({code,
                                  [this, hasPins, code, place](const MapMarkFactory& marks) -> MapMarkBase& {
                                      if (hasPins)
                                          return marks.Create(Ref(&PinTemplate), {code, place});
                                      return marks.CreateGarage({.Code = code, .WorldPosition = place}, true);
                                  },
                                  Moved.When(code).Map([this, code] { return Places.at(code); })});
            return wanted;
        };
        return Open<Surface>(address, {MapMarkType::Garage, TutorialIndex::BikeCollect, enumerate, Changed});
    }
    template <class Surface>
    Surface& Open(const std::string& address, const MapMarkSource& source)
    {
        Surface& map = Make<Surface>(address);
        map.GetSceneObject().SetParent(&Screen, Keep::LocalPlacement);
        map.Init({.Surface = {.Tracker = &Tracker, .Missions = &Missions},
                  .Sources = {source},
                  .Camera = &Eye,
                  .Districts = &Districts})
            .AddTo(Owner);
        return map;
    }
    BigMap& OpenBigMap(bool hasPins = false) { return Open<BigMap>("templates/map/BigMap", hasPins); }

    static Vector2 OnScreen(const MapMarkHandle& mark) { return mark->GetTransform().Position().XY(); }
    Vector2 Middle() const { return UiRect::Of(Screen).WorldRect().Center(); }

    std::map<std::string, Vector3> Places;
    // Announces a code that was added, removed or has to be made anew.
    ReactiveCommand<std::string> Changed;
    // Carries the code of a mark that stays but has a new place. Each mark listens for its own
    // code and looks the place up in the table, so the code must still be there.
    ReactiveCommand<std::string> Moved;
    TutorialGate Tutorial;
    MarkerPointTracker Tracker{nullptr};
    ActiveMissionObserver Missions{&Windows};
    DistrictsConfig Districts;
    SceneObject& Screen = SceneObject::Create("Screen");
    Camera& Eye = SceneObject::Create("Eye").AddComponent<Camera>();
    Pin& PinTemplate = SceneObject::Create("Pin").AddComponent<Pin>();
};

TEST_F(Map, RegistryGridAndPoolAgreeAfterRandomAddsMovesAndRemovals)
{
    BigMap& map = OpenBigMap(true);
    // The fixed seed makes a failure repeat with the same steps.
    Random random(7);
    for (int step = 0; step < 1000; ++step)
    {
        const std::string code = std::to_string(random.Range(0, 60));
        const bool isThere = Places.contains(code);
        // Written before the choice between moving and removing, because a move reads the new
        // place from the table as soon as it is announced.
        Places[code] = {random.Range(-900.0f, 900.0f), 0, random.Range(-700.0f, 700.0f)};
        const bool moves = isThere && random.Range(0, 2) == 0;
        if (isThere && !moves)
            Places.erase(code);
        (moves ? Moved : Changed).Execute(code);
        // Frames run at every third step, so several changes, even to the same code, fall into one
        // frame. Step 999 runs one too, which leaves nothing pending for the checks below.
        if (step % 3 == 0)
            RunFrames(1);
    }

    const MapMarks marks = map.Marks();
    ASSERT_EQ(marks.size(), Places.size());
    EXPECT_EQ(map.MapView().Marks(), marks);
    for (const MapMarkHandle& mark : marks)
    {
        EXPECT_EQ(mark->Position(), Places.at(mark->Code()));
        const Vector2Int cell = map.CellOf(mark->Position());
        const MapMarks around = map.GetVisibleMarks(cell);
        for (const MapMarkHandle& other : marks)
        {
            const Vector2Int away = map.CellOf(other->Position()) - cell;
            // The count is compared with a truth value: a mark up to 20 cells away on both axes
            // must be listed exactly once, one at 21 cells not at all. A duplicate fails as well.
            EXPECT_EQ(std::ranges::count(around, other), std::max(std::abs(away.X), std::abs(away.Y)) <= 20);
        }
    }
    // The template is found by the search too, hence the one less. Copies not in use must all lie
    // in the pool, or a mark has leaked.
    const auto copies = std::ssize(Scene::FindAllAnywhere<Pin>(Inactive::Include)) - 1;
    EXPECT_EQ(Client.TemplatePool->IdleCount(PinTemplate), copies - std::ssize(marks));
    map.Dispose();
    EXPECT_EQ(Client.TemplatePool->IdleCount(PinTemplate), copies);
}

TEST_F(Map, EachCodeThatChangedInAFrameIsMadeAnewAndItsOldHandleLapses)
{
    Places = {{"a", {}}, {"b", {}}, {"c", {}}};
    BigMap& map = OpenBigMap();
    const MapMarks before = map.Marks();
    map.SelectOnStartPoint("a");
    Changed.Execute("a");
    Changed.Execute("b");
    RunFrames(1);

    // A handle turns false once its mark is gone. The marks of a and b were made anew, while c was
    // not announced and keeps its old one.
    EXPECT_THAT((std::array{bool(before[0]), bool(before[1]), bool(before[2])}), ElementsAre(false, false, true));
    ASSERT_EQ(map.Marks().size(), 3);
    // The selection goes by code, so it passes to the mark that replaced the selected one.
    for (const MapMarkHandle& mark : map.Marks())
        EXPECT_EQ(mark->Selected(), mark->Code() == "a") << mark->Code();
    // An unknown code is refused, but it still clears the former selection.
    EXPECT_FALSE(map.SelectPoint("nowhere"));
    EXPECT_TRUE(std::ranges::none_of(map.Marks(), [](const MapMarkHandle& mark) { return mark->Selected(); }));
}

TEST_F(Map, AMapThatTheTutorialLeftEmptyFillsWhenItIsRedrawn)
{
    Places = {{"a", {500, 0, 700}}};
    Tutorial.Begin();
    Tutorial.SetStep(TutorialIndex::Nitro);
    BigMap& map = OpenBigMap();
    EXPECT_TRUE(map.Marks().empty());

    Tutorial.SetStep(TutorialIndex::BikeCollect);
    // No frame runs before the next check, so the redraw has to fill the map at once.
    Tutorial.ForceMapRedraw();
    ASSERT_EQ(map.Marks().size(), 1);
    EXPECT_LT(Distance(OnScreen(map.Marks()[0]), Middle()), 0.1f);
}

TEST_F(Map, MarksThatMoveAreInPlaceAsSoonAsTheyAreMadeAndWhenTheMapHasJumped)
{
    for (const char* code : {"rider1", "rider2", "rider3", "rider4"})
        Places[code] = {500, 0, 700};
    const MiniMap& map = Open<MiniMap>("templates/hud/MiniMap", true);
    const auto shown = [&map] {
        return std::ranges::count_if(
            map.Marks(), [](const MapMarkHandle& mark) { return mark->GetSceneObject().IsActiveInScene(); });
    };
    // No frame has run yet. Marks that move must be placed on creation, not when their turn comes.
    EXPECT_EQ(shown(), 4);
    MapView& view = *map.GetSceneObject().FindBelow<MapView>();
    // The first place lies far outside the picture, so no rider is in view there. Back at the
    // riders, a single frame must bring all four into view.
    for (const auto& [place, expected] : {std::pair(Vector3(9000, 0, 700), 0), {Places["rider1"], 4}})
    {
        view.ScrollTo(place, true);
        RunFrames(1);
        EXPECT_EQ(shown(), expected);
    }
}

TEST_F(Map, PortionsAreCutAnewWhenTheVisibleMarksChange)
{
    for (int i = 0; i < 25; ++i)
        Places[std::to_string(i)] = {500, 0, 700};
    Places["far"] = {-500, 0, -300};
    BigMap& map = OpenBigMap(true);
    const auto placedIn = [&map](int frames) {
        const std::vector<Ref<Pin>> pins = map.GetSceneObject().FindAllBelow<Pin>();
        // Counters start from zero for every measurement, and a pin placed several times in the
        // span still counts as one.
        for (const Ref<Pin>& pin : pins)
            pin->Placings = 0;
        RunFrames(frames);
        return std::ranges::count_if(pins, [](const Ref<Pin>& pin) { return pin->Placings > 0; });
    };
    // Twenty-five visible marks are placed ten at a time, so a round is 10, 10 and 5. The frames
    // here join it at its second portion, and three frames in a row reach all 25. The far pin is
    // out of view and takes no turn.
    EXPECT_THAT((std::array{placedIn(1), placedIn(1), placedIn(1), placedIn(3)}), ElementsAre(10, 5, 10, 25));

    // After the jump the far pin is the only one in view. Portions still cut from the former 25
    // would place others.
    map.MapView().ScrollTo(Places["far"], true);
    EXPECT_EQ(placedIn(3), 1);
}

TEST_F(Map, TheBigMapIsDraggedZoomedAndClickedAndNamesItsDistrict)
{
    // The first mark lies 100 m right of the map's centre, the second 100 m short of its eastern
    // edge at 2000. Both distances return in the expected screen positions.
    Places = {{"a", {600, 0, 700}}, {"b", {1900, 0, 700}}};
    Districts.Districts["west"].Points = {{0, 0, 0}, {0, 0, 900}, {900, 0, 900}, {900, 0, 0}};
    Districts.Districts["east"].Points = {{900, 0, 0}, {900, 0, 900}, {2000, 0, 900}, {2000, 0, 0}};
    BigMap& map = OpenBigMap();
    MapView& view = map.MapView();
    const MapMarks marks = map.Marks();
    const float markWidth = UiRect::Of(*marks[0].Get()).WorldRect().Width;
    const float zoom = view.ScrollerGrid().CurrentZoom().Value();
    std::vector<std::string> clicked;
    view.MarkClicked().Subscribe([&](const MapMarkHandle& mark) { clicked.push_back(mark->Code()); }).AddTo(Owner);

    Input::Send::PointerTo(Middle());
    Input::Send::Wheel({0, 1});
    RunSeconds(0.6f);
    // One notch of the wheel multiplies the zoom by 1.2, so the mark 100 m from the centre moves
    // outwards by that factor. Its own width must stay the same.
    EXPECT_NEAR(OnScreen(marks[0]).X - Middle().X, 100 * zoom * 1.2f, 0.5f);
    EXPECT_NEAR(UiRect::Of(*marks[0].Get()).WorldRect().Width, markWidth, 0.01f);
    EXPECT_EQ(view.CurrentDistrictTechTitle().Value(), "west");
    Input::Send::Click(OnScreen(marks[0]));
    RunFrames(3);
    EXPECT_THAT(clicked, ElementsAre("a"));

    // With Alt the mouse is two fingers, which part by twice its way.
    Input::Send::PointerTo(Middle() + Vector2::Up * 100);
    Input::Send::Press(Key::Alt);
    Input::Send::Press(Key::MouseLeft);
    RunFrames(2);
    // The pointer goes 50 further up, so the two fingers part by 100, which adds 0.5 to the zoom.
    // The focus must not shift meanwhile.
    Input::Send::PointerTo(Middle() + Vector2::Up * 150);
    RunFrames(2);
    Input::Send::ReleaseAll();
    RunFrames(3);
    EXPECT_NEAR(view.ScrollerGrid().CurrentZoom().Value(), zoom * 1.2f + 0.5f, 0.01f);
    EXPECT_EQ(view.WorldFocusPosition(), (Vector3{500, 0, 700}));

    Input::Send::Press(Key::MouseLeft);
    RunFrames(2);
    // The pointer was at the same height, so the drag is purely sideways. Pulling the map 200 to
    // the left moves the focus to the right by 200 divided by the zoom, in metres.
    Input::Send::PointerTo(Middle() + Vector2{-200, 150});
    RunSeconds(0.5f);
    Input::Send::ReleaseAll();
    EXPECT_NEAR(view.WorldFocusPosition().X, 500 + 200 / view.ScrollerGrid().CurrentZoom().Value(), 5);

    // Zoomed in, the map's edge can still be reached, and not passed.
    RunFrames(2);
    map.SelectOnStartPoint("b");
    RunSeconds(1);
    // The map stops with its edge at the right border of the screen, whose width is twice the
    // middle. The mark, 100 m inside that edge, therefore stays 100 times the zoom away from the
    // border instead of reaching the centre.
    EXPECT_NEAR(OnScreen(marks[1]).X, 2 * Middle().X - 100 * view.ScrollerGrid().CurrentZoom().Value(), 0.5f);
    EXPECT_EQ(view.CurrentDistrictTechTitle().Value(), "east");
}

TEST_F(Map, AMarkThatIsNoLongerTrackedLeavesTheEdge)
{
    Places = {{"far", {1900, 0, 700}}};
    const MapMarkHandle mark = OpenBigMap().Marks().at(0);
    const Vector2 home = OnScreen(mark);
    Tracker.TryTrackCode("far", Places["far"]);
    RunFrames(1);
    // Bounded is true while a mark stands at its own place, and false while it is held at the edge
    // because it is tracked.
    EXPECT_FALSE(mark->Bounded().Value());
    EXPECT_LT(OnScreen(mark).X, 2 * Middle().X);

    Tracker.ClearTrack();
    RunFrames(1);
    // Without tracking the mark must return to exactly the position it had before.
    EXPECT_TRUE(mark->Bounded().Value());
    EXPECT_EQ(OnScreen(mark), home);
}

TEST_F(Map, AMarkerStandsOnItsPlaceOrPointsTheWayAndOnlyTheTrackedOneIsShown)
{
    // Each case gives the place, the side of the screen where the marker is held, and the way its
    // arrow points. No side means that the place is in view and the marker stands on it without an
    // arrow. Side and arrow can differ: behind on the right, the marker is at the right but points
    // mostly down.
    const std::tuple<std::string, Vector3, std::optional<Vector2>, Vector2> cases[] = {
        {"ahead", {0, 0, 100}, std::nullopt, Vector2::Up},
        {"far right", {500, 0, 100}, Vector2::Right, Vector2::Right},
        {"beside", {-100, 0, 0}, Vector2::Left, Vector2::Left},
        {"behind on the right", {30, 0, -100}, Vector2::Right, {0.47f, -0.88f}},
        {"exactly behind", {0, 0, -100}, Vector2::Down, Vector2::Down}};
    for (const auto& [code, place, side, way] : cases)
        Places[code] = place;
    UIMarkersView& markers = Open<UIMarkersView>("templates/hud/Markers");
    // The test has no player, from whom all is 0 m away.
    Records::ReadInto(Json::Parse(R"({"MinDistanceToTarget": 0})"), markers);

    for (const auto& [code, place, side, way] : cases)
    {
        SCOPED_TRACE(code);
        Tracker.TryTrackCode(code, place);
        RunFrames(1);
        // All five places have marks, yet only the tracked one may be active.
        const auto shown = markers.GetSceneObject().FindAllBelow<MapMarkBase>();
        ASSERT_EQ(shown.size(), 1);
        EXPECT_EQ(shown[0]->Code(), code);
        EXPECT_EQ(shown[0]->Bounded().Value(), !side);
        const Vector2 offset = OnScreen(*shown[0]) - Middle();
        const Transform& arrow = At<UiRect>(*shown[0], "Body/Direction").GetTransform();
        EXPECT_EQ(arrow.GetSceneObject().IsActive(), side.has_value());
        // For unit vectors 0.95 allows about 18 degrees and the arrow's 0.99 about 8. A marker
        // without a side is expected above the middle.
        EXPECT_GT(Dot(offset.Normalized(), side.value_or(Vector2::Up)), 0.95f);
        EXPECT_TRUE(!side || Dot(arrow.Up().XY(), way) > 0.99f);
    }
}

TEST_F(Map, AsManyMarkersAreShownAsTheMissionLeadsToButAllOfAnEvent)
{
    bool isEvent = false;
    // What it builds depends on the flag at the time of the call, so marks that already exist keep
    // their kind until the view is filled again.
    const WantedMapMark point{"errand", [&](const MapMarkFactory& marks) -> MapMarkBase& {
                                  if (isEvent)
                                      return marks.Create(Ref(&PinTemplate), {"errand"});
                                  return marks.CreateGarage({.Code = "errand"}, true);
                              }};
    PinTemplate.GetSceneObject().AddComponent<UiRect>();
    UIMarkersView& markers = Open<UIMarkersView>(
        "templates/hud/Markers", {.Kind = MapMarkType::Event, .Enumerate = [&] { return std::vector(3, point); }});
    Records::ReadInto(Json::Parse(R"({"MinDistanceToTarget": 0})"), markers);
    // The tracked code is also the mission's identifier, which ties the three equal points to the
    // active mission.
    Tracker.TryTrackCode("errand", Vector3::One);

    // Three points are on offer each time. The mission's kind limits how many of them appear,
    // except for the event race, whose marks are pins of the event type and all show.
    for (const auto& [kind, shown] : {std::pair{MissionType::Delivery, 3},
                                      {MissionType::FastTrack, 2},
                                      {MissionType::Follow, 1},
                                      {MissionType::EventRaceCity, 3}})
    {
        if (std::exchange(isEvent, kind == MissionType::EventRaceCity) != isEvent)
            markers.FillMarks();
        Missions.SetActiveMission(std::make_shared<Errand>(kind), {}).AddTo(Owner);
        RunFrames(1);
        EXPECT_EQ(markers.GetSceneObject().FindAllBelow<MapMarkBase>().size(), shown) << static_cast<int>(kind);
    }
}

TEST_F(Map, APursuitsStartIsTrackedByItsMissionAndPalesWhileOneRuns)
{
    const auto pursuit = std::make_shared<Errand>(MissionType::Follow);
    const WantedMapMark start{"errand", [pursuit](const MapMarkFactory& marks) -> MapMarkBase& {
                                  return marks.CreateMissionPoint({.Kind = MapMissionPoints::Pursuit,
                                                                   .Code = pursuit->ID(),
                                                                   .Position = pursuit->Position(),
                                                                   .Activity = pursuit});
                              }};
    const BigMap& map = Open<BigMap>("templates/map/BigMap", {.Kind = MapMarkType::FollowMission,
                                                              .Enumerate = [start] { return std::vector{start}; }});
    const MapMarkHandle mark = map.Marks().at(0);
    // The sign must pale and recover as soon as the mission starts and ends, since no frame runs
    // between those steps and the checks.
    const CanvasGroup& sign = At<CanvasGroup>(*mark.Get(), "Body/Sign");
    EXPECT_LT(Distance(OnScreen(mark), Middle()), 0.1f);
    Tracker.TryTrackActivity(*pursuit);
    EXPECT_TRUE(mark->IsTracked() && mark->Selected());

    Disposable running = Missions.SetActiveMission(pursuit, {});
    EXPECT_LT(sign.Alpha(), 0.5f);
    running.Dispose();
    EXPECT_EQ(sign.Alpha(), 1);
}

TEST_F(Map, TheBigMapLeavesRoomForAPanelAndHoldsItsTrackedMarkBesideIt)
{
    // Only 100 m from the western edge, so this mark would lie far to the left and shows where the
    // view holds it.
    Places = {{"west", {-900, 0, 700}}};
    const BigMap& map = OpenBigMap();
    Tracker.TryTrackCode("west", Places["west"]);
    // The part of the screen that the panel leaves free. In normal size the view begins at its
    // left border and keeps the tracked mark inside it; expanded, the view begins at 0 and the
    // mark moves left into the panel's former room.
    const Rect panelLeftOut = At<UiRect>(map, "Narrow").WorldRect();
    map.SetNormalMapViewSize();
    RunFrames(2);
    EXPECT_NEAR(UiRect::Of(map.MapView()).WorldRect().X, panelLeftOut.X, 0.5f);
    EXPECT_TRUE(panelLeftOut.Contains(OnScreen(map.Marks().at(0))));

    map.SetExpandMapViewSize();
    RunFrames(2);
    EXPECT_NEAR(UiRect::Of(map.MapView()).WorldRect().X, 0, 0.5f);
    EXPECT_LT(OnScreen(map.Marks().at(0)).X, panelLeftOut.X);
}

TEST_F(Map, APressOnTheMiniMapOpensOneMapOnceTheTutorialAllowsIt)
{
    auto& dial = Make<MiniMapUiProvider>("templates/hud/MiniMap");
    dial.GetSceneObject().SetParent(&Screen, Keep::LocalPlacement);
    std::string log;
    // Opening hands back a handle whose disposal closes the map, so the log shows the order of
    // both.
    const auto openMap = [&log] {
        log += "open ";
        return Disposable::FromAction([&log] { log += "close "; });
    };
    Disposable shown = dial.Init({.OpenMap = openMap});
    Tutorial.Begin();
    // The first press comes too early in the tutorial and opens nothing, the second opens a map.
    // The third closes that map before it opens another, and disposing of the dial closes the
    // last, so two are never open together.
    for (const int step : {TutorialIndex::Nitro, TutorialIndex::BikeCollect, TutorialIndex::BikeCollect})
    {
        Tutorial.SetStep(step);
        RunFrames(1);
        Input::Send::Click(UiRect::Of(dial).WorldRect().Center());
        RunSeconds(1);
    }
    shown.Dispose();
    EXPECT_EQ(log, "open close open close ");
}

TEST_F(Map, TheCameraSeesNoMoreThanTheMap)
{
    MapVirtualCamera camera;
    // The limit is 800 by 400. A width of 1000 at aspect 2 would need 1000 by 500 and is cut to
    // the limit. At aspect 1.5 the height binds, which leaves 600 by 400, and a width of 300 fits
    // as it is.
    for (const auto& [width, aspect, size] :
         {std::tuple(1000.0f, 2.0f, Vector2{800, 400}), {1000, 1.5f, {600, 400}}, {300, 1.5f, {300, 200}}})
    {
        camera.SetVisibleWorldWidth(width, aspect, {800, 400});
        EXPECT_EQ(camera.VisibleWorldRect().Size(), size);
    }
}

TEST(MiniMapFading, BeginsAfterItsDelayAndTakesTheTimeOfItsCause)
{
    struct Case
    {
        float Speed;
        bool IsSteeringLeft;
        float Seconds;
        float Alpha;
    };
    // At speed 120 nothing happens for half a second, then the alpha falls by 0.7 within a second:
    // after 1 s it is 1 - 0.5 * 0.7 = 0.65. Steering left gets down to 0.3 in that time. A speed
    // of 100 is too low to fade.
    for (const Case& ride : {Case{100, false, 2, 1},
                             {120, false, 0.5f, 1},
                             {120, false, 1, 0.65f},
                             {120, false, 2, 0.3f},
                             {80, true, 1, 0.3f}})
    {
        MiniMapFader fader({.UseSpeedTrigger = true, .UseTurnTrigger = true});
        const auto after = [&fader](float seconds, float speed, bool isSteeringLeft) {
            // An eighth of a second is exact in binary, so the loop makes exactly the steps
            // intended, for example four for half a second.
            for (; seconds > 0; seconds -= 0.125f)
                fader.Step(0.125f, speed, isSteeringLeft);
            // A step of no time reads the alpha without moving it on.
            return fader.Step(0, speed, isSteeringLeft);
        };
        EXPECT_NEAR(after(ride.Seconds, ride.Speed, ride.IsSteeringLeft), ride.Alpha, 1e-4f) << ride.Seconds;
        EXPECT_NEAR(after(1, 0, false), 1, 1e-4f);
    }
}
}
