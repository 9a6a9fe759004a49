#pragma once

#include "Shared/User/IAdvertSystem.h"

namespace Game
{
class UserDiffHandler;

/// For work on the game: shows nothing, and asks the server for the reward itself.
class DummyAdvertSystem final : public Object, public IAdvertSystem
{
public:
    explicit DummyAdvertSystem(UserDiffHandler& client) : _client(client) {}

    bool IsAdvertReady() const override { return true; }
    Task<ConsentState> Init() override { return Task<ConsentState>::FromResult(ConsentState::DoesNotApply); }
    void SetConsentState(bool) override {}
    Task<> LoadAdvert() override { return {}; }
    Observable<bool> ShowAdvert(const AdvertCustomData& customData) override;
    void ShowDebugger() override {}

private:
    Task<bool> Claim(AdvertCustomData reward);

    UserDiffHandler& _client;
};
}
