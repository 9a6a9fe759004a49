#include "Engine/Host/QualityGovernor.h"

#include "Engine/Base/Math.h"

#include <utility>

namespace Engine
{
namespace
{
struct Step
{
    /// Pictures a second. A display's refresh hides how much time there is to spare, so none asks for more than 60.
    float LeftBelow;
    float RaisedAbove;
};

/// By level. The worse a picture would look, the more patience there is before it comes to that.
constexpr Step Steps[] = {
    {40, Math::Infinity},
    {27, 50},
    {20, 50},
    {0, 40},
};

/// It judges by the majority of so many pictures and seconds, so that one stall while loading changes nothing.
constexpr int LeastPictures = 8;
constexpr float LeastSeconds = 1;
/// A step up that has to be taken back makes the next wait this many times as long.
constexpr int PatienceGrowth = 16;
}

void QualityGovernor::Note(float seconds)
{
    const Step& step = Steps[static_cast<int>(_level)];
    ++_spell.Pictures;
    _spell.SlowPictures += seconds * step.LeftBelow > 1;
    _spell.QuickPictures += seconds * step.RaisedAbove < 1;
    _spell.Seconds += seconds;
    if (_spell.Pictures >= LeastPictures && _spell.Seconds >= LeastSeconds)
        Judge(std::exchange(_spell, {}));
}

void QualityGovernor::Judge(const Spell& spell)
{
    const bool isSlow = 2 * spell.SlowPictures > spell.Pictures;
    const bool isQuick = 2 * spell.QuickPictures > spell.Pictures;
    if (isSlow && _wasRaised)
        _patience *= PatienceGrowth;
    _quickSpells = isQuick ? _quickSpells + 1 : 0;
    _wasRaised = _level != _best && _quickSpells >= _patience;
    if (!isSlow && !_wasRaised)
        return;
    _level = static_cast<QualityLevel>(static_cast<int>(_level) + (isSlow ? 1 : -1));
    _quickSpells = 0;
}
}
