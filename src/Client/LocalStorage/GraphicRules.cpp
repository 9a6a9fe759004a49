/*
 * Weighs the facts of a device against configured rules and picks a graphics preset. Each kind of
 * fact contributes at most one matching rule; the weights of these rules are then summed for each
 * preset and compared.
 */
#include "Client/LocalStorage/GraphicRules.h"

#include "Engine/Device/Device.h"

#include <algorithm>

namespace Game
{
DESCRIBE(GraphicSettingsRuleCheckerData, FIELD(PrefferSettingsType), FIELD(Weight));
DESCRIBE(GraphicSettingsRuleData, FIELD(Parameter), FIELD(MinValue), FIELD(MaxValue), FIELD(DisableHighGraphicSettings),
         FIELD(PresetCheckers));
DESCRIBE(GraphicSettingRuleGroup, FIELD(RuleName), FIELD(RuleType), FIELD(Rules));

namespace
{
using Rule = GraphicSettingsRuleData;

bool Matches(const Rule& rule, int value)
{
    // Both limits are excluded: with 2000 and 4000, the values 2001 to 3999 match.
    return rule.MinValue < value && value < rule.MaxValue;
}

bool Matches(const Rule& rule, const std::string& value)
{
    return value.find(rule.Parameter) != value.npos;
}

int WeightOf(std::span<const Rule* const> rules, GraphicSettingsType preset)
{
    int weight = 0;
    // A rule that does not mention the preset adds nothing to it.
    for (const Rule* rule : rules)
        if (const auto checker =
                std::ranges::find(rule->PresetCheckers, preset, &GraphicSettingsRuleCheckerData::PrefferSettingsType);
            checker != rule->PresetCheckers.end())
            weight += checker->Weight;
    return weight;
}
}

GraphicChoice ChooseGraphics(std::span<const GraphicSettingRuleGroup> groups, const MachineFacts& machine,
                             const DisplayFacts& display)
{
    // Points into the caller's groups, which must stay unchanged until the choice is made.
    std::vector<const Rule*> matching;
    const auto ask = [&](GraphicSettingsRuleType type, const auto& value) {
        const auto group = std::ranges::find(groups, type, &GraphicSettingRuleGroup::RuleType);
        if (group == groups.end())
            return;
        const auto rule = std::ranges::find_if(group->Rules, [&](const Rule& each) { return Matches(each, value); });
        if (rule != group->Rules.end())
            matching.push_back(&*rule);
    };
    using enum GraphicSettingsRuleType;
    ask(RamMemory, machine.MemoryMegabytes);
    ask(VideoMemory, display.GraphicsMemoryMegabytes);
    ask(ProcessorCount, machine.ProcessorCount);
    ask(ProcessorFrequency, machine.ProcessorMegahertz);
    ask(DeviceName, machine.Name);
    ask(VideoDeviceName, display.GraphicsName);
    ask(ProcessorType, machine.ProcessorType);

    // One matching rule that forbids the high preset is enough, whatever the weights say.
    const bool allowsHigh = std::ranges::none_of(matching, &Rule::DisableHighGraphicSettings);
    const int low = WeightOf(matching, GraphicSettingsType::Low);
    const int medium = WeightOf(matching, GraphicSettingsType::Medium);
    const int high = WeightOf(matching, GraphicSettingsType::High);
    // A tie for the lead ends in `Medium`: low 3, medium 3 and high 1 give `Medium`, and so does a
    // device that no rule matches, with 0 for all three.
    if (low > std::max(medium, high))
        return {GraphicSettingsType::Low, allowsHigh};
    // If high leads but is forbidden, the choice falls to `Medium`, even when low has more weight
    // than medium.
    if (high > std::max(low, medium) && allowsHigh)
        return {GraphicSettingsType::High, allowsHigh};
    return {GraphicSettingsType::Medium, allowsHigh};
}
}
