#include "Engine/Physics/Simulation/Solver.h"

#include "Engine/Physics/Simulation/Actor.h"
#include "Engine/Physics/Simulation/Surfaces.h"
#include "Engine/Physics/Simulation/TriangleContacts.h"

namespace Engine::Simulation
{
namespace
{
/// Slower impacts, in metres per second, do not bounce, so a bouncy body comes to rest.
constexpr float SlowestBounce = 1;
/// Deeper overlaps, in metres, are undone by moving the bodies, which throws nothing.
constexpr float DeepestSoftOverlap = 0.01f;
/// The search tree keeps this many half sizes free ahead of what moves, so that a car's way changes it only now and
/// then.
constexpr float RoomAhead = 1;

void FindContacts(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info)
{
    if (!Actor::Of(*pair.m_pProxy0).IsTrigger && !Actor::Of(*pair.m_pProxy1).IsTrigger)
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
}
}

Solver::Solver()
{
    InstallSurfaceRules();
    InstallFaceContacts(_dispatcher);
    _broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&_filter);
    _broadphase.setVelocityPrediction(RoomAhead);
    // Else it files a hundredth of a city's colliders anew in every step for as long as cars stop and go.
    _broadphase.m_fupdates = 0;
    _dispatcher.setNearCallback(FindContacts);
    _dispatcher.setDispatcherFlags(0); // contact points are kept equally long, whatever the size of the shapes
    _dynamics.setGravity({0, 0, 0});

    btContactSolverInfo& tuning = _dynamics.getSolverInfo();
    tuning.m_restitutionVelocityThreshold = SlowestBounce;
    tuning.m_splitImpulsePenetrationThreshold = -DeepestSoftOverlap;
}

bool Solver::PairFilter::needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const
{
    const Actor& a = Actor::Of(*first);
    const Actor& b = Actor::Of(*second);
    if ((a.LayersMet & b.Layers).Bits == 0 || (a.Body && a.Body == b.Body))
        return false;
    if (a.IsTrigger || b.IsTrigger)
        return a.IsMover || b.IsMover;
    return a.IsDynamic || b.IsDynamic;
}
}
