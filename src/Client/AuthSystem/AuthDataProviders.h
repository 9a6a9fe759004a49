#pragma once

#include "Client/AuthSystem/IAuthDataProvider.h"
#include "Engine/Device/DeviceServices.h"

// Neither keeps state: who is signed in is known to the service, which outlasts a restart of the game.
namespace Game
{
class GooglePlayAuthDataProvider final : public IAuthDataProvider
{
public:
    /// The service's debug log may hold tokens.
    GooglePlayAuthDataProvider(IStoreSignInService& store, bool isDebugLogOn);

    AuthCode Code() const override { return AuthCode::GooglePlay; }
    std::string SocialToken() const override { return _store.Token(); }
    Task<bool> Login(bool silently) override { return _store.SignIn(silently); }
    void Logout() override { _store.SignOut(); }

private:
    IStoreSignInService& _store;
};

class FacebookAuthDataProvider final : public Object, public IAuthDataProvider
{
public:
    explicit FacebookAuthDataProvider(ISocialNetworkService& network) : _network(network) {}

    AuthCode Code() const override { return AuthCode::Facebook; }
    std::string SocialToken() const override { return _network.Token(); }
    /// Never succeeds silently.
    Task<bool> Login(bool silently) override;
    void Logout() override { _network.SignOut(); }

private:
    ISocialNetworkService& _network;
};
}
