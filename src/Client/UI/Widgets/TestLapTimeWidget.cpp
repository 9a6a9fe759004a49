#include "Client/UI/Widgets/TestLapTimeWidget.h"

#include "Engine/Base/Format.h"

namespace Game
{
DESCRIBE_TYPE(TestLapTimeWidget, Component, FIELD(_bestLapTimeText), FIELD(_currentLapTimeText));

namespace
{
std::string LapText(float seconds)
{
    // Rounded before it is split, so that 59.999 carries over into a minute.
    const int hundredths = Math::RoundHalfAwayToInt(seconds * 100.0);
    return Format("{0:00}:{1:00}:{2:00}", hundredths / 100 / 60, hundredths / 100 % 60, hundredths % 100);
}
}

void TestLapTimeWidget::ResetBestLapTime()
{
    _bestLapTimeText->SetText("BEST LAP: --:--:--");
}

void TestLapTimeWidget::SetBestLapTime(float seconds)
{
    _bestLapTimeText->SetText("BEST LAP: " + LapText(seconds));
}

void TestLapTimeWidget::SetCurrentTime(float seconds)
{
    _currentLapTimeText->SetText("CURRENT: " + LapText(seconds));
}
}
