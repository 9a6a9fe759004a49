#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Camera;
}

namespace Game
{
/// Something short-lived that is shown over the scene. It goes back to the pool when it is disposed.
class EffectView : public ClientInitializableComponent<>
{
public:
    /// x and y in pixels, z the depth. As it stands here, the effect goes to that point of the screen.
    virtual void OnSpawnEffect(Vector3 screenPosition) { GetTransform().SetPosition(screenPosition.WithZ(0)); }
};

struct UIEffectViewParams
{
    Ref<Engine::Camera> Camera;
};

/// The layer of the riding display that effects are spawned on; "templates/hud/Effects".
class UIEffectView final : public ClientInitializableComponent<UIEffectViewParams>
{
    GAME_COMPONENT(UIEffectView, UIEffectViewParams)

    /// One new effect for each template of that class, where the camera sees `worldPosition`. Those that nobody has
    /// disposed end with the layer.
    template <std::derived_from<EffectView> T>
    std::vector<Ref<T>> GetEffects(Vector3 worldPosition)
    {
        std::vector<Ref<T>> spawned;
        for (const Ref<EffectView>& original : _effects)
            if (dynamic_cast<const T*>(original.Get()))
                spawned.emplace_back(static_cast<T*>(&Spawn(*original, worldPosition)));
        return spawned;
    }

private:
    void Init() override;
    EffectView& Spawn(const EffectView& original, Vector3 worldPosition);

    std::vector<Ref<EffectView>> _effects;
};
}
