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

class EventPreset final : public IconPreset
{
    OBJECT_TYPE(EventPreset)

    /// Shown in the notices of the riding display.
    Ref<Sprite> IconNotification() const { return _iconNotification; }
    /// A scene of such an event, 16 by 9.
    Ref<Sprite> Picture() const { return _picture; }

private:
    Ref<Sprite> _iconNotification;
    Ref<Sprite> _picture;
};

class StuntCategoryPreset final : public IconPreset
{
    OBJECT_TYPE(StuntCategoryPreset)

    /// Shown in the offer of a mission.
    Ref<Sprite> IconWithOutline() const { return _iconWithOutline; }

private:
    Ref<Sprite> _iconWithOutline;
};
}
