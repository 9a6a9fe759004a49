#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
enum class DifficultyType
{
    Easy,
    Medium,
    Hard,
};
DESCRIBE_ENUM(DifficultyType, Easy, Medium, Hard)

/// How the difficulties of daily tasks are shown.
class DailyDifficultyPreset final : public Asset
{
    OBJECT_TYPE(DailyDifficultyPreset)

    static constexpr const char* LoadPath = "DailyTasks/DailyDifficultyPreset.asset";

    struct DifficultyPair
    {
        RECORD(DifficultyPair)

        DifficultyType Difficulty = DifficultyType::Easy;
        Engine::Color Color{0, 0, 0, 0};
        /// The key of a phrase.
        std::string Title;
    };

    const std::vector<DifficultyPair>& DifficultyPairs() const { return _difficultyPairs; }
    /// The first for that difficulty; without one, a clear colour and no title.
    DifficultyPair PairOf(DifficultyType difficulty) const;

private:
    std::vector<DifficultyPair> _difficultyPairs;
};
}
