#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

#include <set>

namespace Engine
{
class Label;
}

namespace Game
{
/// Readings of the running game in a corner of the picture, in modules that are switched one by one.
class FrameMonitor final : public Component
{
    OBJECT_TYPE(FrameMonitor)

    enum class Module
    {
        FrameRate,
        Memory,
        Audio,
        Advanced, ///< the machine, and what the picture costs
    };

    void SetShown(Module module, bool isShown);

private:
    void OnLateFrame() override;
    void Refresh();

    Ref<Label> _readings;

    std::set<Module> _shown;
    /// Frames since they were last counted.
    int _frames = 0;
    double _countedAt = 0;
    double _framesPerSecond = 0;
};
}
