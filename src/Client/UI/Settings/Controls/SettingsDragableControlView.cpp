#include "Client/UI/Settings/Controls/SettingsDragableControlView.h"

#include "Client/UI/BikeControls/SettingsControlView.h"
#include "Engine/Canvas/UiRect.h"

namespace Game
{
DESCRIBE_TYPE(SettingsDragableControlView, Component, FIELD(_frames));

ControlUIElementType SettingsDragableControlView::ControllerType() const
{
    return InputParams()->ControllerType();
}

void SettingsDragableControlView::SetLayout(const ControlSettingsData& layout)
{
    _layout = layout;
    InputParams()->Apply(_layout);
}

void SettingsDragableControlView::SetSize(float size)
{
    _layout.Size = size;
    InputParams()->Apply(_layout);
}

void SettingsDragableControlView::Move(Vector2 pixels)
{
    const UiRect& ground = *UiRect::Of(*InputParams()).ParentRect();
    const Vector2 step = ground.ScreenToLocal(pixels) - ground.ScreenToLocal({});
    _layout.AnchoredPositionX += step.X;
    _layout.AnchoredPositionY += step.Y;
    InputParams()->Apply(_layout);
}

Rect SettingsDragableControlView::ScreenRect() const
{
    return UiRect::Of(*InputParams()).WorldRect();
}
}
