#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Tasks/Task.h"

#include <optional>

// Services of a phone that a desktop lacks. LocalServices.h has a stand-in for each.
namespace Engine
{
/// Whether the law asks for the player's consent to adverts.
enum class ConsentState
{
    Unknown = 0,
    Applies = 1,
    DoesNotApply = 2,
};

/// Rewarded videos, by the id of their advert unit.
class IAdvertService
{
public:
    virtual ~IAdvertService() = default;

    virtual Task<ConsentState> Initialize(std::string key, std::string userId) = 0;
    virtual void SetConsent(bool isGiven) = 0;
    /// Loads a video; whether one is ready afterwards.
    virtual Task<bool> Load(std::string unit) = 0;
    virtual bool IsReady(const std::string& unit) const = 0;
    /// Uses the loaded video up; whether it was shown. The provider passes `customData` on to the game's server.
    virtual Task<bool> Show(std::string unit, std::string customData) = 0;
    virtual void ShowDebugger() = 0;
};

struct StoreSignInOptions
{
    bool RequestsServerAuthCode = false;
    bool RequestsIdToken = false;
    /// Switches on a debug log, which may hold tokens.
    bool IsDebugLogOn = false;
};

/// The player's account with the platform's store.
class IStoreSignInService
{
public:
    virtual ~IStoreSignInService() = default;

    virtual void Activate(const StoreSignInOptions& options) = 0;
    /// Silently means: only if that needs no question to the player.
    virtual Task<bool> SignIn(bool silently) = 0;
    virtual void SignOut() = 0;
    /// What proves the account to a server; empty while signed out.
    virtual std::string Token() const = 0;
};

/// The player's account with a social network.
class ISocialNetworkService
{
public:
    virtual ~ISocialNetworkService() = default;

    virtual bool IsInitialized() const = 0;
    /// Ends also if it fails.
    virtual Task<> Initialize() = 0;
    /// Counts a start of the game.
    virtual void ActivateApp() = 0;

    /// Ends also if the player declines.
    virtual Task<> SignIn(std::vector<std::string> readPermissions) = 0;
    virtual void SignOut() = 0;
    /// What proves the account to a server; empty while signed out.
    virtual std::string Token() const = 0;
    /// Reads from the network's directory; null if that fails.
    virtual Task<Json> Query(std::string path) = 0;
};

struct LocalNotification
{
    int Id = 0;
    /// Unix seconds of the device's clock.
    int64_t FireTime = 0;
    std::string Title;
    std::string Body;
    std::string Icon;
    std::string Payload;
};

enum class NotificationPermission
{
    Allowed,
    BlockedForApp,
    BlockedForChannel,
};

class INotificationService
{
public:
    virtual ~INotificationService() = default;

    /// Replaces a notification of the same id.
    virtual void Schedule(const LocalNotification& notification) = 0;
    virtual void Cancel(int id) = 0;
    virtual void CancelAll() = 0;
    virtual NotificationPermission Permission() const = 0;
    /// Opens the system's page of settings for the whole app, or for its channel.
    virtual void OpenSettings(bool isAppSettings) = 0;
    /// The payload of the notification that started the game; empty if none did.
    virtual std::string StartPayload() const = 0;
};

class ICrashReporter
{
public:
    virtual ~ICrashReporter() = default;

    virtual void SetUserId(const std::string& userId) = 0;
    /// Whether it was sent.
    virtual Task<bool> Report(std::string error) = 0;
};

class IAnalyticsService
{
public:
    virtual ~IAnalyticsService() = default;

    /// `parameters` is an object.
    virtual void ReportEvent(const std::string& name, const Json& parameters) = 0;
    virtual void ReportError(const std::string& name, const std::string& detail) = 0;
    /// Sends now what has gathered.
    virtual void Flush() = 0;
};

/// This machine's, one of each for the run. Main loop only.
namespace Device
{
IAdvertService& Adverts();
IStoreSignInService& StoreSignIn();
ISocialNetworkService& SocialNetwork();
INotificationService& Notifications();
ICrashReporter& CrashReporter();
IAnalyticsService& Analytics();
}
}
