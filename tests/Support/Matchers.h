/*
 * Declares printers for vectors and rotations, and matchers that compare them within a tolerance.
 */
#pragma once

#include "Engine/Base/Quaternion.h"

#include <gmock/gmock.h>

namespace Engine
{
void PrintTo(Vector2 vector, std::ostream* out);
void PrintTo(Vector3 vector, std::ostream* out);
void PrintTo(Quaternion rotation, std::ostream* out);
}

namespace Testing
{
/// EXPECT_THAT(position, IsNear(Vector3{1, 2, 3}))
testing::Matcher<Engine::Vector2> IsNear(Engine::Vector2 expected, float distance = 1e-3f);
testing::Matcher<Engine::Vector3> IsNear(Engine::Vector3 expected, float distance = 1e-3f);
// The tolerance is the angle between both rotations, not a difference of their components.
testing::Matcher<Engine::Quaternion> IsNear(Engine::Quaternion expected, float degrees = 0.05f);
}
