#pragma once

namespace Game
{
/// The record of a table with the highest `Threshold` that `result` reaches, of equal ones the later; null for none.
template <class Tiers>
const typename Tiers::Record* HighestTierReached(const Tiers& tiers, double result)
{
    const typename Tiers::Record* reached = nullptr;
    for (const auto& tier : tiers)
        if (tier.Threshold <= result && (!reached || tier.Threshold >= reached->Threshold))
            reached = &tier;
    return reached;
}
}
