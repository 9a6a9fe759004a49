/*
 * Finds the bounds of a label's text by carrying two points of each caret through the pose and
 * growing a box around them.
 */
#include "Engine/Canvas/Drawing/Ink.h"

#include "Engine/Base/Text.h"
#include "Engine/Canvas/Label.h"

namespace Engine
{
Rect InkOf(const Label& label, const FlatPose& pose)
{
    Vector2 min = Vector2::One * Math::Infinity;
    Vector2 max = -min;
    // Includes the caret after the last character, so even an empty text has one to measure.
    for (int i = 0; i <= Text::CharacterCount(label.ShownText()); ++i)
    {
        const Rect caret = label.CaretAt(i);
        for (const float height : {0.2f, 0.8f})
        {
            const Vector2 pixel = pose.TransformPoint(caret.PointAt({0, height}));
            min = Min(min, pixel);
            max = Max(max, pixel);
        }
    }
    return Rect::FromMinMax(min, max);
}
}
