/*
 * Owns one provider per supported sign-in service and hands each call to the one whose code
 * matches. A code without a provider is no error: login gives false, the token is empty and logout
 * does nothing.
 */
#include "Client/AuthSystem/AuthClientController.h"

#include "Client/AuthSystem/AuthDataProviders.h"

#include <algorithm>

namespace Game
{
AuthClientController::AuthClientController(bool isDebugLogOn)
{
    // Creating this provider already activates the store's sign-in service.
    _providers.push_back(std::make_unique<GooglePlayAuthDataProvider>(Device::StoreSignIn(), isDebugLogOn));
    _providers.push_back(std::make_unique<FacebookAuthDataProvider>(Device::SocialNetwork()));
}

Task<bool> AuthClientController::Login(AuthCode code, bool silently)
{
    IAuthDataProvider* provider = TryGetProvider(code);
    return provider ? provider->Login(silently) : Task<bool>::FromResult(false);
}

void AuthClientController::Logout(AuthCode code)
{
    if (IAuthDataProvider* provider = TryGetProvider(code))
        provider->Logout();
}

std::string AuthClientController::GetSocialToken(AuthCode code) const
{
    const IAuthDataProvider* provider = TryGetProvider(code);
    return provider ? provider->SocialToken() : "";
}

IAuthDataProvider* AuthClientController::TryGetProvider(AuthCode code) const
{
    // Game Center has no provider here, so its code finds none. The list keeps ownership of what
    // is returned.
    const auto found = std::ranges::find(_providers, code, &IAuthDataProvider::Code);
    return found == _providers.end() ? nullptr : found->get();
}
}
