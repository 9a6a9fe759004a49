/*
 * Turns the stream of passed cars into near misses, counting each car once per cooldown.
 */
#include "Client/Missions/DangerousDrivingSource.h"

#include "Client/ServerTime/ClientTimeProvider.h"

#include <map>

namespace Game
{
DangerousDrivingSource::DangerousDrivingSource(Observable<int> carsPassed, const ITimeProvider& time, int cooldownMs)
{
    const auto counts = [&time, cooldown = cooldownMs / 1000.0, freeAt = std::map<int, double>()](int car) mutable {
        const double now = time.GetCurrentTime();
        std::erase_if(freeAt, [now](const auto& entry) { return entry.second <= now; });
        // emplace fails while the car's entry stands, so a repeat neither counts nor prolongs the
        // wait. With 2000 ms, a car counted at 10 s counts again from 12 s.
        return freeAt.emplace(car, now + cooldown).second;
    };
    _nearMisses = carsPassed.Filter(counts).AsUnit();
}
}
