#pragma once

#include "Client/UI/Lists/GenericScroller.h"
#include "Client/UI/Settings/Notifications/AllowedHours.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
/// One hour of a wheel; its model is the seconds after midnight.
class NotificationTimeScrollerView final : public GenericScrollerView<int, int>
{
    OBJECT_TYPE(NotificationTimeScrollerView)

    Observable<int> OnClicked() override;

private:
    void Init() override { _title->SetText(AllowedHours::TextOf(InputParams())); }

    Ref<Button> _clickButton;
    Ref<Label> _title;
};

using NotificationTimeScroller = GenericScroller<NotificationTimeScrollerView>;

/// Two wheels for the first and the last hour.
class NotificationTimePickerWindow final : public TypedWindow<NotificationTimePickerWindow, AllowedHours>
{
    OBJECT_TYPE(NotificationTimePickerWindow)

    /// The corrected choice once the window has closed; none if it was cancelled.
    static Task<std::optional<AllowedHours>> Ask(AllowedHours start);

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    void InitWheel(NotificationTimeScroller& wheel, int& selected);
    void Save();

    NotificationTimeScroller _fromTimeScroller;
    NotificationTimeScroller _toTimeScroller;
    Ref<Button> _cancelButton;
    Ref<Button> _saveButton;

    AllowedHours _selected;
    std::optional<AllowedHours> _saved;
};
}
