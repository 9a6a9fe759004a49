/*
 * Resizes the rectangle in each frame to the smallest one of its shape that covers the parent.
 */
#include "Client/UI/Layout/CoveringRect.h"

#include "Engine/Canvas/UiRect.h"

namespace Game
{
DESCRIBE_TYPE(CoveringRect, Component, FIELD(_shape));

void CoveringRect::OnFrame()
{
    UiRect& rect = UiRect::Of(*this);
    const Vector2 frame = rect.ParentRect()->Size();
    // At 16 by 9, a parent of 400 by 300 gives max(300, 225), so the rectangle becomes about 533
    // by 300.
    const float height = std::max(frame.Y, frame.X / _shape);
    rect.SetSize({height * _shape, height});
}
}
