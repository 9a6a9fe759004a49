/*
 * Draws an index by weight: with weights 2, 0 and 3, a ticket of 2 passes the first two and falls
 * to index 2.
 */
#include "LocalRealm/Rules/Lottery.h"

namespace LocalRealm
{
std::optional<size_t> DrawIndex(const std::vector<int>& weights, Engine::Random& dice)
{
    int total = 0;
    for (const int weight : weights)
        total += std::max(weight, 0);
    int ticket = dice.Range(0, total);
    for (size_t index = 0; index < weights.size(); ++index)
    {
        ticket -= std::max(weights[index], 0);
        if (ticket < 0)
            return index;
    }
    return std::nullopt;
}
}
