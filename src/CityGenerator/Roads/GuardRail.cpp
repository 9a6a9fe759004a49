/*
 * Builds a guard rail along a line as two objects, the posts and, as their child, the rail.
 */
#include "CityGenerator/Roads/GuardRail.h"

#include "CityGenerator/Geometry/Extrusions.h"
#include "CityGenerator/Geometry/Profiles.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game::CityGenerator::ZeltUtils
{
/// Metres beyond which a post is thinner than a pixel.
constexpr float PostDistance = 160;

SceneObject& GenerateGuardRailandPost(SceneObject* parent, PointSpan line, bool leftFacing, Ref<Material> railMat,
                                      Ref<Material> postMat, bool addCollider)
{
    // Reversing the line moves the rail to its other side, so one profile serves for both.
    const Points path = leftFacing ? Reversed(line) : Points(line.begin(), line.end());
    MeshData rail = ExtrudeRail(GenerateGuardRailShape(), path);

    // The post is extruded once and copied to each point, turned to the direction of the line
    // there.
    const MeshData post = ExtrudePrint(GenerateGuardPostShape(), BeamHeight);
    MeshData posts;
    for (size_t i = 0; i < path.size(); ++i)
    {
        const Vector3 direction = StepAt(path, i).Normalized();
        const float setBack = i + 1 == path.size() ? 2 * BeamWidth : 0; // the last stands inside the rail's end
        Append(posts, post, path[i] - direction * setBack, HeadingOf(direction));
    }

    SceneObject& guard = AddSurface(parent, "RailGuard", std::move(posts), {.Material = postMat});
    // The limit is set on the posts' visual alone, and the rail has its own.
    guard.Find<Visual>()->MaxDistance = PostDistance;
    AddSurface(&guard, "Rail", std::move(rail), {.Material = railMat, .IsSolid = addCollider});
    return guard;
}
}
