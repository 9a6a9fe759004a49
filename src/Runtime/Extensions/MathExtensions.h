#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Base/Vector4.h"
#include "Engine/Base/VectorInt.h"
#include "Runtime/Game.h"

namespace Game
{
// Each coordinate is cut towards zero.
Vector2Int ToXZInt(Vector3 vector);
Vector3Int ToVector3Int(Vector3 vector);

/// The same keys, with slopes that lead through them without corners.
Curve WithSmoothTangents(const Curve& source);

/// The curve with time and value swapped, from `samplesCount` samples between time 0 and the last key. The source's
/// value should rise with time; a flat stretch keeps its first sample. Throws `std::out_of_range` if it has no keys.
Curve Inverse(const Curve& source, bool smoothTangents, int samplesCount);

/// One frame of a critically damped turn that arrives in about `time` seconds. The caller keeps `deriv`, which starts
/// at zero, between the frames.
Quaternion SmoothDampTo(Quaternion rot, Quaternion target, Vector4& deriv, float time);
}
