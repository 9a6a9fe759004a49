/*
 * Declares the fields of the daily difficulty preset and finds the entry for a difficulty.
 */
#include "Client/Presets/DailyDifficultyPreset.h"

#include <algorithm>

namespace Game
{
DESCRIBE(DailyDifficultyPreset::DifficultyPair, FIELD(Difficulty), FIELD(Color), FIELD(Title));
DESCRIBE_TYPE(DailyDifficultyPreset, Asset, FIELD(_difficultyPairs));

DailyDifficultyPreset::DifficultyPair DailyDifficultyPreset::PairOf(DifficultyType difficulty) const
{
    const auto found = std::ranges::find(_difficultyPairs, difficulty, &DifficultyPair::Difficulty);
    // A copy is returned, since the fallback exists only within this call.
    return found != _difficultyPairs.end() ? *found : DifficultyPair{.Difficulty = difficulty};
}
}
