#include "Client/UI/BikeControls/SettingsControlView.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Engine/Canvas/UiRect.h"

namespace Game
{
DESCRIBE_TYPE(SettingsControlView, Component, FIELD(_controllerType));

void SettingsControlView::Init()
{
    if (!InputParams())
        return;
    const SavableValue<ControlSettingsData>& layout = InputParams()->Settings.ControlSetting(_controllerType);
    Apply(layout.Value());
    layout.Changed().Subscribe([this](const auto& change) { Apply(change.Current); }).AddTo(Disposables());
}

void SettingsControlView::Apply(const ControlSettingsData& layout)
{
    if (!_home)
        _home = UiRect::Of(*this).AnchoredPosition();
    UiRect::Of(*this).SetAnchoredPosition(*_home + Vector2{layout.AnchoredPositionX, layout.AnchoredPositionY});
    GetTransform().SetLocalScale({layout.Size, layout.Size, 1});
}
}
