#pragma once

#include "Runtime/Game.h"

#include <string>

namespace Game
{
class Content;
struct AuthResponse;

/// Where the player reads the two documents.
struct LegalLinks
{
    /// Taken from the game data. An address that begins with "/" is on the server that the game data came from.
    static LegalLinks Of(const Content& content, const AuthResponse& signIn);

    std::string TermsOfUse;
    std::string PrivatePolicy;
};
}
