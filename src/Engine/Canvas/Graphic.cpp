/*
 * Defines constructor and destructor where `GraphicCache` is a complete type, as `unique_ptr`
 * needs.
 */
#include "Engine/Canvas/Graphic.h"

#include "Engine/Canvas/Drawing/CanvasBatcher.h"

namespace Engine
{
DESCRIBE_DERIVED(Graphic, UiElement, FIELD(_color), FIELD(_touchTarget));

Graphic::Graphic() = default;
Graphic::~Graphic() = default;
}
