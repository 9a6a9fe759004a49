#pragma once

#include "Client/Navigation/NavigationViewBase.h"

namespace Game
{
class UILine;

/// The route on a map. The line's origin is the player, and one of its units is a metre.
class NavigationViewMapRenderer final : public NavigationViewBase
{
    GAME_COMPONENT(NavigationViewMapRenderer, NavigationViewParams)

private:
    void Draw(std::span<const Vector3> ahead, Vector3 player) override;
    bool FollowsPlayer() const override { return true; }

    Ref<UILine> _uiLine;

    std::vector<Vector3> _points;
};
}
