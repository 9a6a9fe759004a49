/*
 * Turns endpoint text into an address and a port in two ways. Both cut the text with the same
 * splitter. One then looks the host up by name and throws with a reason for each failure, while
 * the other accepts only a numeric address and gives nothing on failure. NoPort stands for a port
 * that is missing or unreadable, and it fails the range check.
 */
#include "RealtimeNetwork/Transport/EndpointUtils.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"

#include <stdexcept>

namespace Game::EndpointUtils
{
namespace
{
struct Parts
{
    std::string Host;
    std::optional<std::string_view> Port;
};

// The last colon parts host from port, unless the text before it holds another colon without
// brackets: "[::1]:80" gives "[::1]" and "80", while "::1" and "[::1]" stay whole and have no
// port. Port is a view into `text`, so it lasts only as long as that does.
Parts Split(std::string_view text)
{
    const size_t colon = text.rfind(':');
    const std::string_view host = text.substr(0, colon);
    const bool isBareIpv6 = host.find(':') != host.npos && !(host.starts_with('[') && host.ends_with(']'));
    if (colon == text.npos || isBareIpv6)
        return {std::string(text), std::nullopt};
    return {std::string(host), text.substr(colon + 1)};
}

bool IsPort(int number)
{
    return number >= 0 && number <= UINT16_MAX;
}
}

Endpoint Parse(std::string_view text, int defaultPort)
{
    if (Text::IsBlank(text))
        throw std::invalid_argument("Endpoint descriptor may not be empty.");
    if (defaultPort != NoPort && !IsPort(defaultPort))
        throw std::invalid_argument(Format("Invalid default port '{0}'", defaultPort));

    const Parts parts = Split(text);
    // An unreadable port becomes NoPort, which the next check rejects; the default serves only a
    // text without a port part.
    const int port = parts.Port ? Text::ParseInt(*parts.Port).value_or(NoPort) : defaultPort;
    if (parts.Port && !IsPort(port))
        throw std::invalid_argument(Format("Invalid end point port '{0}'", *parts.Port));
    if (port == NoPort)
        throw std::invalid_argument(Format("No port specified: '{0}'", text));

    const std::vector<std::string> addresses = Dns::Resolve(parts.Host);
    if (addresses.empty())
        throw std::invalid_argument(Format("Host not found: {0}", parts.Host));
    return {addresses.front(), port};
}

std::optional<Endpoint> TryParseNumeric(std::string_view text)
{
    const Parts parts = Split(text);
    const Endpoint endpoint{Dns::ParseAddress(parts.Host), Text::ParseInt(parts.Port.value_or("")).value_or(NoPort)};
    if (endpoint.Address.empty() || !IsPort(endpoint.Port))
        return std::nullopt;
    return endpoint;
}
}
