#pragma once

#include "Support/ChildProcess.h"

#include <optional>

namespace Testing
{
/// A small mail server for one connection, in a process of its own, with a certificate for "localhost".
class TlsPeer
{
public:
    explicit TlsPeer(const std::string& folder);

    /// "mail" offers TLS, "plain" does not, and "tls" speaks nothing else. Gives its port on loopback; in a simulation
    /// it takes the `socketName` of a port instead.
    int Start(const std::string& mode, const std::string& socketName = {});
    /// All that it was sent; waits for its end.
    std::string Told() { return _process->ReadToEnd(); }

    const std::string Certificate;

private:
    std::optional<ChildProcess> _process;
};
}
