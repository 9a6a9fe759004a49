#pragma once

#include "LocalRealm/Meta/PlayerStore.h"

namespace LocalRealm
{
/// JSON Web Tokens under a key that exists only in this process: after a restart every client signs in again, which it
/// does anyway when its socket is lost.
class SessionTokens
{
public:
    /// As short as a real server's, so that a client which does not renew its token fails here too.
    static constexpr int64_t LifeSeconds = 60;

    SessionTokens();

    std::string Issue(const Account& account, std::string_view deviceDigest, int64_t now) const;
    /// Whose it is, if it was issued here and has not expired.
    std::optional<Caller> Check(std::string_view token, int64_t now) const;

private:
    std::string Sign(std::string_view text) const;

    std::string _key;
};
}
