#pragma once

#include <string>
#include <vector>

namespace Engine
{
/// A numeric address and a port.
struct Endpoint
{
    static constexpr const char* Loopback = "127.0.0.1";

    std::string Address = Loopback;
    int Port = 0; ///< 0, where a socket is bound: any free one

    /// "127.0.0.1:80" or "[::1]:80".
    std::string ToString() const;
    bool operator==(const Endpoint&) const = default;
};

/// Callable from any thread.
namespace Dns
{
/// The usual text of a numeric IPv4 or IPv6 address, the latter with or without brackets; empty for anything else.
std::string ParseAddress(const std::string& text);
/// The numeric addresses of a host; empty if it has none. For a name this blocks as long as the system takes.
std::vector<std::string> Resolve(const std::string& host);
/// Whether a host is this machine by its very spelling: "localhost", 127.x.x.x or ::1.
bool IsLoopback(const std::string& host);
}
}
