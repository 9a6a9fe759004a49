#pragma once

namespace Engine
{
enum class BackgroundPriority
{
    BelowNormal, ///< gives way to the game's other threads when the processor is short
    Normal,
};

/// Counts for the work that `RunInBackground` starts from now on, until the loop is reset.
void SetBackgroundPriority(BackgroundPriority priority);
}
