/*
 * Runs a stopwatch that writes the game time since its start into a label on each frame.
 */
#include "Client/DebugWindow/SceneTools.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(DebugScreenTimer, Component);
DESCRIBE_TYPE(HideIfProductionBuild, Component);

void DebugScreenTimer::OnCreated()
{
    _text = GetSceneObject().Find<Label>();
}

void DebugScreenTimer::StartTimer()
{
    // Set before the object is activated, as `OnFrame` switches off one without a start time.
    _startTime = static_cast<float>(Time::Now());
    GetSceneObject().SetActive(true);
}

void DebugScreenTimer::OnFrame()
{
    if (_startTime > 0)
        _text->SetText(Format("{0:F2}", Time::Now() - _startTime));
    else
        GetSceneObject().SetActive(false);
}
}
