/*
 * Builds the links to the legal documents, completing server-relative addresses from the sign-in's
 * content address.
 */
#include "Client/AuthSystem/LegalLinks.h"

#include "Engine/Net/Url.h"
#include "MetaNetwork/AuthResponses.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
std::string Resolve(std::string_view address, std::string_view base)
{
    const std::optional<Url> server = Url::Parse(base);
    if (!server || !address.starts_with('/'))
        return std::string(address);
    // The base's own path is dropped: "/terms" with a base on port 8080 under "/data/" becomes
    // "/terms" on port 8080.
    return Url{.Scheme = server->Scheme, .Host = server->Host, .Port = server->Port, .Path = std::string(address)}
        .ToString();
}
}

LegalLinks LegalLinks::Of(const Content& content, const AuthResponse& signIn)
{
    return {.TermsOfUse = Resolve(content.GameSettings->TermsOfServiceURL, signIn.ContentUrl),
            .PrivatePolicy = Resolve(content.GameSettings->PrivacyPolicyURL, signIn.ContentUrl)};
}
}
