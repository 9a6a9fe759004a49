/*
 * Keeps the codes of the linked networks and sends the four calls that manage links. Each call
 * passes the network's code and the proof as JSON; none of them touches the local list, which
 * `Apply` extends from the server's data.
 */
#include "Shared/User/Parts/UserSocial.h"

#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"

namespace Game
{
UserSocial::UserSocial(const UserServices& services) : UserPart(services, &Diff::social) {}

void UserSocial::Apply(const SocialDiff& section)
{
    // Only the type of each entry is kept, and it doubles as the key for matching, so a repeated
    // code isn't listed twice.
    const bool hasChanged = AppendMissing(
        _linkedAuth, section.linkedAuth,
        [](const std::string& code, const SocialDiff::LinkedAuth& entry) { return code == entry.type; },
        [](const SocialDiff::LinkedAuth& entry) { return entry.type; });
    if (hasChanged)
        _updated.Execute();
}

RpcCall UserSocial::CreateSocialLink(const std::string& authCode, const SocialProof& proof, bool silently)
{
    // Unlike the other three, this call also passes on `silently` and carries analytics data with
    // the network's code.
    return Call(Calls::CreateSocialLink, {authCode, proof.Value, silently}, {"social_connect", authCode});
}

RpcCall UserSocial::RemoveSocialLink(const std::string& authCode, const SocialProof& proof)
{
    return Call(Calls::RemoveSocialLink, {authCode, proof.Value});
}

RpcCall UserSocial::RebindSocialLink(const std::string& authCode, const SocialProof& proof)
{
    return Call(Calls::RebindSocialLink, {authCode, proof.Value});
}

RpcCall UserSocial::RestoreSocialLink(const std::string& authCode, const SocialProof& proof)
{
    return Call(Calls::RestoreSocialLink, {authCode, proof.Value});
}
}
