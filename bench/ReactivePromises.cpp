/*
 * Times one change of a property that ten subscribers hear against ten plain calls through
 * std::function. Both sides do the same addition, so the ratio shows what the property's own
 * bookkeeping costs.
 */
#include "Engine/Reactive/ReactiveProperty.h"
#include "Promise.h"

namespace
{
constexpr int Subscribers = 10;

void SetProperty(benchmark::State& state)
{
    int64_t sum = 0;
    Engine::ReactiveProperty<int> property;
    for (int i = 0; i < Subscribers; ++i)
        std::ignore = property.Subscribe([&sum](int value) { sum += value; });
    // The xor flips between 0 and 1, so each turn sets a different value from the last.
    for (auto _ : state)
        property.SetValue(property.Value() ^ 1);
    benchmark::DoNotOptimize(sum);
}

void CallFunctions(benchmark::State& state)
{
    int64_t sum = 0;
    std::vector<std::function<void(int)>> functions(Subscribers, [&sum](int value) { sum += value; });
    benchmark::DoNotOptimize(functions.data());
    int value = 0;
    for (auto _ : state)
    {
        value ^= 1;
        for (const auto& function : functions)
            function(value);
    }
    benchmark::DoNotOptimize(sum);
}

const auto delivery =
    Bench::Promise::Ratio("Reactive: a property with 10 subscribers / 10 functions", SetProperty, CallFunctions, 2);
}
