#pragma once

#include "Engine/Base/Random.h"

#include <functional>
#include <optional>
#include <vector>

namespace LocalRealm
{
/// An index with the odds of its weight; none if no weight is above 0.
std::optional<size_t> DrawIndex(const std::vector<int>& weights, Engine::Random& dice);

/// One record of a list with the odds of its weight, or null.
template <class List, class WeightOf>
auto* DrawFrom(const List& records, WeightOf weightOf, Engine::Random& dice)
{
    std::vector<decltype(&*records.begin())> choices;
    std::vector<int> weights;
    for (const auto& record : records)
    {
        choices.push_back(&record);
        weights.push_back(std::invoke(weightOf, record));
    }
    const std::optional<size_t> index = DrawIndex(weights, dice);
    return index ? choices[*index] : nullptr;
}
}
