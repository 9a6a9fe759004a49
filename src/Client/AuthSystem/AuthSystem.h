#pragma once

#include "Client/AuthSystem/AuthClientController.h"
#include "Client/AuthSystem/AuthServerController.h"
#include "Engine/Reactive/ReactiveDictionary.h"

namespace Game
{
class AuthStatusWindow;

struct AuthSystemParams
{
    /// Tells that the game data on this device is no longer what the game has loaded.
    Observable<> ContentChanged;
    Ref<AuthStatusWindow> StatusWindow;
    std::function<void(bool isContinueLoading)> RestartGame;
    /// Switches on the log of the sign-in clients, which may hold tokens.
    bool IsDebugLogOn = false;
};

/// Links the player's account to accounts with sign-in services, by which another device can take it over.
///
/// To link: `Login`, then `CheckSocialLink`. If the link is free, `CreateSocialLink`. If two accounts come back, the
/// player chooses: `RebindSocialLink` keeps the present one; `RestoreSocialLink` and `RestartGame` go on with the
/// other. To unlink: `Login`, then `RemoveSocialLink`.
class AuthSystem final : public Object
{
public:
    /// `server` must outlive it.
    AuthSystem(AuthServerController& server, AuthSystemParams params);
    void Dispose() { _disposables.Clear(); }

    /// The service that `Platform` stands for; any other as it is. Every operation takes either.
    static AuthCode FilterCode(AuthCode code);

    /// Whether the account is linked to each service; empty before the first `UpdateModel` that succeeds.
    const ReactiveDictionary<AuthCode, bool>& SocialNetworks() const { return _socialNetworks; }
    Task<bool> UpdateModel();

    Task<bool> Login(AuthCode code, bool silently);
    void Logout(AuthCode code);

    // These act on the service's account that is signed in now. True if the server has done it and `SocialNetworks`
    // shows it.
    Task<CheckResponse> CheckSocialLink(AuthCode code);
    Task<bool> CreateSocialLink(AuthCode code, bool silently);
    /// Signs out of the service in any case.
    Task<bool> RemoveSocialLink(AuthCode code);
    Task<bool> RebindSocialLink(AuthCode code);
    Task<bool> RestoreSocialLink(AuthCode code);

    /// Links the platform's account if that needs no question to the player and nobody has it.
    Task<> TrySilentAuth();
    void RestartGame(bool isContinueLoading) const { _params.RestartGame(isContinueLoading); }

private:
    AuthDataBinder BinderOf(AuthCode code) const;
    std::string TokenOf(AuthCode code) const;
    Task<bool> UpdateModelAfter(Task<bool> change);
    void WarnOfChangedContent();

    AuthServerController& _authServerController;
    AuthSystemParams _params;
    AuthClientController _authClientController;
    ReactiveDictionary<AuthCode, bool> _socialNetworks;
    DisposableGroup _disposables;
};
}
