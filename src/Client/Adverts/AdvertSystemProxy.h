#pragma once

#include "Shared/User/IAdvertSystem.h"

namespace Game
{
/// The player's state needs an advert system, and the advert system needs the player's state: this stands in between.
/// Until it has a target no advert is ready, and all else throws.
class AdvertSystemProxy final : public IAdvertSystem
{
public:
    void SetTarget(Ref<IAdvertSystem> target) { _target = target; }

    bool IsAdvertReady() const override { return _target && _target->IsAdvertReady(); }
    Task<ConsentState> Init() override { return _target->Init(); }
    void SetConsentState(bool hasConsented) override { _target->SetConsentState(hasConsented); }
    Task<> LoadAdvert() override { return _target->LoadAdvert(); }
    Observable<bool> ShowAdvert(const AdvertCustomData& customData) override { return _target->ShowAdvert(customData); }
    void ShowDebugger() override { _target->ShowDebugger(); }

private:
    Ref<IAdvertSystem> _target;
};
}
