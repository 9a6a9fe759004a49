#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Engine/Rendering/Renderer.h"

namespace Engine
{
enum class QualityLevel
{
    High,
    Medium,
    Low,
    Lowest,
};
DESCRIBE_ENUM(QualityLevel, High, Medium, Low, Lowest)

/// Lowers the picture's quality while the machine cannot keep up with it, and raises it when there is time to spare.
class QualityGovernor
{
public:
    explicit QualityGovernor(QualityLevel first) : _level(first) {}

    /// How long drawing and showing a picture took.
    void Note(float seconds);
    QualityLevel Level() const { return _level; }
    static PictureQuality QualityOf(QualityLevel level);

private:
    QualityLevel _level;
    /// Pictures and their seconds since the last judgement.
    int _pictures = 0;
    int _slowPictures = 0;
    int _quickPictures = 0;
    float _seconds = 0;
};
}
