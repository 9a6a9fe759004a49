#pragma once

#include "Client/UI/Settings/Notifications/AllowedHours.h"
#include "Client/UI/Settings/Notifications/NotificationCategoryView.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class NotificationSystem;

/// Which reminders may come, and when. It edits a copy, which only its button sends to the server.
class NotificationSettingsWindow final : public TypedWindow<NotificationSettingsWindow, Ref<NotificationSystem>>
{
    OBJECT_TYPE(NotificationSettingsWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;
    bool IsAllowedBySystem() const;
    void Refresh() const;
    Task<> OnMainSwitchFlipped(bool isOn);
    Task<> ChangeHours();
    Task<> Save();

    Ref<AnimatedToggleView> _mainStateToggle;
    /// All that counts only while reminders are on.
    Ref<CanvasGroup> _details;
    Ref<TweenAnimation> _availableState;
    Ref<TweenAnimation> _notAvailableState;
    Ref<Label> _timeText;
    Ref<Button> _changeTimeButton;
    Ref<NotificationCategoryView> _categoryTemplate;
    Ref<SceneObject> _categoriesAnchor;
    Ref<Button> _saveButton;

    bool _isEnabled = false;
    AllowedHours _hours;
    NotificationAllowances _allowanceMap;
};
}
