#pragma once

#include "Runtime/InitializableComponent.h"

#include <span>

namespace Game
{
class Navigator;

struct NavigationViewParams
{
    Ref<Game::Navigator> Navigator;
};

/// Shows what is left of the navigator's route. A view keeps no route and no place on it: it is handed both.
class NavigationViewBase : public InitializableComponent<NavigationViewParams>
{
    GAME_COMPONENT(NavigationViewBase, NavigationViewParams)

protected:
    void Init() final;

    /// `ahead` begins at the point that the player has passed last, and is empty when there is no route any more.
    virtual void Draw(std::span<const Vector3> ahead, Vector3 player) = 0;
    /// Whether it is also drawn after every frame, and not only when the route changes or a point is passed.
    virtual bool FollowsPlayer() const { return false; }

    /// The leading points that are nearer to the player than `distance`; none unless those are at least two.
    static std::span<const Vector3> Within(float distance, std::span<const Vector3> ahead, Vector3 player);

private:
    void Redraw();
};
}
