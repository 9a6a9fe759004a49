#include "Client/UI/Adverts/AdvertCardWindow.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE_TYPE(AdvertCardWindow, Window, FIELD(_bar), FIELD(_secondsLeft));

void AdvertCardWindow::Init()
{
    _isWatched = false;
    CountDown().AddTo(Disposables());
}

Task<> AdvertCardWindow::CountDown()
{
    for (float passed = 0; passed < Seconds; passed += Time::UnscaledDelta())
    {
        _bar->SetValue(passed / Seconds);
        _secondsLeft->SetPlainText(std::to_string(Math::CeilToInt(Seconds - passed)));
        co_await NextFrame();
    }
    _isWatched = true;
    Close();
}
}
