#pragma once

#include "Engine/Host/Host.h"

namespace Game
{
/// The steps of `--input`; none without that option. Throws `std::invalid_argument` if they cannot be read.
Engine::Host::Script ReadInputOption();
}
