#pragma once

// How a graphics preset is chosen for a device that has stored none.

#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

#include <span>

namespace Engine
{
struct DisplayFacts;
struct MachineFacts;
}

namespace Game
{
enum class GraphicSettingsType : int32_t
{
    None = -1, ///< no preset was chosen yet
    Low = 0,
    Medium = 1,
    High = 2,
};
DESCRIBE_ENUM(GraphicSettingsType, None, Low, Medium, High)

enum class GraphicSettingsRuleType
{
    None,
    RamMemory,   ///< megabytes
    VideoMemory, ///< megabytes
    ProcessorCount,
    ProcessorFrequency, ///< megahertz
    ProcessorType,
    VideoDeviceName,
    DeviceModel, ///< never asked
    DeviceName,
};
DESCRIBE_ENUM(GraphicSettingsRuleType, None, RamMemory, VideoMemory, ProcessorCount, ProcessorFrequency, ProcessorType,
              VideoDeviceName, DeviceModel, DeviceName)

struct GraphicSettingsRuleCheckerData
{
    RECORD(GraphicSettingsRuleCheckerData)

    GraphicSettingsType PrefferSettingsType = GraphicSettingsType::Low;
    int Weight = 0;
};

struct GraphicSettingsRuleData
{
    RECORD(GraphicSettingsRuleData)

    /// A text of the device matches if it contains this one, and a number if it lies strictly between the two limits.
    std::string Parameter;
    int MinValue = 0;
    int MaxValue = 0;
    bool DisableHighGraphicSettings = false;
    /// The first for each preset counts.
    std::vector<GraphicSettingsRuleCheckerData> PresetCheckers;
};

/// The first group of a type counts, and in it the first rule that matches.
struct GraphicSettingRuleGroup
{
    RECORD(GraphicSettingRuleGroup)

    /// A name for whoever reads the file.
    std::string RuleName;
    GraphicSettingsRuleType RuleType = GraphicSettingsRuleType::None;
    std::vector<GraphicSettingsRuleData> Rules;
};

struct GraphicChoice
{
    GraphicSettingsType Preset = GraphicSettingsType::Medium;
    bool AllowsHigh = true;

    bool operator==(const GraphicChoice&) const = default;
};

/// `Low` or `High` if the rules give it more weight than both others, and `High` only if none forbids it.
GraphicChoice ChooseGraphics(std::span<const GraphicSettingRuleGroup> groups, const MachineFacts& machine,
                             const DisplayFacts& display);
}
