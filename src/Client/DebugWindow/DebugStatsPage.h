#pragma once

#include "Client/DebugWindow/DebugPage.h"

namespace Game
{
class FrameMonitor;

/// Which build this is, and what the machine makes of it.
class DebugStatsPage final : public DebugPage
{
    OBJECT_TYPE(DebugStatsPage)

private:
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

    Ref<FrameMonitor> _frameMonitor;
    Ref<Label> _dpiLabel;
    Ref<Label> _buildInfoText;
};
}
