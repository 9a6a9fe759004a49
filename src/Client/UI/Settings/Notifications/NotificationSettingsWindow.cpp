#include "Client/UI/Settings/Notifications/NotificationSettingsWindow.h"

#include "Client/Notifications/NotificationSystem.h"
#include "Client/UI/Notices/SettleAndTell.h"
#include "Client/UI/Settings/AnimatedToggleView.h"
#include "Client/UI/Settings/Notifications/NotificationTimePickerWindow.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Client/UI/Windows/QuestionWindow.h"
#include "Engine/Canvas/Canvas.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(NotificationSettingsWindow, Window, FIELD(_mainStateToggle), FIELD(_details), FIELD(_availableState),
              FIELD(_notAvailableState), FIELD(_timeText), FIELD(_changeTimeButton), FIELD(_categoryTemplate),
              FIELD(_categoriesAnchor), FIELD(_saveButton));

namespace
{
Task<std::optional<bool>> AskYesOrNo(const char* textKey)
{
    return QuestionWindow::Ask(
        {.TitleKey = "hud_menu_notifications", .TextKey = textKey, .YesKey = "common_yes", .NoKey = "common_no"});
}
}

void NotificationSettingsWindow::Init()
{
    const UserNotifications& stored = Client().User->Notifications();
    _isEnabled = stored.IsAllowed();
    _hours = {stored.From(), stored.To()};
    _allowanceMap = {};
    for (const auto& [id, allowance] : stored.AllowanceMap())
        _allowanceMap.Set(id, allowance->IsAllowed().Value());

    for (const WebContent::NotificationCategories& category : Client().Content->NotificationCategories)
        Client()
            .TemplatePool->Get(_categoryTemplate, {&category, &_allowanceMap}, _categoriesAnchor.Get())
            .AddTo(Disposables());
    const auto onFlipped = [this](bool isOn) { OnMainSwitchFlipped(isOn).AddTo(Disposables()); };
    _mainStateToggle->Init(_isEnabled && IsAllowedBySystem(), onFlipped).AddTo(Disposables());
    Refresh();

    _saveButton->SetInteractable(true);
    OnClick(_changeTimeButton, [this] { ChangeHours().AddTo(Disposables()); });
    OnClick(_saveButton, [this] { Save().AddTo(Disposables()); });
}

bool NotificationSettingsWindow::IsAllowedBySystem() const
{
    return InputParams()->SystemPermission() == NotificationPermission::Allowed;
}

void NotificationSettingsWindow::Refresh() const
{
    const bool isOn = _isEnabled && IsAllowedBySystem();
    _details->SetInteractable(isOn);
    RestartEither(isOn, _availableState, _notAvailableState);
    _timeText->SetText(AllowedHours::TextOf(_hours.From) + " - " + AllowedHours::TextOf(_hours.To));
}

Task<> NotificationSettingsWindow::OnMainSwitchFlipped(bool isOn)
{
    if (!isOn)
    {
        const auto question = AskYesOrNo("settings_push_info_text2");
        _isEnabled = co_await question != true;
        if (_isEnabled)
            _mainStateToggle->SetValue(true);
    }
    else if (IsAllowedBySystem())
        _isEnabled = true;
    else
    {
        _mainStateToggle->SetValue(false);
        const auto question = AskYesOrNo("settings_push_info_text1");
        if (co_await question == true)
            InputParams()->OpenSettings();
    }
    Refresh();
}

Task<> NotificationSettingsWindow::ChangeHours()
{
    const auto picking = NotificationTimePickerWindow::Ask(_hours);
    const std::optional<AllowedHours> picked = co_await picking;
    _hours = picked.value_or(_hours);
    Refresh();
}

Task<> NotificationSettingsWindow::Save()
{
    _saveButton->SetInteractable(false);
    LoaderView::Cover(_saveButton->GetSceneObject()).AddTo(Disposables());
    UserNotifications& stored = Client().User->Notifications();
    const auto isSaved = [&stored, isAllowed = _isEnabled, allowances = _allowanceMap, hours = _hours] {
        return stored.IsSetTo(isAllowed, allowances, hours.From, hours.To);
    };
    const Task<bool> settled =
        SettleAndTell(*Client().UserDiffHandler, stored.UpdateBatch(_isEnabled, _allowanceMap, _hours.From, _hours.To),
                      isSaved, "settings_err_notsaved");
    co_await settled;
    Close();
}
}
