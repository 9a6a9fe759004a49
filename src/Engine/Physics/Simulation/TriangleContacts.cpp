/*
 * Finds the contacts of a convex shape with a single triangle by measuring the shape's lowest
 * points against the triangle's plane, and leaves edges to the library's general search. Face does
 * the geometry for both the collision algorithm and SmoothSeam: it brings the triangle into the
 * space of the convex shape and picks the side of the plane on which the shape lies. The
 * dispatcher gets its algorithms from the one factory that InstallFaceContacts registers.
 */
#include "Engine/Physics/Simulation/TriangleContacts.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btConvexConvexAlgorithm.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>

namespace Engine::Simulation
{
namespace
{
/// A shape that reaches no deeper than this below a triangle's plane, in metres, is sliding over it.
constexpr float SlidingDepth = 0.05f;
/// Within this, in metres and in the cosine, two planes are one.
constexpr float PlaneTolerance = 1e-3f;

/// A triangle in the space of the convex shape that meets it.
struct Face
{
    Face(const btCollisionObjectWrapper& convex, const btCollisionObjectWrapper& triangle)
    {
        const btTransform toConvex = convex.getWorldTransform().inverseTimes(triangle.getWorldTransform());
        const btVector3* own = static_cast<const btTriangleShape*>(triangle.getCollisionShape())->m_vertices1;
        for (int i = 0; i < 3; ++i)
            Corners[i] = toConvex * own[i];
        // Follows the winding of the corners, which IsOverTriangle relies on. A triangle without
        // area does not lead to a division by zero.
        Front = (toConvex.getBasis() * (own[1] - own[0]).cross(own[2] - own[0])).safeNormalize();

        // The origin of a hull need not be inside it.
        const auto& shape = *static_cast<const btConvexShape*>(convex.getCollisionShape());
        const btVector3 top = shape.localGetSupportVertexNonVirtual(Front);
        const btVector3 bottom = shape.localGetSupportVertexNonVirtual(-Front);
        // Twice the height of the middle, of which only the sign counts. With the top at 1.5 and
        // the bottom at -0.5, the sum is 1: the shape is in front and its lowest point is 0.5
        // deep. A shape behind the plane is pushed out at the back, so triangles have two sides.
        const bool isInFront = Front.dot(top + bottom - 2 * Corners[0]) >= 0;
        Normal = isInFront ? Front : -Front;
        Lowest = isInFront ? bottom : top;
        Middle = (top + bottom) / 2;
    }

    float HeightOf(const btVector3& point) const { return Normal.dot(point - Corners[0]); }
    // Takes `Front`, not `Normal`: with a flipped normal, points inside would count as outside.
    bool IsUnder(const btVector3& point) const { return IsOverTriangle(point, Corners, Front, 0); }

    btVector3 Corners[3];
    btVector3 Front;
    /// On the side of the shape.
    btVector3 Normal;
    // Points of the shape.
    btVector3 Lowest;
    btVector3 Middle;
};

/// Calls `visit` with each point of the shape that it can stand on when `down` is down.
template <class Visit>
void VisitFeet(const btCollisionShape& shape, const btVector3& down, Visit visit)
{
    if (shape.isPolyhedral())
    {
        const auto& polyhedron = static_cast<const btPolyhedralConvexShape&>(shape);
        // The library's box vertices include the margin, while those of a hull lie inside it and
        // have to be moved out.
        const float rounding = shape.getShapeType() == BOX_SHAPE_PROXYTYPE ? 0 : shape.getMargin();
        for (int i = 0; i < polyhedron.getNumVertices(); ++i)
        {
            btVector3 corner;
            polyhedron.getVertex(i, corner);
            visit(corner + down * rounding);
        }
        return;
    }
    // Anything that is not polyhedral is taken for a capsule, which holds for the kinds registered
    // below. Each end gives its lowest point: with radius 0.5, half height 1 and y as the axis, an
    // upright capsule has feet at y = 0.5 and y = -1.5.
    const auto& capsule = static_cast<const btCapsuleShape&>(shape);
    btVector3 end(0, 0, 0);
    end[capsule.getUpAxis()] = capsule.getHalfHeight();
    visit(down * capsule.getRadius() + end);
    visit(down * capsule.getRadius() - end);
}

/// Whether the shape already has as many points as are kept, all in the plane of the face: its edges can add nothing.
bool StandsFirmly(const btPersistentManifold& contacts, const btTransform& placement, const Face& face)
{
    if (contacts.getNumContacts() < MANIFOLD_CACHE_SIZE)
        return false;
    const btVector3 normal = placement.getBasis() * face.Normal;
    for (int i = 0; i < MANIFOLD_CACHE_SIZE; ++i)
    {
        const btManifoldPoint& point = contacts.getContactPoint(i);
        // The manifold keeps world positions, but the face is in the space of the shape.
        const float height = face.HeightOf(placement.invXform(point.m_positionWorldOnB));
        // The normals may differ by about 2.6 degrees and the heights by a millimetre.
        if (point.m_normalWorldOnB.dot(normal) < 1 - PlaneTolerance || std::abs(height) > PlaneTolerance)
            return false;
    }
    return true;
}

class FaceFirstAlgorithm final : public btConvexConvexAlgorithm
{
public:
    using btConvexConvexAlgorithm::btConvexConvexAlgorithm;

    void processCollision(const btCollisionObjectWrapper* convex, const btCollisionObjectWrapper* triangle,
                          const btDispatcherInfo& info, btManifoldResult* result) override
    {
        const Face face(*convex, *triangle);
        const float height = face.HeightOf(face.Lowest);
        // The lowest point is too far above the plane to touch, so no other point needs a look.
        if (height > gContactBreakingThreshold)
            return;

        // What is deep below the plane with its middle elsewhere may be beside the triangle, not in it.
        const bool isOnFace = height > -SlidingDepth || face.IsUnder(face.Middle);
        const btTransform& placement = convex->getWorldTransform();
        // If the shape is not on the face, no foot adds a point and the general search decides
        // alone.
        bool areAllFeetOnFace = isOnFace;
        VisitFeet(*convex->getCollisionShape(), -face.Normal, [&](const btVector3& foot) {
            const float footHeight = face.HeightOf(foot);
            // A foot that is high above the plane, as on a tilted box, does not call for the edge
            // search. Only a near one beside the triangle does.
            if (!isOnFace || footHeight > gContactBreakingThreshold)
                return;
            if (face.IsUnder(foot))
                result->addContactPoint(placement.getBasis() * face.Normal,
                                        placement * (foot - face.Normal * footHeight), footHeight);
            else
                areAllFeetOnFace = false;
        });
        if (!areAllFeetOnFace && !StandsFirmly(*result->getPersistentManifold(), placement, face))
            btConvexConvexAlgorithm::processCollision(convex, triangle, info, result);
    }
};

struct FaceFirstFactory final : btCollisionAlgorithmCreateFunc
{
    btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                   const btCollisionObjectWrapper* convex,
                                                   const btCollisionObjectWrapper* triangle) override
    {
        // The dispatcher also frees the algorithm, so the memory has to come from its own pool.
        void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(FaceFirstAlgorithm));
        // The algorithm keeps a pointer to the solver, so the factory must outlive it. The zeros
        // turn off the library's search for extra points by perturbation.
        return new (memory) FaceFirstAlgorithm(info.m_manifold, info, convex, triangle, &DepthSolver, 0, 0);
    }

    btGjkEpaPenetrationDepthSolver DepthSolver;
};
}

bool IsOverTriangle(const btVector3& point, const btVector3* corners, const btVector3& normal, float tolerance)
{
    for (int i = 0; i < 3; ++i)
    {
        const btVector3 edge = corners[(i + 1) % 3] - corners[i];
        // The distance to the edge times the lengths of edge and normal, negative outside. The
        // height over the plane drops out.
        const float inside = edge.cross(point - corners[i]).dot(normal);
        // Compares squares to spare the roots. For an edge of length 2, a unit normal and a point
        // 0.1 outside, 0.04 is compared with 0.01 at a tolerance of 0.05, which rejects it, and
        // with 0.16 at 0.2, which lets it pass. With no tolerance, a point right on an edge is
        // outside.
        if (inside <= 0 && inside * inside >= tolerance * tolerance * edge.length2() * normal.length2())
            return false;
    }
    return true;
}

void InstallFaceContacts(btCollisionDispatcher& dispatcher)
{
    // Static, because dispatchers and their algorithms keep pointers to it.
    static FaceFirstFactory factory;
    for (const int kind : {BOX_SHAPE_PROXYTYPE, CONVEX_HULL_SHAPE_PROXYTYPE, CAPSULE_SHAPE_PROXYTYPE})
        dispatcher.registerCollisionCreateFunc(kind, TRIANGLE_SHAPE_PROXYTYPE, &factory);
}

void SmoothSeam(btManifoldPoint& point, const btCollisionObjectWrapper& convex,
                const btCollisionObjectWrapper& triangle)
{
    const Face face(convex, triangle);
    // Something this deep has run into the edge rather than slid over it, and keeps its slanted
    // normal.
    if (face.HeightOf(face.Lowest) < -SlidingDepth)
        return;
    point.m_normalWorldOnB = convex.getWorldTransform().getBasis() * face.Normal;
    point.m_distance1 = face.HeightOf(convex.getWorldTransform().invXform(point.m_positionWorldOnA));
    // The point on the shape stays, and its partner is moved onto the plane to fit the new normal
    // and distance.
    point.m_positionWorldOnB = point.m_positionWorldOnA - point.m_normalWorldOnB * point.m_distance1;
    // The library refreshes kept points from their local positions, so the old one would bring the
    // old place back in the next step.
    point.m_localPointB = triangle.getCollisionObject()->getWorldTransform().invXform(point.m_positionWorldOnB);
}
}
