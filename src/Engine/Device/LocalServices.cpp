/*
 * Backs the `Device` accessors with one lazily built `LocalServices`, whose members note each
 * recorded request before they act on it. Operations that return a task wait at least a frame and
 * then answer from the public fields, which a caller can set beforehand. Both kinds of account
 * share `AskAndOpen`, `Open` and `Close`, and count as signed in while `_token` is not empty.
 * Analytics entries gather in a buffer that goes to disk when it grows too large, on `Flush` and
 * on destruction.
 */
#include "Engine/Device/LocalServices.h"

#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Tasks/Waits.h"

#include <filesystem>
#include <fstream>

namespace Engine
{
namespace
{
/// As much as may be lost when the game is killed.
constexpr size_t MostBufferedBytes = 4 << 10;

std::unique_ptr<LocalServices> services;
// Destroying the services also writes the analytics still in the buffer. References from
// `Instance` or the `Device` accessors must not be used after this; the next call builds new
// services with default fields.
const LoopHook resetHook(Phase::EndSystems, [] { services.reset(); });
}

void RequestRecord::Record(std::initializer_list<Json> request)
{
    if (_requests.size() == Capacity)
        _requests.pop_front();
    _requests.push_back(Json::List(request));
}

Task<ConsentState> LocalAdvertService::Initialize(std::string, std::string userId)
{
    Record({"Initialize", userId});
    co_await NextFrame();
    co_return Consent;
}

void LocalAdvertService::SetConsent(bool isGiven)
{
    Record({"SetConsent", isGiven});
}

Task<bool> LocalAdvertService::Load(std::string unit)
{
    Record({"Load", unit});
    co_await NextFrame();
    // With `CanLoad` off, a unit loaded earlier stays ready, so the answer can still be true.
    if (CanLoad)
        _readyUnits.insert(unit);
    co_return IsReady(unit);
}

Task<bool> LocalAdvertService::Show(std::string unit, std::string customData)
{
    Record({"Show", unit, customData});
    // The erase comes first in the condition, so the video is used up even when `CanShow` is
    // false, and before the wait, so an overlapping `Show` of the same unit needs another `Load`.
    bool isShown = _readyUnits.erase(unit) > 0 && CanShow;
    co_await NextFrame();
    if (isShown && Play)
        isShown = co_await Play();
    if (isShown && OnWatched)
        OnWatched(customData);
    co_return isShown;
}

Task<> LocalAccount::AskAndOpen()
{
    if (_token.empty() && Ask)
    {
        const Task<bool> answer = Ask();
        // A refusal leaves the token empty, which `SignIn` of the store reports as false.
        if (!co_await answer)
            co_return;
    }
    Open();
}

void LocalAccount::Open()
{
    // An `AccountToken` that is set but empty still wins over the file, and so keeps the account
    // closed.
    _token = AccountToken ? *AccountToken : Device::UniqueId(_fileName);
    // That one would be everybody's account.
    if (_token == Device::NoUniqueId)
        _token.clear();
}

void LocalAccount::Close()
{
    Record({"SignOut"});
    _token.clear();
}

Task<bool> LocalStoreSignInService::SignIn(bool silently)
{
    Record({"SignIn", silently});
    co_await NextFrame();
    // A silent attempt that is not allowed leaves `_token` alone, so it still gives true if the
    // account was already open.
    if (!silently)
        co_await AskAndOpen();
    else if (CanSignInSilently)
        Open();
    co_return !_token.empty();
}

Task<> LocalSocialNetworkService::Initialize()
{
    Record({"Initialize"});
    co_await NextFrame();
    _isInitialized = CanInitialize;
}

Task<> LocalSocialNetworkService::SignIn(std::vector<std::string> readPermissions)
{
    Record({"SignIn", Text::Join(readPermissions, ",")});
    co_await NextFrame();
    co_await AskAndOpen();
}

Task<Json> LocalSocialNetworkService::Query(std::string path)
{
    Record({"Query", path});
    co_await NextFrame();
    co_return Json::Object();
}

void LocalNotificationService::Schedule(const LocalNotification& notification)
{
    Record({"Schedule", notification.Id});
    _scheduled[notification.Id] = notification;
}

void LocalNotificationService::Cancel(int id)
{
    Record({"Cancel", id});
    _scheduled.erase(id);
}

void LocalNotificationService::CancelAll()
{
    Record({"CancelAll"});
    _scheduled.clear();
}

void LocalNotificationService::OpenSettings(bool isAppSettings)
{
    Record({"OpenSettings", isAppSettings});
}

Task<bool> LocalCrashReporter::Report(std::string error)
{
    Record({"Report", error});
    co_await NextFrame();
    co_return CanSend;
}

LocalAnalyticsService::LocalAnalyticsService() : _folder(Paths::UserData()) {}

void LocalAnalyticsService::ReportEvent(const std::string& name, const Json& parameters)
{
    Record({"ReportEvent", name, parameters});
    AddLine(Json::Object({{"event", name}, {"parameters", parameters}}));
}

void LocalAnalyticsService::ReportError(const std::string& name, const std::string& detail)
{
    Record({"ReportError", name, detail});
    AddLine(Json::Object({{"error", name}, {"detail", detail}}));
}

void LocalAnalyticsService::Flush()
{
    Record({"Flush"});
    WriteBuffer();
}

void LocalAnalyticsService::AddLine(const Json& entry)
{
    _buffer += entry.ToText() + "\n";
    // Exactly 4096 bytes stay in memory; one more writes the whole buffer.
    if (_buffer.size() > MostBufferedBytes)
        WriteBuffer();
}

void LocalAnalyticsService::WriteBuffer()
{
    if (_buffer.empty())
        return;
    std::error_code error;
    std::filesystem::create_directories(_folder, error);
    // A file that does not exist yet sets `error`, which skips the rename. With 1,048,000 bytes on
    // disk and 4,200 in the buffer, the sum of 1,052,200 exceeds 1,048,576, so the old file moves
    // away and the buffer starts a new one.
    if (const auto size = std::filesystem::file_size(FilePath(), error);
        !error && size + _buffer.size() > MostFileBytes)
        std::filesystem::rename(FilePath(), _folder + "/analytics.old.jsonl", error);
    std::ofstream(FilePath(), std::ios::app) << std::exchange(_buffer, {});
}

LocalServices& LocalServices::Instance()
{
    if (!services)
        services = std::make_unique<LocalServices>();
    return *services;
}

IAdvertService& Device::Adverts()
{
    return LocalServices::Instance().Adverts;
}

IStoreSignInService& Device::StoreSignIn()
{
    return LocalServices::Instance().StoreSignIn;
}

ISocialNetworkService& Device::SocialNetwork()
{
    return LocalServices::Instance().SocialNetwork;
}

INotificationService& Device::Notifications()
{
    return LocalServices::Instance().Notifications;
}

ICrashReporter& Device::CrashReporter()
{
    return LocalServices::Instance().CrashReporter;
}

IAnalyticsService& Device::Analytics()
{
    return LocalServices::Instance().Analytics;
}
}
