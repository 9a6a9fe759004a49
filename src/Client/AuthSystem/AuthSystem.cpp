/*
 * Passes each account operation to one of two controllers: the client one signs in and holds the
 * token, the server one checks and changes links. Every code goes through `FilterCode` on the way.
 * An operation that changes a link then reads the list of networks again, so `SocialNetworks`
 * follows the server and not a guess. `Login` must come before the link operations, since they
 * send the token of the signed-in account.
 */
#include "Client/AuthSystem/AuthSystem.h"

#include "Client/AuthSystem/AuthStatusWindow.h"

namespace Game
{
AuthSystem::AuthSystem(AuthServerController& server, AuthSystemParams params)
    : _authServerController(server), _params(std::move(params)), _authClientController(_params.IsDebugLogOn)
{
    _params.ContentChanged.Subscribe([this] { WarnOfChangedContent(); }).AddTo(_disposables);
}

AuthCode AuthSystem::FilterCode(AuthCode code)
{
    return code == AuthCode::Platform ? AuthCode::GooglePlay : code;
}

Task<bool> AuthSystem::UpdateModel()
{
    const OrderedMap<AuthCode, bool> networks = co_await _authServerController.GetSocialNetworks();
    // Entries are set one by one and none is removed, so an empty answer leaves the earlier state
    // in place and is reported as false.
    for (const auto& [code, isLinked] : networks)
        _socialNetworks.Set(code, isLinked);
    co_return !networks.IsEmpty();
}

Task<bool> AuthSystem::Login(AuthCode code, bool silently)
{
    return _authClientController.Login(FilterCode(code), silently);
}

void AuthSystem::Logout(AuthCode code)
{
    _authClientController.Logout(FilterCode(code));
}

Task<CheckResponse> AuthSystem::CheckSocialLink(AuthCode code)
{
    return _authServerController.CheckSocialLink(FilterCode(code), TokenOf(code));
}

Task<bool> AuthSystem::CreateSocialLink(AuthCode code, bool silently)
{
    return UpdateModelAfter(BinderOf(code).Link(TokenOf(code), silently));
}

Task<bool> AuthSystem::RemoveSocialLink(AuthCode code)
{
    // The token has to be read before `Logout`, because a signed-out service has none to give.
    const Task<bool> unlink = BinderOf(code).Unlink(TokenOf(code));
    const bool isUnlinked = co_await unlink;
    Logout(code);
    const bool isUpdated = co_await UpdateModel();
    // The networks are read again even when unlinking failed, but that alone does not make the
    // result true.
    co_return isUnlinked ? isUpdated : false;
}

Task<bool> AuthSystem::RebindSocialLink(AuthCode code)
{
    return UpdateModelAfter(BinderOf(code).Rebind(TokenOf(code)));
}

Task<bool> AuthSystem::RestoreSocialLink(AuthCode code)
{
    return UpdateModelAfter(BinderOf(code).Restore(TokenOf(code)));
}

Task<> AuthSystem::TrySilentAuth()
{
    const bool isSignedIn = co_await Login(AuthCode::Platform, true);
    if (!isSignedIn)
        co_return;
    const CheckResponse check = co_await CheckSocialLink(AuthCode::Platform);
    // A link that is not free is left alone, since choosing between accounts is up to the player.
    if (check.IsFree())
        co_await CreateSocialLink(AuthCode::Platform, true);
}

AuthDataBinder AuthSystem::BinderOf(AuthCode code) const
{
    return _authServerController.CreateBindHandler(FilterCode(code));
}

std::string AuthSystem::TokenOf(AuthCode code) const
{
    return _authClientController.GetSocialToken(FilterCode(code));
}

Task<bool> AuthSystem::UpdateModelAfter(Task<bool> change)
{
    const bool isChanged = co_await change;
    // A refused change skips the second request and gives false.
    if (!isChanged)
        co_return false;
    co_return co_await UpdateModel();
}

void AuthSystem::WarnOfChangedContent()
{
    const ClientError warning(ClientErrorCategory::Warning, ClientErrorType::ExpiredContent);
    // Closing the window counts as a press, so either way out restarts the game.
    _params.StatusWindow->Show(warning, [this] { RestartGame(false); }).AddTo(_disposables);
}
}
