/*
 * Issues and checks signed session tokens of the form header.claims.signature. Issue signs the
 * encoded header and claims, and Check computes the signature again over the same text before it
 * reads a claim. Both use the random key that the constructor makes, so a token holds only for the
 * object that issued it.
 */
#include "LocalRealm/Meta/SessionTokens.h"

#include "Engine/Base/Json.h"
#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/SecureRandom.h"

namespace LocalRealm
{
using namespace Engine;

namespace
{
constexpr size_t KeySize = 32;
}

SessionTokens::SessionTokens() : _key(SecureRandom::Bytes(KeySize)) {}

std::string SessionTokens::Issue(const Account& account, std::string_view deviceDigest, int64_t now) const
{
    const Json claims = Json::Object(
        {{"uid", account.UserId}, {"usn", account.Username}, {"dev", deviceDigest}, {"exp", now + LifeSeconds}});
    const std::string text =
        Encoding::ToBase64Url(R"({"alg":"HS256","typ":"JWT"})") + "." + Encoding::ToBase64Url(claims.ToText());
    return text + "." + Sign(text);
}

std::optional<Caller> SessionTokens::Check(std::string_view token, int64_t now) const
{
    const size_t lastDot = token.rfind('.');
    const std::string_view text = token.substr(0, lastDot);
    if (lastDot == std::string_view::npos || !Digest::SecretsEqual(token.substr(lastDot + 1), Sign(text)))
        return std::nullopt;
    // Reached only after the signature has matched, so the text has the form that Issue gave it.
    const Json claims = Json::Parse(Encoding::FromBase64(text.substr(text.find('.') + 1)).value());
    // A token issued at 1000 holds until 1059 and is refused from 1060 on.
    if (claims["exp"].AsInteger() <= now)
        return std::nullopt;
    return Caller{claims["uid"].AsText(), claims["dev"].AsText()};
}

std::string SessionTokens::Sign(std::string_view text) const
{
    return Encoding::ToBase64Url(Digest::HmacSha256(_key, text));
}
}
