#pragma once

#include "SoundStudio/Recipe.h"

namespace Game::SoundStudio
{
/// The sum of a recipe's layers, at any level.
SoundData Synthesize(const Recipe& recipe);
}
