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
    void ShowDebugger() override { Record({"ShowDebugger"}); }

    ConsentState Consent = ConsentState::DoesNotApply;
    bool CanLoad = true;
    bool CanShow = true;
    /// Stands for the video; whether it ran to its end. Without one, a video takes a frame.
    std::function<Task<bool>()> Play;
    /// Stands for the provider's message to the game's server.
    std::function<void(const std::string& customData)> OnWatched;

private:
    std::set<std::string> _readyUnits;
};

/// An account with a stand-in. Its token is a file among the user's data: two folders with the same file are two
/// devices of one person.
class LocalAccount : public RequestRecord, public Object
{
public:
    /// Used in place of the file's. Empty: the player has no account, and every sign-in fails.
    std::optional<std::string> AccountToken;
    /// Stands for the page on which the service asks who it is; whether the player went on. Without one, everybody
    /// does.
    std::function<Task<bool>()> Ask;

protected:
    explicit LocalAccount(std::string fileName) : _fileName(std::move(fileName)) {}

    /// Asks first, unless the account is open.
    Task<> AskAndOpen();
    void Open();
    void Close();

    /// Empty while signed out.
    std::string _token;

private:
    std::string _fileName;
};

class LocalStoreSignInService final : public IStoreSignInService, public LocalAccount
{
public:
    LocalStoreSignInService() : LocalAccount("store-account") {}

    void Activate(const StoreSignInOptions& options) override { Record({"Activate", options.IsDebugLogOn}); }
    Task<bool> SignIn(bool silently) override;
    void SignOut() override { Close(); }
    std::string Token() const override { return _token; }

    bool CanSignInSilently = false;
};

class LocalSocialNetworkService final : public ISocialNetworkService, public LocalAccount
{
public:
    LocalSocialNetworkService() : LocalAccount("social-account") {}

    bool IsInitialized() const override { return _isInitialized; }
    Task<> Initialize() override;
    void ActivateApp() override { Record({"ActivateApp"}); }
    Task<> SignIn(std::vector<std::string> readPermissions) override;
    void SignOut() override { Close(); }
    std::string Token() const override { return _token; }
    Task<Json> Query(std::string path) override;

    bool CanInitialize = true;

private:
    bool _isInitialized = false;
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

class LocalCrashReporter final : public ICrashReporter, public RequestRecord, public Object
{
public:
    void SetUserId(const std::string& userId) override { Record({"SetUserId", userId}); }
    Task<bool> Report(std::string error) override;

    bool CanSend = true;
};

/// Appends to "analytics.jsonl" among the user's data, one JSON object a line. A full file becomes
/// "analytics.old.jsonl", in place of the one before.
class LocalAnalyticsService final : public IAnalyticsService, public RequestRecord
{
public:
    static constexpr size_t MostFileBytes = 1 << 20;

    LocalAnalyticsService();
    ~LocalAnalyticsService() override { WriteBuffer(); }

    void ReportEvent(const std::string& name, const Json& parameters) override;
    void ReportError(const std::string& name, const std::string& detail) override;
    void Flush() override;

    std::string FilePath() const { return _folder + "/analytics.jsonl"; }

private:
    void AddLine(const Json& entry);
    /// What cannot be written is dropped.
    void WriteBuffer();

    std::string _folder;
    std::string _buffer;
};

/// What `Device::Adverts()` and the others give on a desktop.
struct LocalServices
{
    /// Lasts until `Loop::Reset`.
    static LocalServices& Instance();

    LocalAdvertService Adverts;
    LocalStoreSignInService StoreSignIn;
    LocalSocialNetworkService SocialNetwork;
    LocalNotificationService Notifications;
    LocalCrashReporter CrashReporter;
    LocalAnalyticsService Analytics;
};
}
