#pragma once

#include "Engine/Base/Object.h"

#include <cstddef>
#include <functional>
#include <type_traits>

namespace Engine
{
/// What all `Ref`s share; field tables reach references through it.
class RefBase
{
public:
    RefBase() = default;
    /// `pointer` is the object of `id`, already converted to the type of the `Ref` this will be stored in.
    RefBase(void* pointer, ObjectId id) : _pointer(pointer), _id(id) {}

    explicit operator bool() const { return Object::IsAlive(_id); }
    Object* GetObject() const { return Object::WithId(_id); }
    /// Stays the same after the object is destroyed, so it serves as a key.
    ObjectId GetObjectId() const { return _id; }

protected:
    [[noreturn]] void ThrowNone() const;

    void* _pointer = nullptr;
    ObjectId _id;
};

/// Holds an object without owning it, and reads as none once the object is destroyed. `T` may be an interface that
/// the object implements, and may be incomplete wherever the reference is only stored, copied or read.
/// Following a reference that is none throws; the loop logs that and goes on.
template <class T>
class Ref : public RefBase
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(U* object)
    {
        if (!object)
            return;
        _pointer = const_cast<std::remove_const_t<T>*>(static_cast<T*>(object));
        if constexpr (std::is_base_of_v<Object, U>)
            _id = static_cast<const Object*>(object)->GetObjectId();
        else
            _id = dynamic_cast<const Object&>(*object).GetObjectId();
    }

    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other)
        : RefBase(const_cast<std::remove_const_t<T>*>(static_cast<T*>(other.Get())), other.GetObjectId())
    {
    }

    T* Get() const { return *this ? static_cast<T*>(_pointer) : nullptr; }
    T* operator->() const
    {
        if (!*this)
            ThrowNone();
        return static_cast<T*>(_pointer);
    }
    T& operator*() const { return *operator->(); }

    /// The same object as another of its types, or none.
    template <class U>
    Ref<U> As() const
    {
        return dynamic_cast<U*>(GetObject());
    }

    /// Equal when both were made for the same object, also after its end. Test for none with `!ref`.
    bool operator==(const Ref& other) const { return _id == other._id; }
    bool operator==(std::nullptr_t) const { return !*this; }
};

template <class T>
Ref(T*) -> Ref<T>;
}

template <class T>
struct std::hash<Engine::Ref<T>>
{
    size_t operator()(const Engine::Ref<T>& ref) const { return ref.GetObjectId().Slot; }
};
