#pragma once

#include "Engine/Base/Color.h"

/// The named colours of "settings/Palette". Asset files may write a name wherever they write a colour.
namespace Engine::Palette
{
/// "Accent", or "Accent 40%" for that share of its opacity. Throws `std::invalid_argument`.
Color Named(std::string_view name);
}
