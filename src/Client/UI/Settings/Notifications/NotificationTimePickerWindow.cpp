#include "Client/UI/Settings/Notifications/NotificationTimePickerWindow.h"

#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/AnswerOf.h"

namespace Game
{
DESCRIBE_TYPE(NotificationTimeScrollerView, ListCell, FIELD(_clickButton), FIELD(_title));
DESCRIBE_TYPE(NotificationTimePickerWindow, Window, FIELD(_fromTimeScroller), FIELD(_toTimeScroller),
              FIELD(_cancelButton), FIELD(_saveButton));

Observable<int> NotificationTimeScrollerView::OnClicked()
{
    return _clickButton->Clicked().Map([this] { return InputParams(); });
}

Task<std::optional<AllowedHours>> NotificationTimePickerWindow::Ask(AllowedHours start)
{
    return AnswerOf(Client().WindowManager->Show<NotificationTimePickerWindow>(start),
                    &NotificationTimePickerWindow::_saved);
}

void NotificationTimePickerWindow::Init()
{
    _saved.reset();
    _selected = InputParams();
    InitWheel(_fromTimeScroller, _selected.From);
    InitWheel(_toTimeScroller, _selected.To);
    OnClick(_saveButton, [this] { Save(); });
    OnClick(_cancelButton, [this] { Close(); });
}

void NotificationTimePickerWindow::InitWheel(NotificationTimeScroller& wheel, int& selected)
{
    std::vector<int> hours;
    for (int seconds = 0; seconds <= AllowedHours::LastHour; seconds += AllowedHours::Hour)
        hours.push_back(seconds);
    wheel.Init(std::move(hours)).AddTo(Disposables());

    const auto turnTo = [&wheel, &selected](int seconds) {
        const int hour = std::clamp(seconds, 0, AllowedHours::LastHour) / AllowedHours::Hour;
        selected = hour * AllowedHours::Hour;
        wheel.SnapTo(hour);
    };
    turnTo(selected);
    wheel.Clicked().Subscribe(turnTo).AddTo(Disposables());
    wheel.Snapped().Subscribe([&selected](int seconds) { selected = seconds; }).AddTo(Disposables());
}

void NotificationTimePickerWindow::Save()
{
    _fromTimeScroller.FinishSnapping();
    _toTimeScroller.FinishSnapping();
    _saved = _selected.Corrected();
    if (_saved != _selected)
        GetNotificationWindow()->RedesignSmallNotifier("settings_push_timeselect_err_wrongtime");
    Close();
}
}
