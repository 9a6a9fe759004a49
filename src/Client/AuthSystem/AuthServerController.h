#pragma once

#include "Client/AuthSystem/AuthDataBinder.h"
#include "Engine/Base/OrderedMap.h"

namespace Game
{
class Content;
class User;

/// Who owns an account with a sign-in service.
struct CheckResponse
{
    struct UserData
    {
        std::string UserId;
        std::string Username;
        int Soft = 0;
    };

    /// Whether a plain link can be made.
    bool IsFree() const { return Success && !Remote; }

    /// False if nothing is known.
    bool Success = false;
    // Both, for the player to choose between, if a game account has the link; that may be the present one.
    std::optional<UserData> Local;
    std::optional<UserData> Remote;
};

/// Asks the meta server about links and about the accounts that have them.
class AuthServerController final : public Object
{
public:
    /// All that it is given by reference must outlive it.
    AuthServerController(IMetaServer& server, std::string deviceId, const Content& content, const User& user);

    AuthDataBinder CreateBindHandler(AuthCode socialCode) const;
    Task<CheckResponse> CheckSocialLink(AuthCode socialCode, std::string token);
    /// Whether the device's account is linked to each service; empty if the server does not tell.
    Task<OrderedMap<AuthCode, bool>> GetSocialNetworks();

private:
    CheckResponse::UserData CreateLocalUserData() const;
    /// Throws without a money document that can be read.
    CheckResponse::UserData CreateRemoteUserData(const MetaSession& session,
                                                 const std::vector<StoredObject>& documents) const;

    IMetaServer& _server;
    std::string _deviceId;
    std::string _softMoneyCode;
    const User& _user;
};
}
