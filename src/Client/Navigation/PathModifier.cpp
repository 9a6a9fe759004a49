/*
 * Finds the Navigator on its own object when enabled and registers there; disabling withdraws it
 * from that same one.
 */
#include "Client/Navigation/PathModifier.h"

#include "Client/Navigation/Navigator.h"

namespace Game
{
DESCRIBE_DERIVED(PathModifier, Component, FIELD(_modifierOrder));

void PathModifier::OnEnabled()
{
    _navigator = GetSceneObject().Find<Navigator>();
    if (_navigator)
        _navigator->RegisterModifier(this);
}

void PathModifier::OnDisabled()
{
    if (_navigator)
        _navigator->UnregisterModifier(this);
}
}
