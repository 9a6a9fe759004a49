#pragma once

#include <cstdint>

namespace Game
{
/// Where the menu was opened.
enum class SettingsShowingPlace : int32_t
{
    FromMainWorldUI = 0,
    FromGarageUI = 1,
};
}
