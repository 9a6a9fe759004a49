#pragma once

#include "Client/Notifications/PushHandler.h"

#include <deque>

namespace Game
{
class Content;
class UserNotifications;

/// What became of the notification of a rule.
struct NotificationEvent
{
    int Id = 0;
    /// Unix seconds.
    int64_t FireTime = 0;

    bool operator==(const NotificationEvent&) const = default;
};

/// Keeps the device's reminders scheduled by the game data's rules and the player's settings. They are scheduled
/// anew at once, when the settings change and when the game comes back from the background, and stay when it ends.
class NotificationSystem final : public Object
{
public:
    /// All that it is given by reference must outlive it.
    NotificationSystem(INotificationService& executor, const Content& content, const UserNotifications& model,
                       PushHandler::Translator translate);
    void Dispose();

    Observable<NotificationEvent> ObserveNotificationScheduling() const { return _scheduled; }
    /// Fires for every rule at every rebuild, whether it was scheduled or not.
    Observable<NotificationEvent> ObserveNotificationCancellation() const { return _cancelled; }
    Observable<NotificationEvent> ObserveNotificationExecution() const { return _executed; }

    /// The rule's id, if a notification has started the game.
    std::string GetStartPayload() const { return _executor.StartPayload(); }
    NotificationPermission SystemPermission() const { return _executor.Permission(); }
    /// The system's page on which the player can lift what `SystemPermission` tells.
    void OpenSettings() { _executor.OpenSettings(SystemPermission() == NotificationPermission::BlockedForApp); }

private:
    void Refresh();
    bool IsAllowed(const PushHandler& handler) const;
    bool IsNotificationAllowedByUser(int id) const;
    bool IsNotificationInActiveHours(int64_t fireTime) const;

    INotificationService& _executor;
    const UserNotifications& _model;
    PushHandler::Translator _translate;
    /// One for each rule of a known kind, in the order of the game data.
    std::deque<PushHandler> _handlers;
    ReactiveCommand<NotificationEvent> _scheduled;
    ReactiveCommand<NotificationEvent> _cancelled;
    ReactiveCommand<NotificationEvent> _executed;
    DisposableGroup _disposables;
};
}
