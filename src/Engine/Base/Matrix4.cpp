/*
 * Builds pose matrices and multiplies, inverts and transposes them, each held as four columns.
 * Inverse works out the rows of its result and relies on Transposed to put them in place.
 */
#include "Engine/Base/Matrix4.h"

namespace Engine
{
namespace
{
Vector4 Extend(Vector3 vector, float w)
{
    return {vector.X, vector.Y, vector.Z, w};
}
}

Matrix4 Matrix4::FromPose(Vector3 position, Quaternion rotation, Vector3 scale)
{
    // The formulas hold for a unit quaternion. A quarter turn about Z has z = w = 0.7071, so the
    // first column is (0, 1, 0). Scaling whole columns applies the scale before the turn.
    const auto [x, y, z, w] = rotation;
    return {{Vector4{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y), 0} * scale.X,
             Vector4{2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x), 0} * scale.Y,
             Vector4{2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y), 0} * scale.Z,
             Extend(position, 1)}};
}

Matrix4 Matrix4::operator*(const Matrix4& other) const
{
    return {{*this * other.Columns[0], *this * other.Columns[1], *this * other.Columns[2], *this * other.Columns[3]}};
}

Matrix4 Matrix4::Inverse() const
{
    // Cofactors, as cross products of the columns' upper parts a..d weighted with the bottom row.
    const Vector3 a = Columns[0].XYZ(), b = Columns[1].XYZ(), c = Columns[2].XYZ(), d = Columns[3].XYZ();
    const Vector4 bottom{Columns[0].W, Columns[1].W, Columns[2].W, Columns[3].W};
    const Vector3 leftCross = Cross(a, b);
    const Vector3 rightCross = Cross(c, d);
    const Vector3 leftMix = a * bottom.Y - b * bottom.X;
    const Vector3 rightMix = c * bottom.W - d * bottom.Z;

    const float determinant = Dot(leftCross, rightMix) + Dot(rightCross, leftMix);
    // Compared exactly, as it only guards the divisions below.
    if (determinant == 0)
        return {{Vector4::Zero, Vector4::Zero, Vector4::Zero, Vector4::Zero}};

    // For a scale of 2 and a move of 3, both along X, the determinant is 2 and the first row is
    // (0.5, 0, 0, -1.5), which takes 3 back to 0.
    const Matrix4 rows{{Extend(Cross(b, rightMix) + rightCross * bottom.Y, -Dot(b, rightCross)) / determinant,
                        Extend(Cross(rightMix, a) - rightCross * bottom.X, Dot(a, rightCross)) / determinant,
                        Extend(Cross(d, leftMix) + leftCross * bottom.W, -Dot(d, leftCross)) / determinant,
                        Extend(Cross(leftMix, c) - leftCross * bottom.Z, Dot(c, leftCross)) / determinant}};
    return rows.Transposed();
}

Matrix4 Matrix4::Transposed() const
{
    Matrix4 result;
    for (int row = 0; row < 4; ++row)
        result.Columns[row] = {At(row, 0), At(row, 1), At(row, 2), At(row, 3)};
    return result;
}
}
