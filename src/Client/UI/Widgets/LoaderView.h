#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Game
{
class TweenAnimation;

/// A spinner that covers its parent while something is under way.
class LoaderView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(LoaderView, Unit)

    /// One from the pool over `anchor`, such as the button that was pressed, until the handle is disposed.
    [[nodiscard]] static Disposable Cover(SceneObject& anchor);

private:
    void Init() override;

    Ref<TweenAnimation> _spinTween;
};
}
