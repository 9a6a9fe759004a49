/*
 * Strews objects over a yard in loose rows and tints them. The rows follow the longest edge of the
 * ring, and each cell of the grid gets one try, which is dropped if the object would touch a
 * building, an earlier object, an open lot or the rim. Accepted footprints join those of the
 * buildings, so the order of the cells affects the result.
 */
#include "CityGenerator/Blocks/Props.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "Engine/Base/Random.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Instantiate.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Metres from the back of the sidewalk, where fences and obstacles stand.
constexpr float FenceClearance = 3;
/// How far an object may be off its row, as a share of the spacing.
constexpr float Disorder = 0.3f;

Quaternion AlongLongestEdge(PointSpan ring)
{
    // Heights are ignored, and of equally long edges the first wins.
    Vector3 longest;
    for (size_t i = 0; i < ring.size(); ++i)
        if (const Vector3 edge = (ring[(i + 1) % ring.size()] - ring[i]).WithY(0); edge.Length() > longest.Length())
            longest = edge;
    return Quaternion::LookRotation(longest);
}

bool IsWellInside(PointSpan ring, const Footprint& ground)
{
    // Both tests are needed, since a corner far outside the ring also has more than the clearance
    // to its rim.
    const auto isInside = [&](Vector3 corner) {
        return PointInsidePolygon(ring, corner) && GroundDistance(corner, NearestOnRing(ring, corner)) > FenceClearance;
    };
    return std::ranges::all_of(ground, isInside);
}
}

Objects ScatterInYard(PointSpan ring, const Objects& buildings, std::span<const ZeltLot> openLots,
                      const CellSettings& settings, const GroundHeight& groundAt, SceneObject& holder, Random& random)
{
    // The box below starts from the first point, and a spacing of zero or less would keep the
    // loops from ever ending.
    if (settings.YardObjects.empty() || ring.empty() || settings.YardSpacing <= 0)
        return {};
    std::vector<Footprint> taken;
    for (const Ref<SceneObject>& building : buildings)
        if (const std::optional<Footprint> print = VisibleFootprint(*building))
            taken.push_back(*print);

    // The box is measured in the frame of the rows, where the longest edge runs along z. It starts
    // at a ring point, so that the origin is not drawn into it.
    const Quaternion rows = AlongLongestEdge(ring);
    Bounds area{rows.Inverse() * ring[0], {}};
    for (const Vector3 point : ring)
        area.Encapsulate(rows.Inverse() * point);

    Objects made;
    const float spacing = settings.YardSpacing;
    // Tries lie in the middle of the cells: over 20 metres with a spacing of 8 they fall at 4 and
    // 12.
    for (float z = area.Min().Z + spacing / 2; z < area.Max().Z; z += spacing)
        for (float x = area.Min().X + spacing / 2; x < area.Max().X; x += spacing)
        {
            // All random draws of a cell come before its tests, so a rejected try makes the same
            // calls as an accepted one.
            const SceneObject& original = *random.Pick(settings.YardObjects);
            const Vector3 off{random.Range(-Disorder, Disorder), 0, random.Range(-Disorder, Disorder)};
            // With a spacing of 8 an object shifts by up to 2.4 metres along each axis, so
            // neighbours can come close enough to need the overlap test.
            const Vector3 position = rows * (Vector3{x, 0, z} + off * spacing);
            const Quaternion rotation =
                rows * Quaternion::FromEuler(0, 90.0f * static_cast<float>(random.Range(0, 4)), 0);
            // A template without a visible box counts as a default one. The corners are turned
            // about the object's origin before they are moved to its place.
            Footprint ground = FootprintOf(VisibleBox(original).value_or(Bounds()));
            for (Vector3& corner : ground)
                corner = position + rotation * corner;
            const auto isInTheWay = [&](const Footprint& other) { return SATRectangleRectangle(ground, other); };
            if (std::ranges::any_of(taken, isInTheWay) || !IsWellInside(ring, ground) ||
                ContainsOneOfThePointsInLots(openLots, ground))
                continue;
            taken.push_back(ground);
            made.emplace_back(&Instantiate(original, {&holder, position.WithY(groundAt(position)), rotation}));
        }
    return made;
}

void PaintProps(const Objects& props, const std::vector<Color>& colors, Random& random)
{
    // An object without a mesh is passed over before a colour is drawn, and an empty list leaves
    // the tints as they are.
    for (const Ref<SceneObject>& prop : props)
        if (MeshVisual* visual = prop->Find<MeshVisual>(); visual && !colors.empty())
            visual->Tint = random.Pick(colors);
}
}
