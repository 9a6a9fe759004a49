#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"
#include "Shared/User/AuthCode.h"

namespace Game
{
/// The client of one sign-in service on this device.
class IAuthDataProvider
{
public:
    virtual ~IAuthDataProvider() = default;

    virtual AuthCode Code() const = 0;
    /// Proves the account to the meta server: never log it. Empty while signed out.
    virtual std::string SocialToken() const = 0;
    /// Whether the player is signed in afterwards. Silently means: without any dialog.
    virtual Task<bool> Login(bool silently) = 0;
    virtual void Logout() = 0;
};
}
