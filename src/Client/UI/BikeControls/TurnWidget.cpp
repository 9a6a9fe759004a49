#include "Client/UI/BikeControls/TurnWidget.h"

#include "Client/UI/BikeControls/SteeringControls.h"

namespace Game
{
DESCRIBE_TYPE(TurnWidget, Component, FIELD(_forms));

void TurnWidget::Init()
{
    SelectedControlType(InputParams().ControlsType);
    for (const auto& [type, form] : _forms)
    {
        form->Init({InputParams().LocalPlayer}).AddTo(Disposables());
        form->DeltaPosition()
            .SkipCurrent()
            .Subscribe([this](Vector2 axes) { _deltaPosition.Execute(axes); })
            .AddTo(Disposables());
    }
}

void TurnWidget::SelectedControlType(ControlType type)
{
    _currentControlType = type;
    for (const auto& [formType, form] : _forms)
        form->GetSceneObject().SetActive(form.Get() == &FormOf(type));
}

void TurnWidget::ChangeSensitivity(ControlType type, int index) const
{
    FormOf(type).ChangeSensitivity(index);
}

SteeringControl& TurnWidget::FormOf(ControlType type) const
{
    const Ref<SteeringControl>* form = _forms.Find(type);
    return form ? **form : *_forms.At(ControlType::Buttons);
}
}
