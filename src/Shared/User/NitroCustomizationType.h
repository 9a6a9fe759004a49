#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
enum class NitroCustomizationType
{
    FireColor,
    TraceShape,
    TraceColor,
};

inline const Engine::EnumDesc& DescOf(NitroCustomizationType)
{
    using enum NitroCustomizationType;
    static const Engine::EnumDesc desc{
        {{FireColor, "fireColor"}, {TraceShape, "traceShape"}, {TraceColor, "traceColor"}}};
    return desc;
}

/// Reads the `Type` of a nitro look; an unknown text counts as a fire colour.
inline NitroCustomizationType ParseNitroCustomizationType(std::string_view text)
{
    return Engine::ParseEnum<NitroCustomizationType>(text).value_or(NitroCustomizationType::FireColor);
}
}
