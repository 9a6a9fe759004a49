/*
 * Brings hosts to numeric addresses. `ParseAddress` gives an address one spelling, and both
 * `Resolve` and `IsLoopback` try it first, so a numeric host needs no look-up.
 */
#include "Engine/Net/Endpoint.h"

#include "Engine/Base/Text.h"

#include <algorithm>
#include <arpa/inet.h>
#include <netdb.h>

namespace Engine
{
std::string Endpoint::ToString() const
{
    const bool isVersion6 = Address.find(':') != std::string::npos;
    return (isVersion6 ? "[" + Address + "]" : Address) + ":" + std::to_string(Port);
}

std::string Dns::ParseAddress(const std::string& text)
{
    // Brackets come off before parsing, and writing the bytes back gives equal addresses equal
    // text: "[0:0:0:0:0:0:0:1]" becomes "::1".
    const std::string bare = text.starts_with('[') && text.ends_with(']') ? text.substr(1, text.size() - 2) : text;
    in6_addr bytes;
    char usual[INET6_ADDRSTRLEN];
    for (const int family : {AF_INET, AF_INET6})
        if (inet_pton(family, bare.c_str(), &bytes) == 1 && inet_ntop(family, &bytes, usual, sizeof usual))
            return usual;
    return {};
}

std::vector<std::string> Dns::Resolve(const std::string& host)
{
    if (std::string address = ParseAddress(host); !address.empty())
        return {std::move(address)};

    // Without a socket type the system may list an address once for each type.
    const addrinfo wanted{.ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0)
        return {};
    std::vector<std::string> addresses;
    for (const addrinfo* entry = found; entry; entry = entry->ai_next)
    {
        char text[NI_MAXHOST];
        const int error = getnameinfo(entry->ai_addr, entry->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
        // Entries that repeat an address are dropped, and the order of the system is kept.
        if (error == 0 && std::ranges::find(addresses, text) == addresses.end())
            addresses.emplace_back(text);
    }
    freeaddrinfo(found);
    return addresses;
}

bool Dns::IsLoopback(const std::string& host)
{
    const std::string address = ParseAddress(host);
    return address.starts_with("127.") || address == "::1" || Text::ToLower(host) == "localhost";
}
}
