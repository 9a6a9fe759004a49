#include "Client/UI/Settings/Controls/ControlSettingsWindow.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/UI/BikeControls/SettingsControlView.h"
#include "Client/UI/BikeControls/TurnWidget.h"
#include "Client/UI/Settings/Controls/ControlPlacement.h"
#include "Client/UI/Settings/Controls/SettingsDragableControlView.h"
#include "Client/UI/Windows/QuestionWindow.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Slider.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(ControlSettingsWindow, Window, FIELD(_safeAreaRect), FIELD(_headerRect), FIELD(_turnWidget),
              FIELD(_frameTemplate), FIELD(_sizeSlider), FIELD(_sizeText), FIELD(_resetButton), FIELD(_hintVisible),
              FIELD(_sizeVisible));

namespace
{
LocalDataSettings& Settings()
{
    return Window::Client().LocalDataStorage->Settings;
}

std::string PercentText(float slider)
{
    return Format("{0}%", static_cast<int>(slider * 100));
}
}

void ControlSettingsWindow::Init()
{
    _turnWidget->SelectedControlType(InputParams());
    _dragableControles.clear();
    for (const auto& view : _safeAreaRect->GetSceneObject().FindAllBelow<SettingsControlView>(Inactive::Include))
    {
        // Also one that a ride shows only at times.
        view->GetSceneObject().SetActive(true);
        Control& control =
            Client().TemplatePool->Get(_frameTemplate, view, &view->GetSceneObject()).AddTo(Disposables());
        control.ShowFrame(ControlFrame::Yellow);
        control.OnSelected().Subscribe([this, &control] { Select(&control); }).AddTo(Disposables());
        control.OnDragObservable()
            .Subscribe([this, &control](Vector2 pixels) { Drag(control, pixels); })
            .AddTo(Disposables());
        _dragableControles.emplace_back(&control);
    }
    LoadStoredLayouts();

    _selectedControl = nullptr;
    RestartEither(false, _sizeVisible, _hintVisible);
    _sizeSlider->Changed().Subscribe([this](float slider) { Resize(slider); }).AddTo(Disposables());
    _resetButton->SetInteractable(Settings().HaveControlsSettingsChanged());
    OnClick(_resetButton, [this] { Reset(); });
}

void ControlSettingsWindow::LoadStoredLayouts() const
{
    for (const Ref<Control>& control : _dragableControles)
        control->SetLayout(Settings().ControlSetting(control->ControllerType()).Value());
}

void ControlSettingsWindow::Select(Ref<Control> control)
{
    _selectedControl = control;
    RestartEither(control != nullptr, _sizeVisible, _hintVisible);
    ShowFrames();
    if (!control)
        return;
    _sizeSlider->SetValue(ControlPlacement::SliderOf(control->Layout().Size), Notify::No);
    _sizeText->SetText(PercentText(_sizeSlider->Value()));
}

void ControlSettingsWindow::Resize(float slider)
{
    if (!_selectedControl)
        return;
    _selectedControl->SetSize(ControlPlacement::SizeOf(slider));
    _sizeText->SetText(PercentText(slider));
    OnEdited();
}

void ControlSettingsWindow::Drag(Control& control, Vector2 pixels)
{
    const Rect area = AllowedArea();
    const Rect before = control.ScreenRect();
    if (!ControlPlacement::IsInside(before, area))
        control.Move(ControlPlacement::StepInside(before, area));
    else if (ControlPlacement::IsInside(Rect::FromMinSize(before.Min() + pixels, before.Size()), area))
        control.Move(pixels);
    OnEdited();
}

void ControlSettingsWindow::OnEdited() const
{
    ShowFrames();
    _resetButton->SetInteractable(true);
}

void ControlSettingsWindow::Reset()
{
    Settings().LoadControlDefaultSettings();
    LoadStoredLayouts();
    Select(nullptr);
    _resetButton->SetInteractable(false);
}

Rect ControlSettingsWindow::AllowedArea() const
{
    const Rect safe = _safeAreaRect->WorldRect();
    return Rect::FromMinMax(safe.Min(), {safe.Max().X, _headerRect->WorldRect().Y});
}

bool ControlSettingsWindow::IsMisplaced(const Control& control) const
{
    const auto isInTheWay = [&](const Ref<Control>& other) {
        return other->IsShown() && other->ControllerType() != control.ControllerType() &&
               other->ScreenRect().Overlaps(control.ScreenRect());
    };
    return control.IsShown() && (!ControlPlacement::IsInside(control.ScreenRect(), AllowedArea()) ||
                                 std::ranges::any_of(_dragableControles, isInTheWay));
}

void ControlSettingsWindow::ShowFrames() const
{
    for (const Ref<Control>& control : _dragableControles)
        control->ShowFrame(IsMisplaced(*control)         ? ControlFrame::Red
                           : control == _selectedControl ? ControlFrame::Yellow
                                                         : ControlFrame::Gray);
}

void ControlSettingsWindow::OnCloseButtonClicked()
{
    if (std::ranges::any_of(_dragableControles, [this](const Ref<Control>& control) { return IsMisplaced(*control); }))
    {
        ShowFrames();
        AskWhetherToLeave().AddTo(Disposables());
        return;
    }
    for (const Ref<Control>& control : _dragableControles)
    {
        const ControlSettingsData& layout = control->Layout();
        Settings().SaveControlSetting(control->ControllerType(), layout.AnchoredPositionX, layout.AnchoredPositionY,
                                      layout.Size);
    }
    Close();
}

Task<> ControlSettingsWindow::AskWhetherToLeave()
{
    const auto question = QuestionWindow::Ask({.TitleKey = "settings_controls_misplaced_title",
                                               .TextKey = "settings_controls_misplaced_text",
                                               .YesKey = "settings_controls_misplaced_continue",
                                               .NoKey = "settings_controls_misplaced_leave"});
    const std::optional<bool> goesOn = co_await question;
    if (goesOn == false)
        Close();
}
}
