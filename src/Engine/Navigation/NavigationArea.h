#pragma once

#include "Engine/Navigation/NavigationMesh.h"
#include "Engine/Scene/Component.h"
#include "Engine/Scene/Layers.h"

namespace Engine
{
/// Gives its scene a navigation mesh: the stored one that it names, or else one that it builds from the scene's solid
/// static colliders when it starts.
class NavigationArea final : public Component
{
    OBJECT_TYPE(NavigationArea)

    explicit NavigationArea(Ref<NavigationMesh> stored = nullptr) : _stored(stored) {}

    /// The mesh of the running area that was enabled last, or null.
    static const NavigationMesh* CurrentMesh();

    /// Builds it, if that is still to be done.
    const NavigationMesh& GetMesh();
    /// A new mesh from the scene as it stands, activated or not, whether there is a stored one or not.
    std::unique_ptr<NavigationMesh> Build() const;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;

    Ref<NavigationMesh> _stored;
    LayerMask _layers = LayerMask::All();
    NavigationSettings _settings;
    std::unique_ptr<NavigationMesh> _built;
};
}
