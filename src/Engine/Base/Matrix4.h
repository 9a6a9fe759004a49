#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Base/Vector4.h"

namespace Engine
{
/// Column-major, for column vectors; the identity by default. `a * b` applies `b` first.
struct Matrix4
{
    Vector4 Columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    static const Matrix4 Identity;

    /// Scales, then rotates, then moves.
    static Matrix4 FromPose(Vector3 position, Quaternion rotation = {}, Vector3 scale = Vector3::One);

    constexpr float& At(int row, int column) { return Columns[column][row]; }
    constexpr float At(int row, int column) const { return Columns[column][row]; }
    /// The 16 numbers, column by column.
    const float* Data() const { return &Columns[0].X; }
    constexpr Vector3 Position() const { return Columns[3].XYZ(); }

    constexpr Vector4 operator*(Vector4 vector) const
    {
        return Columns[0] * vector.X + Columns[1] * vector.Y + Columns[2] * vector.Z + Columns[3] * vector.W;
    }
    Matrix4 operator*(const Matrix4& other) const;

    /// Leaves out the translation.
    constexpr Vector3 TransformVector(Vector3 vector) const
    {
        return Columns[0].XYZ() * vector.X + Columns[1].XYZ() * vector.Y + Columns[2].XYZ() * vector.Z;
    }
    /// Leaves out the division that a perspective needs.
    constexpr Vector3 TransformPoint(Vector3 point) const { return TransformVector(point) + Position(); }

    /// All zeros if there is none.
    Matrix4 Inverse() const;
    Matrix4 Transposed() const;

    bool operator==(const Matrix4&) const = default;
};

inline constexpr Matrix4 Matrix4::Identity{};
}
