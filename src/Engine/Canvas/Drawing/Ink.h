#pragma once

#include "Engine/Canvas/Drawing/DrawOrder.h"

namespace Engine
{
class Label;

/// The pixels that the letters take, which is often less than the label's rectangle.
Rect InkOf(const Label& label, const FlatPose& pose);
}
