#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
/// The names of the layers, from "settings/Layers".
namespace Layers
{
constexpr int Count = 32;

std::optional<int> Find(std::string_view name);
/// Throws `std::invalid_argument` for an unknown name.
int Named(std::string_view name);
/// Empty for a layer without a name.
std::string NameOf(int layer);
}

/// A set of layers. In files it is a list of names; "*" stands for all and "-Name" takes one out again.
struct LayerMask
{
    using Stored = std::vector<std::string>;

    static constexpr LayerMask All() { return {~0u}; }
    static constexpr LayerMask Of(int layer) { return {1u << layer}; }
    static LayerMask FromStored(const Stored& names);
    Stored ToStored() const;

    constexpr bool Contains(int layer) const { return (Bits >> layer & 1) != 0; }
    constexpr LayerMask operator|(LayerMask other) const { return {Bits | other.Bits}; }
    constexpr LayerMask operator&(LayerMask other) const { return {Bits & other.Bits}; }
    constexpr LayerMask operator~() const { return {~Bits}; }
    bool operator==(const LayerMask&) const = default;

    uint32_t Bits = 0;
};
}
