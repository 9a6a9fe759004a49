#pragma once

#include "Engine/Device/DeviceServices.h"

#include <deque>
#include <map>
#include <set>

// Stand-ins that send nothing anywhere. Each answers as its public fields say, on the next frame where the real
// service would take time, and records what it was asked.
namespace Engine
{
/// The latest requests to a stand-in, each a list of the operation's name and its arguments.
class RequestRecord
{
public:
    /// So that a long session does not grow without end.
    static constexpr size_t Capacity = 1000;

    const std::deque<Json>& Requests() const { return _requests; }

protected:
    void Record(std::initializer_list<Json> request);

private:
    std::deque<Json> _requests;
};

class LocalAdvertService final : public IAdvertService, public RequestRecord, public Object
{
public:
    Task<ConsentState> Initialize(std::string key, std::string userId) override;
    void SetConsent(bool isGiven) override;
    Task<bool> Load(std::string unit) override;
    bool IsReady(const std::string& unit) const override { return _readyUnits.contains(unit); }
    Task<bool> Show(std::string unit, std::string customData) override;

    ConsentState Consent = ConsentState::DoesNotApply;
    bool CanLoad = true;
    bool CanShow = true;
    /// Stands for the provider's message to the game's server.
    std::function<void(const std::string& customData)> OnWatched;

private:
    std::set<std::string> _readyUnits;
};

class LocalSignInService final : public ISignInService, public RequestRecord, public Object
{
public:
    Task<bool> SignIn(bool silently) override;
    void SignOut() override;
    std::string Token() const override { return _isSignedIn ? AccountToken : ""; }

    /// Empty: the player has no account, and every sign-in fails.
    std::string AccountToken;
    bool CanSignInSilently = false;

private:
    bool _isSignedIn = false;
};

class LocalNotificationService final : public INotificationService, public RequestRecord
{
public:
    void Schedule(const LocalNotification& notification) override;
    void Cancel(int id) override;
    void CancelAll() override;
    NotificationPermission Permission() const override { return GivenPermission; }
    void OpenSettings(bool isAppSettings) override;
    std::string StartPayload() const override { return OpenedWith; }

    const std::map<int, LocalNotification>& Scheduled() const { return _scheduled; }

    NotificationPermission GivenPermission = NotificationPermission::Allowed;
    std::string OpenedWith;

private:
    std::map<int, LocalNotification> _scheduled;
};

class LocalCrashReporter final : public ICrashReporter, public RequestRecord
{
public:
    void SetUserId(const std::string& userId) override { Record({"SetUserId", userId}); }
    void Report(const std::string& error) override { Record({"Report", error}); }
};

class LocalAnalyticsService final : public IAnalyticsService, public RequestRecord
{
public:
    void ReportEvent(const std::string& name, const Json& parameters) override
    {
        Record({"ReportEvent", name, parameters});
    }
    void ReportError(const std::string& name, const std::string& detail) override
    {
        Record({"ReportError", name, detail});
    }
    void Flush() override { Record({"Flush"}); }
};
}
