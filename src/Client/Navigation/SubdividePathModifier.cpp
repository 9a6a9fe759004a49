/*
 * Process counts the points that the cut route needs, resizes the path and fills it in place from
 * its end. PiecesBetween decides the cuts in both passes, and must give the same answer in each
 * for the count to fit. New points go through OnGround, while the corners keep their places.
 */
#include "Client/Navigation/SubdividePathModifier.h"

#include "Client/Navigation/NavigationPath.h"
#include "Client/Navigation/NavigatorSettings.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Physics.h"

namespace Game
{
DESCRIBE_TYPE(SubdividePathModifier, PathModifier, FIELD(_navigationSettings), FIELD(_distanceThreshold),
              FIELD(_groundFindingMethod), FIELD(_raycastHeightOffset), FIELD(_verticalOffset), FIELD(_groundLayerMask),
              FIELD(_samplePositionRadius));

namespace
{
/// Metres.
constexpr float RayLength = 100;
}

void SubdividePathModifier::Process(NavigationPath& path)
{
    const int corners = path.Count();
    if (!path.IsValid() || corners < 2)
        return;
    int count = 1;
    for (int corner = 1; corner < corners; ++corner)
        count += PiecesBetween(path.PointAt(corner - 1), path.PointAt(corner));
    // The corners are read back from the storage below, so this relies on UpdatePath to keep them.
    path.UpdatePath(count, path.Status());

    // From the back, so that no corner is overwritten before it has been read.
    const std::span<Vector3> points = path.Storage();
    for (int corner = corners - 1; corner > 0; --corner)
    {
        const Vector3 from = points[corner - 1];
        const Vector3 to = points[corner];
        const int pieces = PiecesBetween(from, to);
        // Each segment has at least one piece, so this index is never below corner, and
        // points[corner - 1] is still unread. The first point is not written at all.
        points[--count] = to;
        for (int piece = pieces - 1; piece > 0; --piece)
            points[--count] = OnGround(Lerp(from, to, static_cast<float>(piece) / static_cast<float>(pieces)));
    }
}

int SubdividePathModifier::PiecesBetween(Vector3 from, Vector3 to) const
{
    const float longest = _navigationSettings->MaxDistanceBetweenPoints;
    const float length = Distance(from, to);
    const bool hasBothEnds = !Approximately(from, Vector3::Zero) && !Approximately(to, Vector3::Zero);
    // With a length of 10 and a threshold of 0.5, a segment of 10.4 stays whole, one of 25 becomes
    // two pieces of 12.5, and one of 19 is still a single piece, since the quotient is cut down. A
    // segment that touches the world's origin is not cut.
    return hasBothEnds && length > longest + _distanceThreshold ? Math::TruncateToInt(length / longest) : 1;
}

Vector3 SubdividePathModifier::OnGround(Vector3 point) const
{
    if (_groundFindingMethod == GroundFindingMethods::NavigationMesh)
    {
        const NavigationMesh* mesh = NavigationArea::CurrentMesh();
        return mesh ? mesh->NearestPoint(point, _samplePositionRadius).value_or(point) : point;
    }
    // With an offset of 10 the ray reaches from 10 metres above the point to 90 below it.
    const std::optional<CastHit> hit = Physics::CastRay({point + Vector3::Up * _raycastHeightOffset, Vector3::Down},
                                                        RayLength, {.Layers = _groundLayerMask});
    return hit ? hit->Point + Vector3::Up * _verticalOffset : point;
}
}
