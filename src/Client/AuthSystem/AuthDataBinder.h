#pragma once

#include "MetaNetwork/IMetaServer.h"
#include "Runtime/Game.h"
#include "Shared/User/AuthCode.h"

namespace Game
{
class RpcCall;
class UserSocial;
struct SocialProof;

/// The meta server's side of one sign-in service. Its tasks may outlast it.
class AuthDataBinder
{
public:
    /// Throws for `Platform`.
    AuthDataBinder(AuthCode code, IMetaServer& server, UserSocial& social);

    /// The session of the account that has this link; none if the server says that none has. Any other failure is
    /// thrown.
    Task<std::optional<MetaSession>> GetUserSession(const std::string& token) const;

    // Whether the server has done it.
    Task<bool> Link(const std::string& token, bool silently) const;
    Task<bool> Unlink(const std::string& token) const;
    /// Takes the link away from the account that has it, for this one.
    Task<bool> Rebind(const std::string& token) const;
    /// Makes this device sign in to the account that has the link, from its next start on.
    Task<bool> Restore(const std::string& token) const;

private:
    struct Service;

    static const Service& ServiceOf(AuthCode code);
    Task<bool> Send(const std::string& token,
                    const std::function<RpcCall(const std::string& authCode, const SocialProof& proof)>& call) const;

    const Service& _service;
    IMetaServer& _server;
    UserSocial& _social;
};
}
