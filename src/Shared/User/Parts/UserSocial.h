#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Sections/Profile.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// What a network gives as proof of who the player is: a token, or the identity data of a platform's game service.
struct SocialProof
{
    SocialProof(const std::string& token) : Value(token) {}
    SocialProof(const char* token) : Value(token) {}
    SocialProof(const AuthToken& identity) : Value(Records::ToJson(identity)) {}

    Json Value;
};

/// The social networks linked to the account. `authCode` names one: "GooglePlay", "GameCenter" or "Facebook".
class UserSocial final : public UserPart<SocialDiff>
{
public:
    explicit UserSocial(const UserServices& services);

    const ReactiveCollection<std::string>& LinkedAuth() const { return _linkedAuth; }

    RpcCall CreateSocialLink(const std::string& authCode, const SocialProof& proof, bool silently);
    RpcCall RemoveSocialLink(const std::string& authCode, const SocialProof& proof);
    /// Takes the link away from the account that has it, for this one.
    RpcCall RebindSocialLink(const std::string& authCode, const SocialProof& proof);
    /// Makes this device sign in to the account that has the link, from its next start on.
    RpcCall RestoreSocialLink(const std::string& authCode, const SocialProof& proof);

private:
    void Apply(const SocialDiff& section) override;

    ReactiveCollection<std::string> _linkedAuth;
};
}
