#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Rect.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class MeshBuilder;
}

namespace Game
{
/// What a shop sells, painted flat for its windows; an asset in "ZeltResources/Goods".
class ShopGoods final : public Asset
{
    OBJECT_TYPE(ShopGoods)

    struct Part
    {
        RECORD(Part)

        /// Without one it is another each time.
        std::optional<Engine::Color> Color;
        /// Clockwise, on a grid of nine steps a side.
        std::vector<Vector2> Corners;
    };

    /// Fills a window, which is seen from -z. `count` tells neighbouring windows apart.
    void AddTo(MeshBuilder& mesh, Rect window, float z, int count) const;

    /// Metres that the grid is about high.
    float Height = 1;
    /// Convex. Each lies on those before it.
    std::vector<Part> Parts;
};
}
