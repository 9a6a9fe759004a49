#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class NavigationPath;
class Navigator;

class IPathModifier
{
public:
    /// The lowest runs first.
    virtual int Order() const = 0;
    virtual void Process(NavigationPath& path) = 0;

protected:
    ~IPathModifier() = default;
};

/// While it is enabled, it works over each route of the `Navigator` on its object.
class PathModifier : public Component, public IPathModifier
{
    RECORD(PathModifier)

    int Order() const final { return _modifierOrder; }

private:
    void OnEnabled() final;
    void OnDisabled() final;

    int _modifierOrder = 0;

    Ref<Navigator> _navigator;
};
}
