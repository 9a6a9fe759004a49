/*
 * Finds out which account owns a sign-in link and which links the device's account has. To compare
 * accounts, it signs in as the owner, reads that account's stored money and sets it beside the
 * local user's. Exceptions from the server become an answer that says nothing is known, so callers
 * must check for that before they take a link to be free.
 */
#include "Client/AuthSystem/AuthServerController.h"

#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
AuthServerController::AuthServerController(IMetaServer& server, std::string deviceId, const Content& content,
                                           const User& user)
    : _server(server), _deviceId(std::move(deviceId)), _softMoneyCode(content.UiSettings->SoftMoneyCode), _user(user)
{
}

AuthDataBinder AuthServerController::CreateBindHandler(AuthCode socialCode) const
{
    return {socialCode, _server, _user.Social()};
}

Task<CheckResponse> AuthServerController::CheckSocialLink(AuthCode socialCode, std::string token)
{
    // Created outside the try block, so a code without a service throws to the caller instead of
    // giving an unsuccessful response.
    const AuthDataBinder binder = CreateBindHandler(socialCode);
    CheckResponse response;
    try
    {
        const std::optional<MetaSession> owner = co_await binder.GetUserSession(token);
        // Without an owner both sides stay empty and the check still succeeds, which is what makes
        // the link free.
        if (owner)
        {
            const auto read = _server.ReadStorage(*owner, std::string(UserModelsCollection), {"money"});
            const std::vector<StoredObject> documents = co_await read;
            // The remote side is built first: if its money document is missing or unreadable, this
            // throws, and the response stays unsuccessful with neither side filled.
            response.Remote = CreateRemoteUserData(*owner, documents);
            response.Local = CreateLocalUserData();
        }
        response.Success = true;
    }
    catch (const std::exception&)
    {
        // Not to know the owner is not to know that there is none.
    }
    co_return response;
}

Task<OrderedMap<AuthCode, bool>> AuthServerController::GetSocialNetworks()
{
    OrderedMap<AuthCode, bool> isLinked;
    try
    {
        // Signs in by device, so the links are those of the account that this device id opens.
        const Task<MetaSession> signIn = _server.Authenticate(MetaLogin::Device(_deviceId));
        const MetaSession session = co_await signIn;
        const MetaAccount account = co_await _server.ReadAccount(session);
        // An empty id means no link. The entries are set only after the last wait, so a failed
        // request leaves the map empty and not half filled.
        isLinked.Set(AuthCode::GooglePlay, !account.GoogleId.empty());
        isLinked.Set(AuthCode::GameCenter, !account.GameCenterId.empty());
        isLinked.Set(AuthCode::Facebook, !account.FacebookId.empty());
    }
    catch (const std::exception&)
    {
        // The link to the server tells the player of its own failures.
    }
    co_return isLinked;
}

CheckResponse::UserData AuthServerController::CreateLocalUserData() const
{
    return {_user.UserId(), _user.Username().Value(), _user.Money().GetAmount(_softMoneyCode)};
}

CheckResponse::UserData AuthServerController::CreateRemoteUserData(const MetaSession& session,
                                                                   const std::vector<StoredObject>& documents) const
{
    // The document is wrapped twice: its value is the text of a section, whose data is in turn the
    // text of the money record. Without any document, at() throws.
    const auto section = Records::FromText<MoneyDiff>(Records::FromText<StoredSection>(documents.at(0).Value).data);
    const std::vector<MoneyDiff::Money> balances = section.money.value_or(std::vector<MoneyDiff::Money>());
    const auto soft = std::ranges::find(balances, _softMoneyCode, &MoneyDiff::Money::code);
    // An account with no entry for the soft currency, or with no balances at all, counts as having
    // 0.
    return {session.UserId, session.Username, soft == balances.end() ? 0 : soft->amount};
}
}
