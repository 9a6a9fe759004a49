#pragma once

#include "Engine/Scene/Component.h"

#include <span>
#include <vector>

namespace Engine
{
/// Base of components of which there are few, and which the picture must find: keeps those that run in a list.
template <class T>
class ListedComponent : public Component
{
public:
    /// In the order they were enabled.
    static std::span<T* const> Running() { return _running; }

protected:
    void OnEnabled() override { _running.push_back(static_cast<T*>(this)); }
    void OnDisabled() override { std::erase(_running, this); }

private:
    static inline constinit std::vector<T*> _running;
};
}
