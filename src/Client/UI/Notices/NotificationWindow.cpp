/*
 * Shows short notices, one to a window, stacked from the newest at the top downwards. A caller
 * gets a window from GetNotificationWindow and calls one of the notifiers, which pick a view and
 * pass it to Notify. That closes an older notice saying the same, starts the new one and has
 * Restack place all of them. The windows share the stack, and each takes itself out when disposed.
 */
#include "Client/UI/Notices/NotificationWindow.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationView.h"
#include "Engine/Base/Time.h"

#include <deque>

namespace Game
{
DESCRIBE_TYPE(NotificationWindow, Window, FIELD(_row), FIELD(_recordSetNotification), FIELD(_recordNotSetNotification),
              FIELD(_bigBlackNotification), FIELD(_smallWithIconNotification), FIELD(_infoNotification),
              FIELD(_infoWithTimeNotification), FIELD(_errorNotification), FIELD(_redesignBigNotification),
              FIELD(_redesignSmallNotification));

namespace
{
/// Canvas units between two notices.
constexpr float Gap = 8;
/// A notice that is pushed further down than this would cover the road, and is not seen.
constexpr float DeepestPlace = 120;
/// The same countdown, asked for again, ends a little earlier or later: its callers count whole seconds.
constexpr double SecondsBetweenCountdowns = 1.5;

/// The newest first.
std::deque<Ref<NotificationWindow>> stack;
}

WindowLease<NotificationWindow> GetNotificationWindow()
{
    return Window::Client().WindowManager->Show<NotificationWindow>();
}

WindowLease<> NotificationWindow::Notify(NotificationView& view, std::string message, PhraseValues values,
                                         double countdownEnd)
{
    // Compares the finished text, so one phrase with different values makes different notices. It
    // must be read before message and values are moved into the view.
    _saying = values.Fill(Client().LocalizationSystem->TextOf(message));
    _countdownEnd = countdownEnd;
    // This window is not in the stack yet and cannot find itself. A countdown ending at 70.0 and
    // one ending at 69.7 are the same notice; one ending at 75 is another. Empty texts never
    // match.
    const auto same = std::ranges::find_if(stack, [this](const auto& notice) {
        return !_saying.empty() && notice->_saying == _saying &&
               std::abs(notice->_countdownEnd - _countdownEnd) < SecondsBetweenCountdowns;
    });
    // Works on a copy of the reference, because closing can erase the entry from the stack while
    // the call is still running.
    if (same != stack.end())
        Ref(*same)->Close();

    NotificationView::NotificationComplete().Subscribe([this] { Close(); }).AddTo(Disposables());
    view.Init({std::move(message), std::move(values)}).AddTo(Disposables());

    const Ref<NotificationWindow> self = this;
    stack.push_front(self);
    // Erases by value, as positions shift whenever newer notices arrive.
    Disposable::FromAction([self] { std::erase(stack, self); }).AddTo(Disposables());
    Restack();
    return WindowLease<>(this);
}

// With rows 40 high the depths are 0, 48, 96 and 144, so the fourth notice is hidden. Hidden rows
// still add to the depth, which keeps older ones hidden too; a row at exactly 120 is seen.
void NotificationWindow::Restack()
{
    float depth = 0;
    for (const Ref<NotificationWindow>& notice : stack)
    {
        UiRect& row = *notice->_row;
        row.GetSceneObject().SetActive(depth <= DeepestPlace);
        row.SetAnchoredPosition({0, -depth});
        depth += row.Height() + Gap;
    }
}

WindowLease<> NotificationWindow::BigBlackNotifier(std::string message, PhraseValues values)
{
    return Notify(*_bigBlackNotification, std::move(message), std::move(values));
}

WindowLease<> NotificationWindow::SmallWithIconNotifier(std::string message, PhraseValues values)
{
    return Notify(*_smallWithIconNotification, std::move(message), std::move(values));
}

WindowLease<> NotificationWindow::RecordSetNotifier(std::string message, PhraseValues values)
{
    return Notify(*_recordSetNotification, std::move(message), std::move(values));
}

WindowLease<> NotificationWindow::RecordNotSetNotifier(std::string message, PhraseValues values)
{
    return Notify(*_recordNotSetNotification, std::move(message), std::move(values));
}

WindowLease<> NotificationWindow::InfoNotifier(std::string message, PhraseValues values)
{
    return Notify(*_infoNotification, std::move(message), std::move(values));
}

WindowLease<> NotificationWindow::InfoNotifierWithTime(std::string message, double seconds, PhraseValues values)
{
    // Passes the moment at which the countdown ends, not its length, so that requests made at
    // different times can be compared.
    const WindowLease<> notice =
        Notify(*_infoWithTimeNotification, std::move(message), std::move(values), Time::RealNow() + seconds);
    // Only after Notify, which initialises the view that the timer is tied to.
    _infoWithTimeNotification->InitializeTimer(seconds);
    return notice;
}

WindowLease<> NotificationWindow::ErrorNotifier(std::string message, PhraseValues values)
{
    return Notify(*_errorNotification, std::move(message), std::move(values));
}

WindowLease<> NotificationWindow::RedesignBigNotifier(std::string message, bool isShowBackground, PhraseValues values)
{
    const WindowLease<> notice = Notify(*_redesignBigNotification, std::move(message), std::move(values));
    // Follows Notify for the same reason: the background is to end with the view's own
    // initialisation.
    if (isShowBackground)
        _redesignBigNotification->PlayShowBackgroundTween();
    return notice;
}

WindowLease<> NotificationWindow::RedesignSmallNotifier(std::string message, PhraseValues values)
{
    return Notify(*_redesignSmallNotification, std::move(message), std::move(values));
}
}
