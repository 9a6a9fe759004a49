/*
 * Finds the shapes of the world that a ray, a sweep or a box meets, leaving the exact tests to
 * `Probing`. A cast walks the broad phase along its line; an actor that passes the filter and
 * whose box is met has its admitted shapes tested over the stretch near that box. Without a list
 * for all hits, each hit shortens the cast, so actors beyond it drop out.
 */
#include "Engine/Physics/Simulation/Search.h"

#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Physics/Simulation/Shape.h"

namespace Engine::Simulation
{
namespace
{
/// Stands for an unlimited distance.
constexpr float LongestCast = 1e7f;
/// A cast sets out this far before the box around its target.
constexpr float RunUp = 0.1f;

/// Walks the broad phase along a line. Each shape is tested from just before it, so that the test's numbers are small
/// however far the cast has come. `castAt(skipped, length, shape)` makes that test.
template <class CastAt>
class LineWalk final : public btBroadphaseRayCallback
{
public:
    LineWalk(const Search& search, const Extent& start, const btVector3& direction, std::vector<ShapeHit>* all,
             CastAt castAt)
        : _search(search), _origin((start.Min + start.Max) / 2), _halfSize((start.Max - start.Min) / 2),
          _direction(direction), _all(all), _castAt(castAt)
    {
    }

    std::optional<ShapeHit> Run(float maxDistance)
    {
        // `Probing` needs a finite distance. Bullet's ray test reads this field and the two filled
        // below, so they must be set before it runs.
        m_lambda_max = std::min(maxDistance, LongestCast);
        for (int axis = 0; axis < 3; ++axis)
        {
            m_rayDirectionInverse[axis] = _direction[axis] == 0 ? BT_LARGE_FLOAT : 1 / _direction[axis];
            m_signs[axis] = m_rayDirectionInverse[axis] < 0;
        }
        _maxDistance = m_lambda_max;
        const btVector3 end = _origin + _direction * _maxDistance;
        btBroadphaseInterface& broadphase = PhysicsWorld::Get().Broadphase();
        // Most look for the ground, straight down. Such a line fills its box, which is looked up faster.
        if (_direction.x() == 0 && _direction.z() == 0)
        {
            btVector3 min = _origin;
            btVector3 max = _origin;
            min.setMin(end);
            max.setMax(end);
            broadphase.aabbTest(min - _halfSize, max + _halfSize, *this);
        }
        else
            broadphase.rayTest(_origin, end, *this, -_halfSize, _halfSize);
        return _nearest;
    }

private:
    bool process(const btBroadphaseProxy* proxy) override
    {
        const Actor& actor = Actor::Of(*proxy);
        if (!_search.Admits(actor))
            return true;
        // Growing the actor's box by the mover's half size lets the mover count as a point, so a
        // line test is enough. With that box met at 600..604 and 1000 allowed, a shape is tested
        // from 599.9 over a length of 4.2.
        const Extent reach{proxy->m_aabbMin - _halfSize, proxy->m_aabbMax + _halfSize};
        if (const auto span = Probing::Clip(_origin, _direction, _maxDistance, reach))
            for (const Shape* shape : actor.Shapes)
                if (_search.Admits(*shape))
                    Test(*shape, std::max(0.0f, span->first - RunUp), std::min(span->second + RunUp, _maxDistance));
        return true;
    }

    void Test(const Shape& shape, float from, float to)
    {
        std::optional<ShapeHit> hit = _castAt(from, to - from, shape);
        if (!hit)
            return;
        hit->Distance += from;
        // With a list the limit stays, so farther shapes are reported too; `_nearest` then stays
        // empty and `Run` returns none.
        if (_all)
        {
            _all->push_back(*hit);
            return;
        }
        // No comparison is needed: the test was given no length beyond `_maxDistance`, so this hit
        // is at most as far as the one before.
        _maxDistance = hit->Distance;
        _nearest = hit;
    }

    const Search& _search;
    btVector3 _origin;
    btVector3 _halfSize;
    btVector3 _direction;
    float _maxDistance = 0;
    std::vector<ShapeHit>* _all;
    std::optional<ShapeHit> _nearest;
    CastAt _castAt;
};
}

std::optional<ShapeHit> Search::CastRay(const btVector3& origin, const btVector3& direction, float maxDistance,
                                        std::vector<ShapeHit>* all) const
{
    const auto castAt = [&](float skipped, float length, const Shape& shape) {
        return Probing::CastRay(origin + direction * skipped, direction, length, shape);
    };
    return LineWalk(*this, {origin, origin}, direction, all, castAt).Run(maxDistance);
}

std::optional<ShapeHit> Search::Cast(const Sweep& sweep, float maxDistance, std::vector<ShapeHit>* all) const
{
    const auto castAt = [&](float skipped, float length, const Shape& shape) {
        Sweep rest = sweep;
        rest.Start.getOrigin() += sweep.Direction * skipped;
        return Probing::Cast(rest, length, shape);
    };
    return LineWalk(*this, Extent::Of(sweep.Mover, sweep.Start), sweep.Direction, all, castAt).Run(maxDistance);
}

void Search::VisitNear(const Extent& extent, const std::function<void(const Shape&)>& visit) const
{
    // The shapes of an actor are filtered but not measured against `extent`.
    PhysicsWorld::Get().VisitActors(extent, [&](const Actor& actor) {
        if (Admits(actor))
            for (const Shape* shape : actor.Shapes)
                if (Admits(*shape))
                    visit(*shape);
    });
}

bool Search::Admits(const Actor& actor) const
{
    // One shared layer is enough here, so each shape must still pass its own test.
    if ((actor.Layers & Layers).Bits == 0 || (actor.IsTrigger && !SeesTriggers) || (actor.IsDynamic && !SeesDynamic))
        return false;
    if (!IgnoredBody)
        return true;
    // An actor without a body has a null `Body` and so differs from the ignored one. Bullet's
    // `checkCollideWith` is false for objects that the ignored body was told not to collide with;
    // it is asked only if jointed bodies are to be left out.
    return actor.Body != IgnoredBody && (SeesJointed || IgnoredBody->GetActor().Object->checkCollideWith(actor.Object));
}

bool Search::Admits(const Shape& shape) const
{
    return Layers.Contains(shape.Layer()) && &shape != IgnoredShape;
}
}
