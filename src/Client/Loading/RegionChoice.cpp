/*
 * Chooses the game region whose host answers a ping soonest.
 */
#include "Client/Loading/RegionChoice.h"

#include <limits>

namespace Game::RegionChoice
{
constexpr int PingTimeoutMilliseconds = 2000;

Task<std::optional<Region>> GetBestRegion(Regions regions)
{
    OrderedMap<std::string, std::string> hosts;
    for (const auto& entry : regions)
        hosts.Set(entry.Key, entry.Value.OrleansServerIP);
    const AuthClient::PingMap pings = co_await AuthClient::FillMapWithPingAsync(hosts, PingTimeoutMilliseconds);
    co_return Fastest(regions, pings);
}

std::optional<Region> Fastest(const Regions& regions, const AuthClient::PingMap& pings)
{
    std::optional<Region> best;
    int64_t bestPing = std::numeric_limits<int64_t>::max();
    for (const auto& [name, region] : regions)
    {
        const int64_t* ping = pings.Find(name);
        // A region without an entry in the map counts like one that gave no answer.
        const bool isFaster = ping && *ping != AuthClient::NoAnswer && *ping < bestPing;
        if (isFaster)
            bestPing = *ping;
        // The first region is taken even without an answer. `bestPing` then stays at its maximum,
        // so a later region that did answer still replaces it.
        if (isFaster || !best)
            best = region;
    }
    return best;
}
}
