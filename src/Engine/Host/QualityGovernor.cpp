#include "Engine/Host/QualityGovernor.h"

#include "Engine/Base/Math.h"

namespace Engine
{
namespace
{
struct Step
{
    PictureQuality Quality;
    /// Pictures a second. The two are far enough apart that a step up cannot be followed by a step down.
    float LeftBelow;
    float RaisedAbove;
};

/// By level. The worse a picture would look, the more patience there is before it comes to that.
constexpr Step Steps[] = {
    {{}, 40, Math::Infinity},
    {{.Samples = 1, .ShadowMapSize = 1536, .HasSoftShadows = false}, 27, 120},
    {{.Samples = 1, .Scale = 0.75f, .ShadowMapSize = 1024, .HasSoftShadows = false}, 20, 50},
    {{.Samples = 1, .Scale = 0.5f, .ShadowMapSize = 1024, .HasSoftShadows = false}, 0, 40},
};

/// It judges by the majority of so many pictures and seconds, so that one stall while loading changes nothing.
constexpr int LeastPictures = 8;
constexpr float LeastSeconds = 1;
}

void QualityGovernor::Note(float seconds)
{
    ++_pictures;
    const Step& step = Steps[static_cast<int>(_level)];
    _slowPictures += seconds * step.LeftBelow > 1;
    _quickPictures += seconds * step.RaisedAbove < 1;
    _seconds += seconds;
    if (_pictures < LeastPictures || _seconds < LeastSeconds)
        return;

    int level = static_cast<int>(_level);
    if (2 * _slowPictures > _pictures)
        ++level;
    if (2 * _quickPictures > _pictures)
        --level;
    *this = QualityGovernor(static_cast<QualityLevel>(level));
}

PictureQuality QualityGovernor::QualityOf(QualityLevel level)
{
    return Steps[static_cast<int>(level)].Quality;
}
}
