#pragma once

namespace Engine
{
}

/// Everything above the engine layer. It uses the engine's names as its own.
namespace Game
{
using namespace Engine;
}
