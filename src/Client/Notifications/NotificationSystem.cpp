/*
 * Creates a PushHandler for each rule whose kind has a fire time function, and rebuilds the whole
 * schedule on every change of settings and every return from a pause. A rebuild goes through the
 * handlers one by one, withdraws the notification and schedules it again if all conditions allow.
 * The three commands report what happened to each.
 */
#include "Client/Notifications/NotificationSystem.h"

#include "Client/Tools/ApplicationPauseObserver.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "WebContent/Content.h"

namespace Game
{
NotificationSystem::NotificationSystem(INotificationService& executor, const Content& content,
                                       const UserNotifications& model, PushHandler::Translator translate)
    : _executor(executor), _model(model), _translate(std::move(translate))
{
    for (const WebContent::Notifications& rule : content.Notifications)
        if (const PushHandler::FireTimeFunction fireTime = PushHandler::FireTimeOf(rule.TechType))
            _handlers.emplace_back(executor, rule, fireTime)
                .ObserveNotificationExecution()
                .Subscribe([this, id = rule.Id](int64_t time) { _executed.Execute({id, time}); })
                .AddTo(_disposables);

    // StartWith causes the first Refresh right here, so the handlers must have been created
    // before.
    Streams::Merge(_model.Updated(), ApplicationPauseObserver::Paused().When(false))
        .StartWith()
        .Subscribe([this] { Refresh(); })
        .AddTo(_disposables);
}

void NotificationSystem::Dispose()
{
    // StopNotification is not called, so what the device has scheduled stays in place.
    _disposables.Clear();
    _handlers.clear();
}

void NotificationSystem::Refresh()
{
    for (PushHandler& handler : _handlers)
    {
        // Read before the stop, which forgets the scheduled time; afterwards GetFireTime would
        // give a time counted from now.
        const NotificationEvent withdrawn{handler.Rule().Id, handler.GetFireTime()};
        handler.StopNotification();
        _cancelled.Execute(withdrawn);
        if (!IsAllowed(handler))
            continue;
        handler.StartNotification(_translate);
        _scheduled.Execute({handler.Rule().Id, handler.GetFireTime()});
    }
}

bool NotificationSystem::IsAllowed(const PushHandler& handler) const
{
    return SystemPermission() == NotificationPermission::Allowed && !handler.Rule().Hidden &&
           IsNotificationAllowedByUser(handler.Rule().Id) && IsNotificationInActiveHours(handler.GetFireTime());
}

bool NotificationSystem::IsNotificationAllowedByUser(int id) const
{
    const auto* allowance = _model.AllowanceMap().Find(id);
    // The general switch overrules the single ones, and a rule without an entry of its own counts
    // as allowed.
    return _model.IsAllowed() && (!allowance || (*allowance)->IsAllowed().Value());
}

bool NotificationSystem::IsNotificationInActiveHours(int64_t fireTime) const
{
    const std::tm time = ToLocalTime(fireTime);
    const int secondOfDay = (time.tm_hour * 60 + time.tm_min) * 60 + time.tm_sec;
    // The start is included and the end is not: with From 32400 and To 79200, a time of 9:00:00
    // passes and 22:00:00 does not.
    return secondOfDay >= _model.From() && secondOfDay < _model.To();
}
}
