#include "Client/UI/Settings/Controls/ControlTypeSettingWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/UI/Settings/Controls/ChoiceButtons.h"
#include "Client/UI/Settings/Controls/ControlSettingsWindow.h"

namespace Game
{
DESCRIBE_TYPE(ControlTypeSettingWindow, Window, FIELD(_configureButton), FIELD(_controlSlots));

namespace
{
const char* AnalyticsNameOf(ControlType type)
{
    switch (type)
    {
    case ControlType::Buttons: return "buttons_1";
    case ControlType::Joystick: return "cross_1";
    case ControlType::Slider: return "slider_1";
    default: return "0";
    }
}
}

void ControlTypeSettingWindow::Init()
{
    Show(InputParams());
    for (const Ref<ControlSlotView>& slot : _controlSlots)
        slot->Clicked().Subscribe([this](ControlType type) { Choose(type); }).AddTo(Disposables());
    OnClick(_configureButton,
            [this] { Client().WindowManager->Show<ControlSettingsWindow>(_acceptedControlType).AddTo(Disposables()); });
}

void ControlTypeSettingWindow::Show(ControlType type)
{
    _acceptedControlType = type;
    for (const Ref<ControlSlotView>& slot : _controlSlots)
        slot->SetSelected(slot->Value() == type);
}

void ControlTypeSettingWindow::Choose(ControlType type)
{
    if (type != InputParams())
        Client().Analytics->SendControlChange(AnalyticsNameOf(InputParams()), AnalyticsNameOf(type), "map");
    Show(type);
    _onSelectedControlType.Execute(type);
}
}
