/*
 * Builds what carries a raised road: a trough along its underside and beams down to the ground.
 * `FindRaisedPoints` picks the stretches of a line that stand clear of the ground, and
 * `GenerateRoadSupport` builds the support under the line it is given. `CreateBoxMesh` makes the
 * parts of the beams, and `SetDiamondPlate` relies on the order in which it adds a box's sides.
 */
#include "CityGenerator/Roads/RoadSupport.h"

#include "CityGenerator/Geometry/Extrusions.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Physics/Physics.h"

namespace Game::CityGenerator
{
DESCRIBE(SupportSettings, FIELD(SideWidth), FIELD(SideHeight), FIELD(BeamBaseWidth), FIELD(BeamBaseHeight),
         FIELD(BeamSpacing));

namespace ZeltUtils
{
namespace
{
// Metres above the ground from which a point counts as raised.
constexpr float RaisedHeight = 0.25f;
constexpr float InchesPerMetre = 39.3701f;
/// Where the back's corners begin among those of a box.
constexpr size_t BackOfBox = 12;

Points TroughProfile(float baseWidth, const SupportSettings& settings)
{
    // A base of 6 m with sides 0.5 m wide and 1 m high has its inner walls at 3 m, its outer ones
    // at 3.5 m and its floor at 0.5 m.
    const float inner = baseWidth / 2;
    const float outer = inner + settings.SideWidth;
    const float top = settings.SideHeight;
    return {{outer, 0},        {outer, top},  {inner, top},  {inner, top / 2},
            {-inner, top / 2}, {-inner, top}, {-outer, top}, {-outer, 0}};
}

bool IsOverRoad(Vector3 place, float width)
{
    // A box is cast rather than a ray, so that a road which only the beam's edge would touch
    // counts too.
    return Physics::CastBox({place + Vector3::Up * SkyHeight, Vector3::Down}, Vector3::One * (width / 2), {},
                            Math::Infinity, {.Layers = RoadLayers()})
        .has_value();
}

MeshData BeamUnder(Vector3 top, Vector3 direction, float baseWidth, const SupportSettings& settings)
{
    const std::optional<float> ground = HeightBelow(top + Vector3::Up * SkyHeight, GroundLayers());
    // The length is measured from the top, but the column hangs below the cap, so its foot goes
    // deeper than the ground by the cap's height and `GroundClearance`. Where no ground is found,
    // the column has no height and only the cap shows.
    const float column = ground ? std::max(0.0f, top.Y - (*ground - GroundClearance)) : 0;
    const float cap = settings.BeamBaseHeight;
    // Without the slope of the road the beam stands upright.
    const Quaternion axes = Quaternion::LookRotation(direction.WithY(0));

    MeshData beam;
    Append(beam, CreateBoxMesh({baseWidth, cap, 2 * settings.BeamBaseWidth}, axes), top + Vector3::Down * (cap / 2));
    Append(beam, CreateBoxMesh({baseWidth, column, settings.BeamBaseWidth}, axes),
           top + Vector3::Down * (cap + column / 2));
    return beam;
}
}

std::vector<Points> FindRaisedPoints(PointSpan spline, LayerMask ground)
{
    std::vector<Points> runs;
    bool isOpen = false;
    for (size_t i = 0; i < spline.size(); ++i)
    {
        const std::optional<float> height = HeightBelow(spline[i] + Vector3::Up * SkyHeight, ground);
        // A point without ground neither opens nor ends a run, and is left out of it.
        if (!height)
            continue;
        const bool isRaised = spline[i].Y - *height >= RaisedHeight;
        // A run takes in the point before it and, when it ends, two points that are no longer
        // raised. Of six points with only 2 and 3 raised, it holds 1 to 5. Runs close to each
        // other can therefore share points.
        if (isRaised && !isOpen)
            runs.push_back(i > 0 ? Points{spline[i - 1]} : Points{});
        if (isRaised || isOpen)
            runs.back().push_back(spline[i]);
        if (!isRaised && isOpen && i + 1 < spline.size())
            runs.back().push_back(spline[i + 1]);
        isOpen = isRaised;
    }
    return runs;
}

SceneObject& GenerateRoadSupport(SceneObject* parent, PointSpan spline, float baseWidth,
                                 const SupportSettings& settings, Ref<Material> material)
{
    if (!material)
        material = LoadMaterial("Concrete");
    if (!material)
        LogSink::Warning("No concrete material found");
    const SurfaceStyle style{.Material = material, .Layer = "Building", .IsSolid = true};

    // The trough's floor lies at half the height of its sides, so this puts the floor
    // `GroundClearance` below the line.
    const Points lowered = Moved(spline, Vector3::Down * (settings.SideHeight / 2 + GroundClearance));
    SceneObject& base =
        AddSurface(parent, "SupportBase", ExtrudeRail(TroughProfile(baseWidth, settings), lowered), style);
    const Points places = CalculatePointsAlongPath(lowered, settings.BeamSpacing);
    // The last place gets no beam: places at 0, 20 and 40 m give beams at 0 and 20.
    for (size_t i = 0; i + 1 < places.size(); ++i)
        if (!IsOverRoad(places[i], settings.BeamBaseWidth))
            AddSurface(&base, "SupportBeam", BeamUnder(places[i], StepAt(places, i), baseWidth, settings), style);
    return base;
}

MeshData CreateBoxMesh(Vector3 size, Quaternion axes, bool convertFromInches)
{
    // Half the size on each axis, as the corners are counted from the box's middle. A size of
    // 39.3701 inches gives 0.5 m.
    const Vector3 half = size / (convertFromInches ? 2 * InchesPerMetre : 2);
    const Vector3 r = axes * Vector3::Right * half.X;
    const Vector3 u = Vector3::Up * half.Y;
    const Vector3 f = axes * Vector3::Forward * half.Z;

    MeshData box;
    // The sides are added as top, bottom, front, back, right and left, with four corners each.
    // `BackOfBox` depends on this order.
    AddQuad(box, -r + f + u, r + f + u, r - f + u, -r - f + u);
    // The corners run as they do on the top, so the last argument turns the side to face down.
    AddQuad(box, -r + f - u, r + f - u, r - f - u, -r - f - u, true);
    AddQuad(box, r + f + u, -r + f + u, -r + f - u, r + f - u);
    AddQuad(box, -r - f + u, r - f + u, r - f - u, -r - f - u);
    AddQuad(box, r - f + u, r + f + u, r + f - u, r - f - u);
    AddQuad(box, -r + f + u, -r - f + u, -r - f - u, -r + f - u);
    return box;
}

SceneObject& SetDiamondPlate(SceneObject& owner, const MeshData& box, Ref<Material> material)
{
    constexpr float Gap = 0.0001618f;
    // The plate is made once, and later calls only give it a new mesh. If the owner has children
    // already, the first of them is taken for the plate.
    if (owner.Children().empty())
        CreateObject("DiamondPlate", &owner)
            .GetTransform()
            .SetPosition(owner.GetTransform().Position() + Vector3::Back * Gap);

    // `box` must come from `CreateBoxMesh` or have its sides in the same order, with at least 16
    // corners.
    const PointSpan back = PointSpan(box.Positions).subspan(BackOfBox, 4);
    MeshData quad;
    AddQuad(quad, back[0], back[1], back[2], back[3]);
    SceneObject& plate = *owner.Children()[0];
    SetSurface(plate, std::move(quad), {.Material = material});
    return plate;
}
}
}
