#pragma once

#include "SoundStudio/Recipe.h"

namespace Game::SoundStudio
{
/// Exactly the score's bars; what still rings after the last is laid over the first, so that it loops without a seam.
/// Throws for a word that is no note, and if the synthesiser fails.
SoundData Perform(const Score& score, int sampleRate);
}
