#pragma once

#include "Engine/Net/Endpoint.h"
#include "Runtime/Game.h"

#include <optional>
#include <string_view>

namespace Game::EndpointUtils
{
constexpr int NoPort = -1;

/// Reads "host:port", "[IPv6]:port", or either without its port. Blocks while a host's name is looked up.
/// Throws `std::invalid_argument`.
Endpoint Parse(std::string_view text, int defaultPort = NoPort);

/// For a stranger's text: it must have a port, and no name is looked up.
std::optional<Endpoint> TryParseNumeric(std::string_view text);
}
