#pragma once

#include "Engine/Rendering/Presentation.h"

namespace Engine
{
/// Lowers the picture's quality while the machine cannot keep up with it, and raises it again while it can.
class QualityGovernor
{
public:
    /// It begins at `best` and never goes above it.
    explicit QualityGovernor(QualityLevel best) : _best(best), _level(best) {}

    /// How long drawing and showing a picture took.
    void Note(float seconds);
    QualityLevel Level() const { return _level; }
    QualityLevel Best() const { return _best; }

private:
    /// The pictures that are judged together.
    struct Spell
    {
        int Pictures = 0;
        int SlowPictures = 0;
        int QuickPictures = 0;
        float Seconds = 0;
    };

    void Judge(const Spell& spell);

    QualityLevel _best;
    QualityLevel _level;
    Spell _spell;
    /// Quick spells in a row, and how many of them it takes to try the next better level.
    int _quickSpells = 0;
    int _patience = 1;
    bool _wasRaised = false;
};
}
