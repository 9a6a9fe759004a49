#pragma once

#include "Shared/User/IAdvertSystem.h"

namespace Game
{
class Content;
class IAnalytics;
class RealtimeClient;
class User;
class UserDiffHandler;

/// Keeps one rewarded video loaded, and shows it. The provider tells the server that it was watched, and the server
/// pays by a notification: the client never asks for the reward.
class AppLovinAdvertSystem final : public Object, public IAdvertSystem
{
public:
    /// All that it is given by reference must outlive it.
    AppLovinAdvertSystem(IAdvertService& service, const User& user, const Content& content, UserDiffHandler& client,
                         Ref<IAnalytics> analytics, Ref<RealtimeClient> realtimeClient);

    bool IsAdvertReady() const override { return _service.IsReady(_unit); }
    Task<ConsentState> Init() override;
    void SetConsentState(bool hasConsented) override { _service.SetConsent(hasConsented); }
    /// Tries after a second, and again after growing pauses until one is loaded.
    Task<> LoadAdvert() override;
    /// True once the server has paid. The player leaves the room for it; the room's client finds its own way back.
    Observable<bool> ShowAdvert(const AdvertCustomData& customData) override;
    void ShowDebugger() override { _service.ShowDebugger(); }

private:
    Task<bool> Show(std::string customData);
    Task<bool> WaitForPayment(Task<bool> display);

    IAdvertService& _service;
    const User& _user;
    UserDiffHandler& _client;
    Ref<IAnalytics> _analytics;
    Ref<RealtimeClient> _realtimeClient;
    std::string _key;
    std::string _unit;
};
}
