#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class NotificationView;
class NotificationWithBackground;
class NotificationWithTimeView;

/// One short notice that floats over everything and goes by itself:
///
///     GetNotificationWindow()->InfoNotifier("hud_err_bike_not_owned");
///
/// The newest stands at the notices' place and pushes the others down. It replaces one that says the same.
class NotificationWindow final : public TypedWindow<NotificationWindow>
{
    OBJECT_TYPE(NotificationWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    WindowLayer Layer() const override { return WindowLayer::GameplayOverlay; }
    bool IsModal() const override { return false; }
    bool IsFullScreen() const override { return false; }

    // Call exactly one, at once. `message` is a phrase key or a finished text.

    WindowLease<> BigBlackNotifier(std::string message, PhraseValues values = {});
    /// Something small has worked.
    WindowLease<> SmallWithIconNotifier(std::string message, PhraseValues values = {});
    WindowLease<> RecordSetNotifier(std::string message, PhraseValues values = {});
    WindowLease<> RecordNotSetNotifier(std::string message, PhraseValues values = {});
    WindowLease<> InfoNotifier(std::string message, PhraseValues values = {});
    /// Shows it with a countdown of what is still to wait.
    WindowLease<> InfoNotifierWithTime(std::string message, double seconds, PhraseValues values = {});
    WindowLease<> ErrorNotifier(std::string message, PhraseValues values = {});
    WindowLease<> RedesignBigNotifier(std::string message, bool isShowBackground, PhraseValues values = {});
    WindowLease<> RedesignSmallNotifier(std::string message, PhraseValues values = {});

private:
    /// Puts each notice on the screen below the newer ones.
    static void Restack();

    void Init() override { SetVisible(true); }
    /// `countdownEnd` is a real time; 0 for none.
    WindowLease<> Notify(NotificationView& view, std::string message, PhraseValues values, double countdownEnd = 0);

    /// Holds the views, and is as high as the one that is shown.
    Ref<UiRect> _row;
    Ref<NotificationView> _recordSetNotification;
    Ref<NotificationView> _recordNotSetNotification;
    Ref<NotificationView> _bigBlackNotification;
    Ref<NotificationView> _smallWithIconNotification;
    Ref<NotificationView> _infoNotification;
    Ref<NotificationWithTimeView> _infoWithTimeNotification;
    Ref<NotificationView> _errorNotification;
    Ref<NotificationWithBackground> _redesignBigNotification;
    Ref<NotificationView> _redesignSmallNotification;

    /// Another notice of the same takes its place.
    std::string _saying;
    double _countdownEnd = 0;
};

/// A new notice, yet without a text.
WindowLease<NotificationWindow> GetNotificationWindow();
}
