#pragma once

#include <cstdint>

namespace Engine
{
struct ObjectType;

/// Names one object for all time: a slot is used again, but with a new generation.
struct ObjectId
{
    uint32_t Slot = 0;
    uint32_t Generation = 0;

    bool operator==(const ObjectId&) const = default;
};

/// Base of everything a `Ref` can hold: scene objects, components, assets, and plain objects that others must be able
/// to outlive. Objects are made, referred to and destroyed on the main loop only.
class Object
{
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    ObjectId GetObjectId() const { return _id; }
    bool IsAlive() const { return IsAlive(_id); }
    static bool IsAlive(ObjectId id) { return _generations[id.Slot] == id.Generation; }
    /// The object of an id, or null once it is destroyed.
    static Object* WithId(ObjectId id);
    /// How many objects live; for finding leaks.
    static int LiveCount();

    /// The type as asset files know it (see ObjectType.h), or null if the class was not registered.
    virtual const ObjectType* GetType() const { return nullptr; }

protected:
    /// Makes every `Ref` to this object read as none, ahead of the moment its memory is freed.
    void Expire();

private:
    static const uint32_t* _generations;
    ObjectId _id;
};
}
