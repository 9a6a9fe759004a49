/*
 * Prints vectors and rotations readably in failure messages and matches them within a tolerance.
 * GoogleTest finds `PrintTo` through the namespace of its argument, so these functions must stay
 * beside their types.
 */
#include "Support/Matchers.h"

namespace Engine
{
void PrintTo(Vector2 vector, std::ostream* out)
{
    *out << '(' << vector.X << ", " << vector.Y << ')';
}
void PrintTo(Vector3 vector, std::ostream* out)
{
    *out << '(' << vector.X << ", " << vector.Y << ", " << vector.Z << ')';
}
void PrintTo(Quaternion rotation, std::ostream* out)
{
    PrintTo(rotation.ToEuler(), out);
}
}

namespace Testing
{
using namespace Engine;

namespace
{
MATCHER_P2(IsWithinDistance, expected, limit, "")
{
    // A distance of NaN fails this comparison, so it never counts as near.
    return Distance(arg, expected) <= limit;
}
MATCHER_P2(IsWithinAngle, expected, limit, "")
{
    return Angle(arg, expected) <= limit;
}
}

testing::Matcher<Vector2> IsNear(Vector2 expected, float distance)
{
    return IsWithinDistance(expected, distance);
}
testing::Matcher<Vector3> IsNear(Vector3 expected, float distance)
{
    return IsWithinDistance(expected, distance);
}
testing::Matcher<Quaternion> IsNear(Quaternion expected, float degrees)
{
    return IsWithinAngle(expected, degrees);
}
}
