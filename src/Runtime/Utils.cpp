#include "Runtime/Utils.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
namespace
{
constexpr float QuietestLevel = 0.0001f;
constexpr float DecibelsPerDecade = 20;

Task<> RunFade(std::unique_ptr<ReactiveCommand<float>> subject, float from, float to, float duration, float tolerance)
{
    float elapsed = 0;
    float value = from;
    do
    {
        co_await NextFrame();
        if (subject->SubscriberCount() == 0)
            break;
        elapsed += Time::UnscaledDelta();
        value = elapsed >= duration ? to : Math::Lerp(from, to, elapsed / duration);
        subject->Execute(value);
    } while (std::abs(value - to) >= tolerance);
    subject->Dispose();
}
}

Observable<float> Utils::Fade(float from, float to, float duration, float tolerance)
{
    auto subject = std::make_unique<ReactiveCommand<float>>();
    const Observable<float> steps = *subject;
    RunFade(std::move(subject), from, to, duration, tolerance);
    return steps;
}

float Utils::GetLogValueForMixer(float value)
{
    return DecibelsPerDecade * std::log10(Math::Clamp(value, QuietestLevel, 1));
}

float Utils::GetNormalizedPercentFromRange(float x, float minThresholdRange, float maxThresholdRange)
{
    if (x < minThresholdRange)
        return 0;
    const float percent = (x - minThresholdRange) / (maxThresholdRange - minThresholdRange);
    return std::isnan(percent) ? 1 : Math::Clamp01(percent);
}
}
