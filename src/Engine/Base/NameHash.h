#pragma once

#include <cstdint>
#include <string_view>

namespace Engine
{
/// A number that stands for a name, the same in every run: 32-bit FNV-1a.
constexpr int NameHash(std::string_view name)
{
    uint32_t hash = 2166136261u;
    for (const char character : name)
        hash = (hash ^ static_cast<uint8_t>(character)) * 16777619u;
    return static_cast<int>(hash);
}
}
