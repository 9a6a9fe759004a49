/*
 * Answers Bullet's questions during the search for contacts through callbacks that are global, so
 * they hold for every world in the process. The user pointer of a collision shape leads back to
 * its collider, whose layers can rule out a pair of parts and whose material sets the friction and
 * bounce of a new point.
 */
#include "Engine/Physics/Simulation/Surfaces.h"

#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Physics/Simulation/TriangleContacts.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

namespace Engine::Simulation
{
namespace
{
bool PartsMeet(const btCollisionShape* first, const btCollisionShape* second)
{
    const auto* a = static_cast<const Shape*>(first->getUserPointer());
    const auto* b = static_cast<const Shape*>(second->getUserPointer());
    return !a || !b || a->Meets(*b); // a whole body is asked again part by part
}

const Shape& ShapeOf(const btCollisionObjectWrapper* piece)
{
    // A single triangle of a mesh has no user pointer, so the search climbs to the shape that
    // holds it. Some shape on the way up must have one.
    while (!piece->getCollisionShape()->getUserPointer())
        piece = piece->m_parent;
    return *static_cast<const Shape*>(piece->getCollisionShape()->getUserPointer());
}

float Mix(SurfaceMix rule, float a, float b)
{
    switch (rule)
    {
    case SurfaceMix::Minimum: return std::min(a, b);
    case SurfaceMix::Multiply: return a * b;
    case SurfaceMix::Maximum: return std::max(a, b);
    default: return (a + b) / 2;
    }
}

const SurfaceFeel& FeelOf(const Shape& shape)
{
    // Static, because a reference to it is returned.
    static constexpr SurfaceFeel plain;
    const PhysicsMaterial* material = shape.Owner().Material().Get();
    return material ? *material : plain;
}

bool OnPointAdded(btManifoldPoint& point, const btCollisionObjectWrapper* first, int, int,
                  const btCollisionObjectWrapper* second, int, int)
{
    const Shape& a = ShapeOf(first);
    const Shape& b = ShapeOf(second);
    point.m_index0 = a.IndexInActor();
    point.m_index1 = b.IndexInActor();

    const SurfaceFeel& feelA = FeelOf(a);
    const SurfaceFeel& feelB = FeelOf(b);
    // The rule with the greater enum value wins, so the order of the two colliders does not
    // matter. Frictions 0.4 and 0.8 give 0.32 when multiplied and 0.6 when averaged.
    point.m_combinedFriction = Mix(std::max(feelA.FrictionMix, feelB.FrictionMix), feelA.Friction, feelB.Friction);
    point.m_combinedRestitution =
        Mix(std::max(feelA.BouncinessMix, feelB.BouncinessMix), feelA.Bounciness, feelB.Bounciness);

    if (second->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE)
        SmoothSeam(point, *first, *second);
    return true;
}
}

void InstallSurfaceRules()
{
    // Bullet calls this only if at least one of the two objects has the custom material callback
    // flag.
    gContactAddedCallback = OnPointAdded;
    gCompoundChildShapePairCallback = PartsMeet;
    gCompoundCompoundChildShapePairCallback = PartsMeet;
}
}
