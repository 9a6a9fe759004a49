#include "Engine/Device/LocalServices.h"

#include "Engine/Tasks/Waits.h"

namespace Engine
{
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
    if (CanLoad)
        _readyUnits.insert(unit);
    co_return IsReady(unit);
}

Task<bool> LocalAdvertService::Show(std::string unit, std::string customData)
{
    Record({"Show", unit, customData});
    const bool isShown = _readyUnits.erase(unit) > 0 && CanShow;
    co_await NextFrame();
    if (isShown && OnWatched)
        OnWatched(customData);
    co_return isShown;
}

Task<bool> LocalSignInService::SignIn(bool silently)
{
    Record({"SignIn", silently});
    co_await NextFrame();
    if (!AccountToken.empty() && (CanSignInSilently || !silently))
        _isSignedIn = true;
    co_return _isSignedIn;
}

void LocalSignInService::SignOut()
{
    Record({"SignOut"});
    _isSignedIn = false;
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
}
