/*
 * Integer grid coordinates as plain values, with a conversion to and from a stored pair and a hash
 * that lets the two-dimensional one key unordered containers.
 */
#pragma once

#include <array>
#include <cstdint>
#include <functional>

namespace Engine
{
/// A cell of a grid; usable as a key.
struct Vector2Int
{
    int X = 0;
    int Y = 0;

    using Stored = std::array<int, 2>;
    static Vector2Int FromStored(const Stored& stored) { return {stored[0], stored[1]}; }
    Stored ToStored() const { return {X, Y}; }

    constexpr Vector2Int operator+(Vector2Int other) const { return {X + other.X, Y + other.Y}; }
    constexpr Vector2Int operator-(Vector2Int other) const { return {X - other.X, Y - other.Y}; }
    bool operator==(const Vector2Int&) const = default;
};

struct Vector3Int
{
    int X = 0;
    int Y = 0;
    int Z = 0;

    bool operator==(const Vector3Int&) const = default;
};
}

template <>
struct std::hash<Engine::Vector2Int>
{
    size_t operator()(Engine::Vector2Int cell) const
    {
        // Y passes through an unsigned 32-bit type so that a negative one cannot spread its sign
        // bits over X: (0, -1) gives 0x00000000FFFFFFFF, (1, 2) gives 0x0000000100000002.
        return static_cast<uint64_t>(cell.X) << 32 | static_cast<uint32_t>(cell.Y);
    }
};
