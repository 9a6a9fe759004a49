#pragma once

#include "Engine/Base/ObjectType.h"
#include "Runtime/Game.h"

#include <memory>

namespace Game
{
/// Holds what one step makes and others use: a step of the start, of a world, or the `Init` of a component. Where that
/// step has failed, whoever reaches for it fails in turn, with a sentence that names what is missing.
template <class T>
class Made
{
public:
    /// Makes one in place of an earlier one.
    template <class... Arguments>
    T& Make(Arguments&&... arguments)
    {
        _object = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        return *_object;
    }
    void Clear() { _object.reset(); }

    T& operator*() const
    {
        if (!_object)
            throw std::runtime_error("Expected a " + ObjectType::NameOf(typeid(T)) +
                                     ", but the step that makes it has failed or is over");
        return *_object;
    }
    T* operator->() const { return &**this; }

    /// Asked by whoever can do without it.
    explicit operator bool() const { return _object != nullptr; }

private:
    std::unique_ptr<T> _object;
};
}
