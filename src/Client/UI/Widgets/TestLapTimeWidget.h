#pragma once

#include "Engine/Canvas/Label.h"
#include "Runtime/Game.h"

namespace Game
{
/// The current and the best lap of a test ride, to the hundredth of a second. It is for developers and not translated.
class TestLapTimeWidget final : public Component
{
    OBJECT_TYPE(TestLapTimeWidget)

    void ResetBestLapTime();
    void SetBestLapTime(float seconds);
    void SetCurrentTime(float seconds);

private:
    Ref<Label> _bestLapTimeText;
    Ref<Label> _currentLapTimeText;
};
}
