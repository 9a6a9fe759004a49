#include "Engine/Host/QualityGovernor.h"

namespace Engine
{
namespace
{
/// Far enough apart that one step up cannot turn a quick picture into a slow one, which would make it swing.
constexpr float SlowSeconds = 1.0f / 30;
constexpr float QuickSeconds = 1.0f / 100;
/// It judges by the majority of so many pictures and seconds, so that one stall while loading changes nothing.
constexpr int LeastPictures = 8;
constexpr float LeastSeconds = 1;
}

void QualityGovernor::Note(float seconds)
{
    ++_pictures;
    _slowPictures += seconds > SlowSeconds;
    _quickPictures += seconds < QuickSeconds;
    _seconds += seconds;
    if (_pictures < LeastPictures || _seconds < LeastSeconds)
        return;

    int level = static_cast<int>(_level);
    if (2 * _slowPictures > _pictures && _level != QualityLevel::Lowest)
        ++level;
    if (2 * _quickPictures > _pictures && _level != QualityLevel::High)
        --level;
    *this = QualityGovernor(static_cast<QualityLevel>(level));
}

PictureQuality QualityGovernor::QualityOf(QualityLevel level)
{
    switch (level)
    {
    case QualityLevel::High: return {};
    case QualityLevel::Medium: return {.Samples = 1, .ShadowMapSize = 1536, .HasSoftShadows = false};
    case QualityLevel::Low: return {.Samples = 1, .Scale = 0.75f, .ShadowMapSize = 1024, .HasSoftShadows = false};
    default: return {.Samples = 1, .Scale = 0.5f, .ShadowMapSize = 512, .HasSoftShadows = false};
    }
}
}
