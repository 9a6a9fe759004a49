/*
 * Moves an upright capsule through the world by sweeping it and sliding along what it hits. A move
 * first frees the capsule from overlaps, then takes the level part of the motion, over steps if it
 * stood on ground, and then the vertical part. All of this happens on a placement of the walker's
 * own; only the result reaches the transform. Whether the vertical part ends on ground decides if
 * the next move may climb steps.
 */
#include "Engine/Physics/CharacterController.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Physics/Simulation/Search.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
using namespace Simulation;

DESCRIBE_TYPE(CharacterController, CapsuleCollider, FIELD(_stepHeight), FIELD(_slopeLimit));

namespace
{
/// The gap it keeps to everything, in metres.
constexpr float Skin = 0.01f;
/// How far behind an edge, and from how high, the surface is looked at.
constexpr float EdgeInset = 0.02f;
constexpr float EdgeLookHeight = 0.1f;
constexpr int MostSlides = 4;

const btVector3 Up(0, 1, 0);

/// The capsule during one move.
class Walker
{
public:
    // The cosine is the least upward part of a normal that counts as level, about 0.71 for 45
    // degrees. The capsule is only referred to, so the shape must outlive the walker.
    Walker(const Shape& shape, float slopeLimit)
        : _capsule(*shape.GetSolid().Convex()), _placement(shape.Placement()),
          _search{.Layers = shape.LayersMet(), .IgnoredBody = shape.Body(), .IgnoredShape = &shape},
          _levelCosine(std::cos(Math::Radians(slopeLimit)))
    {
    }

    const btVector3& Position() const { return _placement.getOrigin(); }

    void LeaveOverlaps()
    {
        _search.VisitNear(Extent::Of(_capsule, _placement), [this](const Shape& shape) {
            // Each push applies at once, so the next shape is measured from the new place.
            _placement.getOrigin() += Probing::WayOut(_capsule, _placement, shape);
        });
    }

    /// Lifts, walks and sets down again. Stays where it was unless that ends in the air or on a step low enough.
    bool WalkOverSteps(const btVector3& motion, float stepHeight)
    {
        const btVector3 start = Position();
        const float feet = Extent::Of(_capsule, _placement).Min.y();
        Advance(Up * stepHeight);
        // A low ceiling may allow less than the full step, and it must come down by no more than
        // it rose.
        const float lift = Position().y() - start.y();
        Walk(motion);
        const std::optional<ShapeHit> landing = Advance(-Up * lift);
        // The rounded bottom can touch an edge with its side, above the height it was lifted to,
        // so the touched point is measured against the old feet.
        if (!landing || (CanStandOn(*landing) && landing->Point.y() - feet <= stepHeight))
            return true;
        _placement.setOrigin(start);
        return false;
    }

    void Walk(btVector3 motion)
    {
        for (int slide = 0; slide < MostSlides; ++slide)
        {
            const std::optional<ShapeHit> hit = Advance(motion);
            if (!hit)
                return;
            // What is too steep acts as a wall, so that pushing against it does not climb it.
            btVector3 normal = hit->Normal;
            if (normal.y() < _levelCosine)
                normal = btVector3(normal.x(), 0, normal.z()).safeNormalize();
            // On a slope gentle enough the normal keeps its upward part, which turns the level
            // motion uphill.
            motion = RestAlong(motion, *hit, normal);
        }
    }

    /// Whether it came down on ground.
    bool RiseOrFall(float height)
    {
        btVector3 motion = Up * height;
        for (int slide = 0; slide < MostSlides; ++slide)
        {
            const std::optional<ShapeHit> hit = Advance(motion);
            if (!hit)
                break;
            // On ground too steep to stand on it goes on and slides down. A height of 0 casts
            // nothing and so never finds ground.
            if (height < 0 && CanStandOn(*hit))
                return true;
            motion = RestAlong(motion, *hit, hit->Normal);
        }
        return false;
    }

private:
    static btVector3 RestAlong(const btVector3& motion, const ShapeHit& hit, const btVector3& normal)
    {
        // Takes off the part already travelled, then what points into the surface. For a motion of
        // (3, 0, 4) stopped after 2 by a wall with normal (-1, 0, 0), (1.8, 0, 2.4) is left, and
        // (0, 0, 2.4) of it remains. A hit implies a motion that is not zero, so the division
        // holds.
        const btVector3 rest = motion * (1 - hit.Distance / motion.length());
        return rest - normal * rest.dot(normal);
    }

    std::optional<ShapeHit> Advance(const btVector3& motion)
    {
        // A motion this small has no usable direction.
        if (motion.fuzzyZero())
            return std::nullopt;
        const Sweep sweep{_capsule, _placement, motion.normalized(), Skin, true};
        const std::optional<ShapeHit> hit = _search.Cast(sweep, motion.length());
        _placement.getOrigin() += hit ? sweep.Direction * hit->Distance : motion;
        return hit;
    }

    /// On the edge of a step the touch is slanted although the step is level.
    bool CanStandOn(const ShapeHit& hit) const
    {
        if (hit.Normal.y() >= _levelCosine)
            return true;
        const btVector3 above = hit.Point - hit.Normal * EdgeInset + Up * EdgeLookHeight;
        // Looks from 0.1 m above the touch, moved 0.02 m inward, 0.12 m down onto the surface
        // itself.
        const std::optional<ShapeHit> top = _search.CastRay(above, -Up, EdgeLookHeight + EdgeInset);
        return top && top->Normal.y() >= _levelCosine;
    }

    const btConvexShape& _capsule;
    btTransform _placement;
    Search _search;
    float _levelCosine;
};
}

void CharacterController::Move(Vector3 motion)
{
    PhysicsWorld::UpToDate();
    const Shape* shape = Shape::Of(*this);
    if (!shape || !shape->IsInWorld() || !motion.IsFinite())
        return;

    Walker walker(*shape, _slopeLimit);
    const btVector3 start = walker.Position();
    walker.LeaveOverlaps();
    // Velocity counts from here, so being pushed out of an overlap does not look like speed.
    const btVector3 freeStart = walker.Position();
    const btVector3 level = ToBullet(motion.WithY(0));
    if (!_isGrounded || !walker.WalkOverSteps(level, _stepHeight))
        walker.Walk(level);
    _isGrounded = walker.RiseOrFall(motion.Y);

    Vector3 travel = FromBullet(walker.Position() - freeStart);
    // With a motion of -0.1 in height, a climb of 0.2 counts as 0, while a fall of 0.1 stays.
    travel.Y = std::min(travel.Y, std::max(motion.Y, 0.0f));
    _velocity = Time::Delta() > 0 ? travel / Time::Delta() : Vector3::Zero;
    // The shape's centre may lie off the transform's origin, so only the difference is carried
    // over.
    GetTransform().SetPosition(GetTransform().Position() + FromBullet(walker.Position() - start));
}

void CharacterController::OnDisabled()
{
    CapsuleCollider::OnDisabled();
    _velocity = {};
    _isGrounded = false;
}
}
