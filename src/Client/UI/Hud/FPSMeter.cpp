/*
 * Writes the rate of the latest frame, not an average, into the label at a fixed real-time
 * interval.
 */
#include "Client/UI/Hud/FPSMeter.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(FPSMeter, Component, FIELD(_label), FIELD(_postfix), FIELD(_updateIntervalSeconds));

void FPSMeter::Init()
{
    Streams::Interval(_updateIntervalSeconds, Clock::Real)
        .StartWith()
        .Subscribe([this] { Capture(); })
        .AddTo(Disposables());
    AtDispose([this] { _label->SetText({}); });
}

void FPSMeter::Capture() const
{
    constexpr float HighestRate = INT16_MAX;
    // A zero delta has no rate; the label keeps its last text.
    if (Time::UnscaledDelta() <= 0)
        return;
    // A delta of 0.02 s gives 50; tiny ones stop at 32767.
    _label->SetText(Format("{0}{1}", Math::RoundToInt(std::min(1 / Time::UnscaledDelta(), HighestRate)), _postfix));
}
}
