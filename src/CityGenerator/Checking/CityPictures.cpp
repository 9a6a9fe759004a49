/*
 * Renders a finished city with a short-lived camera and, for the view from above, paints the
 * traffic network over the result. Each kind of picture sets the screen size first and then goes
 * through one helper for the shot. The overlay is given in world coordinates and fits the picture
 * because camera and drawing share one area. Poses for views from the saddle can be spread over
 * the respawn points, and finished pictures joined into one sheet.
 */
#include "CityGenerator/Checking/CityPictures.h"

#include "CityGenerator/Checking/CityCheck.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Pictures/Drawing.h"
#include "Client/City/ZeltGraph.h"
#include "Engine/Base/Bounds.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game::CityGenerator
{
namespace
{
constexpr int PixelsFromAbove = 1600;
/// Metres.
constexpr float Margin = 50;
constexpr float EyeHeight = 150;

constexpr Color Lane = Color::FromBytes(70, 190, 255);
constexpr Color Way = Color::FromBytes(255, 160, 40);
constexpr Color Link = Color::FromBytes(190, 110, 255);
constexpr Color Place = Color::FromBytes(255, 70, 170);
/// In the order of `LightType`.
constexpr std::array Lamps{Color::Red, Color::Yellow, Color::Green};

// The camera exists for this one picture: `adjust` sets it up before the shot, and it is destroyed
// at once so that it takes no part in the next.
std::unique_ptr<Texture> TakePicture(Vector3 eye, Quaternion rotation, const std::function<void(Camera&)>& adjust)
{
    SceneObject& object = SceneObject::Create("Camera");
    object.GetTransform().SetPose(eye, rotation);
    adjust(object.AddComponent<Camera>());
    std::unique_ptr<Texture> picture = Renderer::TakePicture(Presentation::QualityAt(Presentation::Settings().Quality));
    object.DestroyImmediate();
    return picture;
}

// Gives a square around all waypoints: the longer side of their box plus the margin at both ends.
// Waypoints spread over 300 m by 500 m give 600 m by 600 m around the same centre.
Rect AreaOf(const TrafficCity& city)
{
    std::optional<Bounds> all;
    for (const auto& [id, waypoint] : city.AllWaypoints)
        (all ? *all : all.emplace(Bounds{waypoint.Position})).Encapsulate(waypoint.Position);
    const Bounds box = all.value_or(Bounds());
    const Vector2 size = Vector2::One * (std::max(box.Size.X, box.Size.Z) + 2 * Margin);
    return Rect::FromMinSize(box.Center.XZ() - size / 2, size);
}

void DrawTraffic(const TrafficCity& city, Drawing& drawing)
{
    for (const TrafficRoad& road : city.Roads)
        for (const TrafficLane& lane : road.Lanes)
        {
            const Points points = PointsOf(city, lane.LanePath);
            for (const TrafficIntersectionPath& way : lane.IntersectionPaths)
                drawing.DrawLine(PointsOf(city, way.Path), 1.5f, Way);
            if (lane.NextRoadIndex != TrafficLane::NoRoad)
            {
                const TrafficLane& next = city.Roads[lane.NextRoadIndex].Lanes[lane.LaneIndexOnNextRoad];
                drawing.DrawLine(Points{points.back(), PointsOf(city, next.LanePath).front()}, 2, Link);
            }
            drawing.DrawLine(points, 2, Lane);
            drawing.DrawDot(points.back(), 6, Lane);
        }
    for (const TrafficSidewalk& sidewalk : city.Sidewalks)
        for (const PedestrianWaypoint& waypoint : sidewalk.Waypoints)
            drawing.DrawDot(waypoint.Position, 3, Color::White);
    for (const TrafficLightCluster& cluster : city.LightClusters)
        for (const LightSettings& light : cluster.LightMap.Lights)
            drawing.DrawDot(light.Light->Position(), 10, Lamps[static_cast<size_t>(light.Colors[0])]);
}
}

std::unique_ptr<Texture> PictureFromAbove(SceneObject& root, std::optional<Rect> area)
{
    const TrafficCity& city = Ref(root.Find<ZeltGraph>())->TrafficCity();
    const Rect shown = area ? *area : AreaOf(city);
    // From 150 m up, visuals with a shorter drawing distance would be left out. The change is not
    // undone, so the root keeps it after the call.
    for (const Ref<Visual>& visual : root.FindAllBelow<Visual>())
        visual->MaxDistance = Math::Infinity;

    Screen::SetSize(PixelsFromAbove, PixelsFromAbove);
    std::unique_ptr<Texture> picture =
        TakePicture(Vector3::FromXZ(shown.Center(), EyeHeight), Quaternion::FromEuler(90, 0, 0), [&](Camera& camera) {
            // An orthographic camera takes half the height that it shows. The picture has as many
            // pixels across as up, so a given area must be square for the overlay to lie on it.
            camera.OrthographicSize = shown.Height / 2;
            camera.Background = Color::Black;
        });

    Drawing drawing(*picture, shown);
    DrawTraffic(city, drawing);
    for (const Ref<OnSpot>& place : root.FindAllBelow<OnSpot>())
        drawing.DrawDot(place->GetTransform().Position(), 10, Place);
    return picture;
}

std::unique_ptr<Texture> PictureFromSaddle(Vector2 place, float heading, float height)
{
    // The higher the eye, the more it looks down: to the ground this far ahead.
    constexpr float Ahead = 40;
    const float ground = HeightBelow(Vector3::FromXZ(place, SkyHeight), GroundLayers() | RoadLayers()).value_or(0);
    Screen::SetSize(Screen::DefaultWidth, Screen::DefaultHeight);
    // The pitch follows from the height: an eye 40 m up looks down by 45 degrees, one 2 m up by
    // about 3.
    return TakePicture(Vector3::FromXZ(place, ground + height),
                       Quaternion::FromEuler(Math::Degrees(std::atan2(height, Ahead)), heading, 0), [](Camera&) {});
}

// Takes the pose with the widest gap to those already chosen, beginning with the first. Poses at
// 0, 10 and 100 m on a line come out as 0, 100, 10. Gives fewer than `count` if there are fewer
// respawn points.
std::vector<CityPose> SpreadViews(const SceneObject& root, int count)
{
    const std::vector<CityPose>& poses = Ref(root.Find<CitySpots>())->RespawnPoints;
    std::vector<float> gaps(poses.size(), Math::Infinity);
    std::vector<CityPose> views;
    while (std::ssize(views) < count && views.size() < poses.size())
    {
        views.push_back(poses[std::ranges::max_element(gaps) - gaps.begin()]);
        // A chosen pose now has a gap of 0 to itself, so it is not taken again while another lies
        // apart from the views.
        for (size_t i = 0; i < poses.size(); ++i)
            gaps[i] = std::min(gaps[i], Distance(poses[i].Position, views.back().Position));
    }
    return views;
}

std::unique_ptr<Texture> ContactSheet(std::span<const std::unique_ptr<Texture>> pictures)
{
    constexpr int Columns = 4;
    const int count = static_cast<int>(pictures.size()), rows = (count + Columns - 1) / Columns;
    const int width = Screen::DefaultWidth / 2, height = Screen::DefaultHeight / 2;
    auto sheet = std::make_unique<Texture>(Columns * width, std::max(rows, 1) * height);
    for (int i = 0; i < count; ++i)
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
            {
                // Each pixel is the mean of four, so a picture must have at least the default
                // screen size, as those from the saddle do.
                const auto at = [&](int right, int up) { return pictures[i]->GetPixel(2 * x + right, 2 * y + up); };
                // Pixel rows count from the bottom, so of two rows picture 0 lands in row 1 and
                // picture 4 in row 0.
                sheet->SetPixel(i % Columns * width + x, (rows - 1 - i / Columns) * height + y,
                                (at(0, 0) + at(1, 0) + at(0, 1) + at(1, 1)) * 0.25f);
            }
    return sheet;
}
}
