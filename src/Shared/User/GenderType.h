/*
 * Defines a gender as one of two values that can be named in text.
 */
#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
enum class GenderType
{
    Male,
    Female,
};
DESCRIBE_ENUM(GenderType, Male, Female)
}
