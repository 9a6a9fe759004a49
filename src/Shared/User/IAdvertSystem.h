#pragma once

#include "Engine/Device/DeviceServices.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"
#include "Shared/User/Calls/Money.h"

namespace Game
{
struct AdvertCustomData;

/// Rewarded video adverts.
class IAdvertSystem
{
public:
    virtual ~IAdvertSystem() = default;

    virtual bool IsAdvertReady() const = 0;
    virtual Task<ConsentState> Init() = 0;
    virtual void SetConsentState(bool hasConsented) = 0;
    virtual Task<> LoadAdvert() = 0;
    /// The first value tells whether the advert was watched to its end.
    virtual Observable<bool> ShowAdvert(const AdvertCustomData& customData) = 0;
    virtual void ShowDebugger() = 0;
};
}
