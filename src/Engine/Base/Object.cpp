/*
 * Gives each object a slot and a generation, so that an id can be tested without touching the
 * object. Expiring raises the slot's generation, which outdates the ids given out for it, and
 * frees the slot for a later object. The arrays are shared by all objects and take no lock.
 */
#include "Engine/Base/Object.h"

#include "Engine/Base/Ref.h"

#include <stdexcept>

namespace Engine
{
namespace
{
/// Slot 0 belongs to no object and never has generation 0, so a default id is never alive.
constexpr uint32_t NoneGeneration = 1;

struct Slots
{
    std::vector<uint32_t> Generations{NoneGeneration};
    std::vector<Object*> Objects{nullptr};
    std::vector<uint32_t> Free;
};

Slots& AllSlots()
{
    static Slots& slots = *new Slots; // never freed: static objects may end after it would
    return slots;
}
}

constinit const uint32_t* Object::_generations = &NoneGeneration;

Object::Object()
{
    Slots& slots = AllSlots();
    if (slots.Free.empty())
    {
        slots.Free.push_back(static_cast<uint32_t>(slots.Objects.size()));
        slots.Objects.push_back(nullptr);
        slots.Generations.push_back(1);
        // Growth may move the array, and IsAlive reads through this pointer.
        _generations = slots.Generations.data();
    }
    const uint32_t slot = slots.Free.back();
    slots.Free.pop_back();
    slots.Objects[slot] = this;
    _id = {slot, slots.Generations[slot]};
}

Object::~Object()
{
    Expire();
}

void Object::Expire()
{
    // The object may have expired before its destructor runs; freeing twice would hand one slot to
    // two objects.
    if (!IsAlive())
        return;
    Slots& slots = AllSlots();
    ++slots.Generations[_id.Slot];
    slots.Objects[_id.Slot] = nullptr;
    slots.Free.push_back(_id.Slot);
}

Object* Object::WithId(ObjectId id)
{
    return IsAlive(id) ? AllSlots().Objects[id.Slot] : nullptr;
}

int Object::LiveCount()
{
    const Slots& slots = AllSlots();
    // Slot 0 is never free and holds no object, hence the 1.
    return static_cast<int>(slots.Objects.size() - slots.Free.size()) - 1;
}

void RefBase::ThrowNone() const
{
    throw std::logic_error(_pointer ? "A reference was used after its object was destroyed"
                                    : "A reference was used that was never set");
}
}
