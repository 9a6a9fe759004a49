/*
 * Compares the shapes that touch in this step with those of the step before and reports what
 * began, goes on or ended. CollectContacts must come first in a step: it moves the last touches to
 * `_previous` and empties the lists, to which CollectTriggers then adds. Deliver sorts the touches
 * by key and walks both lists side by side; `_previous` is in order because it was sorted when it
 * was delivered. Report looks the shapes up again, as listeners that ran before it may have
 * changed them.
 */
#include "Engine/Physics/Simulation/TouchReporter.h"

#include "Engine/Physics/Simulation/BodyState.h"
#include "Engine/Physics/Simulation/Probing.h"
#include "Engine/Physics/Simulation/Shape.h"

namespace Engine::Simulation
{
namespace
{
/// The library keeps points a little before and after they touch; nearer than this, in metres, they count.
constexpr float TouchingGap = 0.01f;

// A point that carried load counts even beyond the gap: at 0.012 m it touches with an impulse of
// 0.5, but not with 0.
bool IsTouching(const btManifoldPoint& point)
{
    return point.getDistance() <= TouchingGap || point.getAppliedImpulse() > 0;
}

uint64_t KeyOf(const Shape& first, const Shape& second)
{
    // Widened before the shift, so that the upper half is not lost: shapes 3 and 7 give 3 * 2^32 +
    // 7. The order of the arguments matters, and callers pass the lower number first.
    return static_cast<uint64_t>(first.Number()) << 32 | second.Number();
}

Ref<RigidBody> BodyOf(const Shape& shape)
{
    return shape.Body() ? &shape.Body()->Owner() : nullptr;
}

Vector3 VelocityOf(const Shape& shape)
{
    // A shape without a body counts as resting. The solver has already changed the current
    // velocities, so the impact is described with the earlier ones.
    return shape.Body() ? FromBullet(shape.Body()->VelocityBeforeStep()) : Vector3::Zero;
}

/// As the manifold's first object sees it; without the colliders and bodies.
Contact Describe(const btPersistentManifold& manifold, const Shape& own, const Shape& other)
{
    Contact contact{.RelativeVelocity = VelocityOf(other) - VelocityOf(own)};
    float largestImpulse = 0;
    for (int i = 0; i < manifold.getNumContacts(); ++i)
    {
        const btManifoldPoint& point = manifold.getContactPoint(i);
        if (!IsTouching(point))
            continue;
        ContactPoint& added = contact.PointStorage[contact.PointCount++];
        // The library's normal points from the second object to the first, so the impulse summed
        // below is the one that pushes `own`.
        added = {FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB)};
        contact.Impulse += added.Normal * point.getAppliedImpulse();
        // Keeps the point with the largest impulse in front: impulses 2, 5, 3 end up as 5, 2, 3.
        // After the swap `added` refers to the other point, so the impulse has to be summed
        // before.
        if (point.getAppliedImpulse() > largestImpulse)
        {
            largestImpulse = point.getAppliedImpulse();
            std::swap(added, contact.PointStorage[0]);
        }
    }
    return contact;
}

void TurnAround(Contact& contact)
{
    // Positions are the same from both sides. Colliders and bodies are left to the caller.
    contact.RelativeVelocity = -contact.RelativeVelocity;
    contact.Impulse = -contact.Impulse;
    for (ContactPoint& point : contact.PointStorage)
        point.Normal = -point.Normal;
}
}

bool TouchReporter::HasListeners(const Shape& shape)
{
    return shape.Owner()._listeners || (shape.Body() && shape.Body()->Owner()._listeners);
}

TouchReporter::Touch& TouchReporter::AddTouch(const Shape& a, const Shape& b)
{
    const bool isInOrder = a.Number() < b.Number();
    const Shape& first = isInOrder ? a : b;
    const Shape& second = isInOrder ? b : a;
    // The reference holds only until the next touch is added, which may move the vector's storage.
    return _touches.emplace_back(Touch{KeyOf(first, second), &first.Owner(), &second.Owner()});
}

void TouchReporter::CollectContacts(btDispatcher& dispatcher)
{
    std::swap(_touches, _previous);
    _touches.clear();
    // The indices in `_previous` lead nowhere from here on, which is why an ended touch is
    // reported without its stored contact.
    _contacts.clear();
    for (int i = 0, count = dispatcher.getNumManifolds(); i < count; ++i)
        AddContact(*dispatcher.getManifoldByIndexInternal(i));
}

void TouchReporter::AddContact(const btPersistentManifold& manifold)
{
    int touching = 0;
    while (touching < manifold.getNumContacts() && !IsTouching(manifold.getContactPoint(touching)))
        ++touching;
    if (touching == manifold.getNumContacts())
        return;

    // A manifold never spans several colliders, and its points were marked with theirs.
    const btManifoldPoint& point = manifold.getContactPoint(touching);
    const Shape& a = *Actor::Of(*manifold.getBody0()).Shapes[point.m_index0];
    const Shape& b = *Actor::Of(*manifold.getBody1()).Shapes[point.m_index1];
    Touch& touch = AddTouch(a, b);
    // A sleeping touch stays in the list, or it would be reported as ended; Deliver only leaves
    // out its continuing reports.
    touch.IsAsleep = !manifold.getBody0()->isActive() && !manifold.getBody1()->isActive();
    // The touch is kept even if nobody listens. Whoever starts to listen later is then told that
    // it continues, not that it begins.
    if (!HasListeners(a) && !HasListeners(b))
        return;

    touch.ContactIndex = static_cast<int>(_contacts.size());
    _contacts.push_back(Describe(manifold, a, b));
    // Describe took the view of `a`, but the stored contact has to fit the touch, whose first
    // shape has the lower number.
    if (b.Number() < a.Number())
        TurnAround(_contacts.back());
}

void TouchReporter::CollectTriggers(btOverlappingPairCache& pairs)
{
    const btBroadphasePairArray& all = pairs.getOverlappingPairArray();
    for (int i = 0; i < all.size(); ++i)
    {
        const Actor* trigger = &Actor::Of(*all[i].m_pProxy0);
        const Actor* other = &Actor::Of(*all[i].m_pProxy1);
        // If both are triggers, the first one stays the volume and the pair is still handled once.
        // If neither is, the check below drops it.
        if (!trigger->IsTrigger)
            std::swap(trigger, other);
        if (!trigger->IsTrigger || !trigger->GetExtent().Overlaps(other->GetExtent()))
            continue;

        // Only the first shape of a trigger is its volume, while each shape of the other actor can
        // give a touch of its own.
        const Shape& volume = *trigger->Shapes[0];
        for (const Shape* shape : other->Shapes)
            if (volume.Meets(*shape) && Probing::Overlaps(*volume.GetSolid().Convex(), volume.Placement(), *shape))
                AddTouch(volume, *shape).IsTrigger = true;
    }
}

void TouchReporter::Deliver()
{
    std::ranges::sort(_touches, {}, &Touch::Key);

    // Ends come first: who goes from one zone into the next is then left in the next.
    const auto isAmong = [](const std::vector<Touch>& touches, size_t& cursor, uint64_t key) {
        // Both lists are sorted, so the cursor never has to go back. With keys 3, 5, 9, a search
        // for 5 stops at 5, and one for 7 then stops at 9 and fails.
        while (cursor < touches.size() && touches[cursor].Key < key)
            ++cursor;
        return cursor < touches.size() && touches[cursor].Key == key;
    };
    size_t cursor = 0;
    for (const Touch& touch : _previous)
        if (!isAmong(_touches, cursor, touch.Key))
            Report(touch, Stage::Ended);

    cursor = 0;
    for (const Touch& touch : _touches)
    {
        if (!isAmong(_previous, cursor, touch.Key))
            Report(touch, Stage::Begun);
        else if (!touch.IsAsleep)
            Report(touch, Stage::Continuing);
    }
}

template <class Tell>
void TouchReporter::TellSide(const Ref<Collider>& collider, const Ref<RigidBody>& body, Tell tell)
{
    if (collider && collider->_listeners)
        tell(*collider->_listeners);
    if (body && body->_listeners)
        tell(*body->_listeners);
}

void TouchReporter::Report(const Touch& touch, Stage stage) const
{
    const Shape* first = touch.First ? Shape::Of(*touch.First) : nullptr;
    const Shape* second = touch.Second ? Shape::Of(*touch.Second) : nullptr;
    // A collider whose shape now has another number no longer fits the key, and the touch is
    // dropped without a report.
    if (!first || !second || KeyOf(*first, *second) != touch.Key || !(HasListeners(*first) || HasListeners(*second)))
        return;

    const Ref<RigidBody> firstBody = BodyOf(*first);
    const Ref<RigidBody> secondBody = BodyOf(*second);
    const auto index = static_cast<size_t>(stage);
    if (touch.IsTrigger)
    {
        TellSide(touch.First, firstBody, [&](auto& listeners) { listeners.Triggers[index].Execute(touch.Second); });
        TellSide(touch.Second, secondBody, [&](auto& listeners) { listeners.Triggers[index].Execute(touch.First); });
        return;
    }
    // Without a description there is nothing to tell: nobody listened when the contacts were
    // collected, and a listener was added since.
    if (stage != Stage::Ended && touch.ContactIndex < 0)
        return;

    // An ended contact has a relative velocity but no points. The others are copied, as the copy
    // is filled in and turned around below.
    Contact contact = stage == Stage::Ended ? Contact{.RelativeVelocity = VelocityOf(*second) - VelocityOf(*first)}
                                            : _contacts[touch.ContactIndex];
    const auto tell = [&](auto& listeners) { listeners.Contacts[index].Execute(contact); };
    contact.OwnCollider = touch.First;
    contact.OtherCollider = touch.Second;
    contact.OtherBody = secondBody;
    TellSide(touch.First, firstBody, tell);

    // `tell` holds the contact by reference, so the second side gets it as changed here. The first
    // side must have been told before.
    TurnAround(contact);
    std::swap(contact.OwnCollider, contact.OtherCollider);
    contact.OtherBody = firstBody;
    TellSide(touch.Second, secondBody, tell);
}
}
