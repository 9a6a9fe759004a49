/*
 * Rebuilds the UI line's points at each redraw as offsets from the player, so an empty route
 * passes on no points.
 */
#include "Client/Navigation/NavigationViewMapRenderer.h"

#include "Client/UI/Widgets/UILine.h"

namespace Game
{
DESCRIBE_TYPE(NavigationViewMapRenderer, NavigationViewBase, FIELD(_uiLine));

void NavigationViewMapRenderer::Draw(std::span<const Vector3> ahead, Vector3 player)
{
    _points.clear();
    for (const Vector3 point : ahead)
        _points.push_back(point - player);
    if (_uiLine)
        _uiLine->SetLinePosition(_points, 0);
}
}
