#pragma once

#include "Engine/Device/DeviceServices.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
namespace WebContent
{
struct Notifications;
}

/// Schedules and withdraws the notification of one rule of the game data. Times are Unix seconds of the device's clock.
class PushHandler
{
public:
    using FireTimeFunction = int64_t (*)(int64_t now);
    using Translator = std::function<std::string(std::string_view phraseKey)>;

    /// Null for a kind of rule that the game does not know.
    static FireTimeFunction FireTimeOf(std::string_view techType);

    PushHandler(INotificationService& executor, const WebContent::Notifications& rule, FireTimeFunction fireTime);

    const WebContent::Notifications& Rule() const { return _rule; }
    /// When it is to show: the time it is scheduled for or, if it is not, the time it would get now.
    int64_t GetFireTime() const;
    /// Delivers that time when it has come while the game runs. The notification was withdrawn just before.
    Observable<int64_t> ObserveNotificationExecution() const { return _executed; }

    void StartNotification(const Translator& translate);
    void StopNotification();

private:
    INotificationService& _executor;
    const WebContent::Notifications& _rule;
    FireTimeFunction _fireTime;
    std::optional<int64_t> _scheduledTime;
    ReactiveCommand<int64_t> _executed;
    DisposableGroup _timers;
};
}
