#pragma once

#include <string>
#include <vector>

namespace Game
{
/// An amount of one currency.
struct RewardMoney
{
    std::string Code;
    int Amount = 0;

    bool operator==(const RewardMoney&) const = default;
};

/// All of its amounts are due together; an empty price is free.
using Price = std::vector<RewardMoney>;

/// The price that a list of the game data's price records stands for.
template <class PriceRecords>
Price PriceOf(const PriceRecords& records)
{
    Price price;
    for (const auto& record : records)
        price.push_back({std::string(record.MoneyCode), record.MoneyAmount});
    return price;
}
}
