#pragma once

#include "Client/AuthSystem/IAuthDataProvider.h"

#include <memory>
#include <vector>

namespace Game
{
/// The sign-in services of this device. With one that it lacks, the player is never signed in.
class AuthClientController
{
public:
    explicit AuthClientController(bool isDebugLogOn);

    Task<bool> Login(AuthCode code, bool silently);
    void Logout(AuthCode code);
    std::string GetSocialToken(AuthCode code) const;

private:
    IAuthDataProvider* TryGetProvider(AuthCode code) const;

    std::vector<std::unique_ptr<IAuthDataProvider>> _providers;
};
}
