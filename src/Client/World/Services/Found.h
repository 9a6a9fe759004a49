#pragma once

#include "Engine/Base/ObjectType.h"
#include "Engine/Base/Ref.h"

namespace Game
{
/// Holds what one step of a world looks for in the scene and later steps use. Where there is none, whoever reaches for
/// it fails, with a sentence that names what is missing.
template <class T>
class Found
{
public:
    Found& operator=(Ref<T> object)
    {
        _object = object;
        return *this;
    }

    T& operator*() const
    {
        if (!_object)
            throw std::runtime_error("Expected a " + ObjectType::NameOf(typeid(T)) + " in the scene, and it has none");
        return *_object;
    }
    T* operator->() const { return &**this; }

    /// Asked by whoever can do without it.
    explicit operator bool() const { return static_cast<bool>(_object); }

private:
    Ref<T> _object;
};
}
