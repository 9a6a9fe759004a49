/*
 * Three ways to draw the points that NavigationViewBase hands over. The line copies them all,
 * while the ribbon and the instanced meshes first shorten them with Within. Each Draw replaces
 * what the last one left, so an empty span clears the view.
 */
#include "Client/Navigation/NavigationViews.h"

#include "Client/Zones/BorderGenerator.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Rendering/Visuals/Ribbons.h"

namespace Game
{
DESCRIBE_TYPE(NavigationViewLine, NavigationViewBase, FIELD(_lineRenderer));
DESCRIBE_TYPE(NavigationViewRibbonMesh, NavigationViewBase, FIELD(_drawingDistance), FIELD(_height),
              FIELD(_meshHolder));
DESCRIBE_TYPE(NavigationViewInstancedMesh, NavigationViewBase, FIELD(_drawDistance), FIELD(_visual));

void NavigationViewLine::Draw(std::span<const Vector3> ahead, Vector3)
{
    if (_lineRenderer)
        _lineRenderer->Points.assign(ahead.begin(), ahead.end());
}

void NavigationViewRibbonMesh::Draw(std::span<const Vector3> ahead, Vector3 player)
{
    const std::span<const Vector3> near = Within(_drawingDistance, ahead, player);
    _zonePoints.assign(near.begin(), near.end());
    // ZonePoints is already empty here too. Past this line there are at least two points.
    if (near.empty())
        return _mesh.Clear();
    // Slides the copied start along the first segment until it is level with the player: from
    // (0,0,0) towards (10,0,0), with the player at (4,0,3), it becomes (4,0,0). The route itself
    // is not changed.
    _zonePoints[0] += Project(player - near[0], near[1] - near[0]);
    _mesh.SetData(BorderGenerator::Generate(_zonePoints, _height, 0, false));
    _meshHolder->Mesh = &_mesh;
}

void NavigationViewInstancedMesh::Draw(std::span<const Vector3> ahead, Vector3 player)
{
    // In metres. From the camera a nearer one sticks out on both sides of the rider's helmet.
    constexpr float BehindRider = 17;
    if (!_visual)
        return;
    const std::span<const Vector3> near = Within(_drawDistance, ahead, player);
    _visual->Instances.clear();
    for (size_t index = 0; index < near.size(); ++index)
    {
        if (Distance(near[index], player) < BehindRider)
            continue;
        // The last point has no next one and takes the direction of the segment before it: of four
        // points, index 1 faces along 1 to 2, and index 3 along 2 to 3.
        const size_t next = std::min(index + 1, near.size() - 1);
        const Quaternion facing = Quaternion::LookRotation(near[next] - near[next - 1]);
        _visual->Instances.push_back({Matrix4::FromPose(near[index], facing), Color()});
    }
}
}
