#pragma once

#include "Engine/Canvas/Sprite.h"
#include "Runtime/Game.h"

namespace Game
{
/// The picture of a content record, which names it by the address in its `Preset`.
class IconPreset : public Asset
{
    OBJECT_TYPE(IconPreset)

    Ref<Sprite> Icon() const { return _icon; }

private:
    Ref<Sprite> _icon;
};
}
