/*
 * Computes a fire time from the kind of a rule, hands the notification to the device's service and
 * follows it with two timers of its own. _scheduledTime holds a value from the start until a stop
 * or until the second timer fires; in between GetFireTime returns that fixed time, otherwise one
 * computed from now.
 */
#include "Client/Notifications/PushHandler.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "WebContent/Records/SettingsRecords.h"

namespace Game
{
namespace
{
constexpr const char* DefaultIcon = "notify_icon_big";
/// So that it never shows over the running game.
constexpr float WithdrawSecondsBefore = 3;
constexpr int DailyPushHour = 9;

template <int Minutes>
int64_t ReturnPush(int64_t now)
{
    // For 24_HOUR this adds 1440 * 60 = 86400 seconds.
    return now + Minutes * 60;
}

int64_t DailyPush(int64_t now)
{
    const std::tm today = ToLocalTime(now);
    // The day after today at 9:00 local time, whatever the hour is now. On 31 January the day
    // becomes 32, which mktime turns into 1 February. With tm_isdst at -1 it finds out itself
    // whether summer time applies on that day, so the hour stays 9.
    std::tm tomorrow{.tm_hour = DailyPushHour,
                     .tm_mday = today.tm_mday + 1,
                     .tm_mon = today.tm_mon,
                     .tm_year = today.tm_year,
                     .tm_isdst = -1};
    return std::mktime(&tomorrow);
}

constexpr std::pair<std::string_view, PushHandler::FireTimeFunction> Kinds[] = {
    {"24_HOUR", ReturnPush<24 * 60>}, {"72_HOUR", ReturnPush<72 * 60>}, {"168_HOUR", ReturnPush<168 * 60>},
    {"DAILY_PUSH", DailyPush},        {"1_MINUTE", ReturnPush<1>},
};
}

PushHandler::FireTimeFunction PushHandler::FireTimeOf(std::string_view techType)
{
    for (const auto& [kind, fireTime] : Kinds)
        if (kind == techType)
            return fireTime;
    return nullptr;
}

PushHandler::PushHandler(INotificationService& executor, const WebContent::Notifications& rule,
                         FireTimeFunction fireTime)
    : _executor(executor), _rule(rule), _fireTime(fireTime)
{
}

int64_t PushHandler::GetFireTime() const
{
    return _scheduledTime ? *_scheduledTime : _fireTime(ToTimestamp(UtcNow()));
}

void PushHandler::StartNotification(const Translator& translate)
{
    const int64_t now = ToTimestamp(UtcNow());
    const int64_t time = _scheduledTime.emplace(_fireTime(now));
    _executor.Schedule({.Id = _rule.Id,
                        .FireTime = time,
                        .Title = translate(_rule.DisplayTitlePhrase),
                        .Body = translate(_rule.DisplayDescriptionPhrase),
                        .Icon = _rule.DisplayIcon.empty() ? DefaultIcon : std::string(_rule.DisplayIcon),
                        .Payload = std::to_string(_rule.Id)});

    const auto seconds = static_cast<float>(time - now);
    // A start without a stop before it must not leave the old pair running, as its first timer
    // would withdraw the new notification too early.
    _timers.Clear();
    // For 1_MINUTE the notification is withdrawn after 57 seconds and the execution is reported
    // after 60.
    Streams::Timer(seconds - WithdrawSecondsBefore, Clock::Real)
        .Subscribe([this] { _executor.Cancel(_rule.Id); })
        .AddTo(_timers);
    Streams::Timer(seconds, Clock::Real)
        .Subscribe([this, time] {
            // Cleared before the report, so that a listener asking for the fire time already gets
            // the next one.
            _scheduledTime.reset();
            _executed.Execute(time);
        })
        .AddTo(_timers);
}

void PushHandler::StopNotification()
{
    _timers.Clear();
    _scheduledTime.reset();
    // Cancelling goes by the rule's id and does not depend on _scheduledTime, so it also covers a
    // notification scheduled in an earlier run of the game.
    _executor.Cancel(_rule.Id);
}
}
