/*
 * Caches the world positions of the child objects together with their lowest and highest Y, and
 * answers from that cache. `Refresh` empties it, and the next call of `Points` fills it again. If
 * there is a wall, `Refresh` makes that call itself and builds the wall's mesh from the corners.
 */
#include "Client/Zones/ZoneOutline.h"

#include "Client/Zones/ZeltGeometryUtils.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(ZoneOutline, Component, FIELD(_deltaHeightMin), FIELD(_deltaHeightMax), FIELD(_wall), FIELD(_wallHeight),
              FIELD(_wallDownHeight), FIELD(_isWallSunk));

std::span<const Vector3> ZoneOutline::Points() const
{
    // Without children the heights are not calculated, since that would throw, and the next call
    // looks for children again.
    if (_points.empty() && !GetSceneObject().Children().empty())
    {
        for (const SceneObject* corner : GetSceneObject().Children())
            _points.push_back(corner->GetTransform().Position());
        ZeltGeometryUtils::CalculateMinMaxYForPoints(_points, _minY, _maxY);
    }
    return _points;
}

Vector3 ZoneOutline::Center() const
{
    Vector3 sum;
    for (const Vector3 point : Points())
        sum += point;
    return _points.empty() ? GetTransform().Position() : sum / _points.size();
}

bool ZoneOutline::Contains(Vector3 point, float deltaHeightMin, float deltaHeightMax) const
{
    // This has to come before `_minY` and `_maxY` are read, because it may be what fills them.
    const std::span<const Vector3> points = Points();
    return ZeltGeometryUtils::ContainsPoint(points, point, _minY, _maxY, deltaHeightMin, deltaHeightMax);
}

void ZoneOutline::Refresh()
{
    _points.clear();
    if (!_wall)
        return;
    MeshData wall = _isWallSunk ? BorderGenerator::GenerateCampaignRestrictedArea(Points(), _wallHeight, true)
                                : BorderGenerator::Generate(Points(), _wallHeight, _wallDownHeight, true);
    // The corners are in world space, but the mesh hangs on the wall's object, whose own placement
    // would otherwise be applied on top.
    for (Vector3& position : wall.Positions)
        position = _wall->GetTransform().PointToLocal(position);
    _wallMesh.SetData(std::move(wall));
    _wall->Mesh = &_wallMesh;
    _wall->Refile();
}
}
