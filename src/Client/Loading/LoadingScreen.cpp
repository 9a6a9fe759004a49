/*
 * Turns the current stage and a fraction within it into a slider position and a phrase, and keeps
 * a row of dots hopping. `SetCurrentStep` stores the stage first, because `SetStepProgress`
 * computes the bar from both values. On `Loaded` the screen is hidden before the event goes out to
 * its listeners.
 */
#include "Client/Loading/LoadingScreen.h"

#include "Client/Loading/CachedLocalization.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"

namespace Game
{
DESCRIBE_TYPE(LoadingScreen, Component, FIELD(_progressSlider), FIELD(_currentStepLabel), FIELD(_userIdLabel),
              FIELD(_dots));

namespace
{
// The value of the last stage is the divisor, so half of `UpdatingContent` gives (3 + 0.5) / 10 =
// 0.35.
constexpr float StepsCount = static_cast<float>(LoadingStep::Loaded);
/// The phrase of each `LoadingStep`.
constexpr std::string_view StepNames[] = {"",
                                          "loading_start",
                                          "loading_signin",
                                          "loading_update",
                                          "loading_read",
                                          "loading_check",
                                          "loading_server",
                                          "loading_profile",
                                          "loading_riders",
                                          "loading_city",
                                          ""};
// The phrases are looked up by the number of the step, so a stage added without one stops the
// build here.
static_assert(std::size(StepNames) == static_cast<size_t>(LoadingStep::Loaded) + 1);
constexpr float JumpHeight = 14;
constexpr float JumpSeconds = 0.4f;
constexpr float SecondsBetweenDots = 0.15f;
}

void LoadingScreen::SetCurrentStep(Step step)
{
    _currentStep = step;
    _currentStepLabel->GetSceneObject().SetActive(step != Step::None);
    _currentStepLabel->SetText(CachedLocalization::Localize(StepNames[static_cast<size_t>(step)]));
    SetStepProgress(0);
    GetSceneObject().SetActive(step != Step::Loaded);
    if (step == Step::Loaded)
        _worldLoaded.Execute();
}

void LoadingScreen::SetStepProgress(float fraction)
{
    const float share = (static_cast<float>(_currentStep) + fraction) / StepsCount;
    // The room is joined after the world was built, and some steps are tried again: the bar does not run backwards
    // then.
    const bool isNewStart = _currentStep <= Step::LoadingMetaScene;
    // A bar at 0.9 in `LoadingWorld` stays there when `ConnectingToRealtimeServer` gives 0.8. Only
    // the first two steps may pull it back.
    _progressSlider->SetNormalizedValue(isNewStart ? share : std::max(share, _progressSlider->NormalizedValue()));
}

std::function<void(float)> LoadingScreen::StepProgress()
{
    return [screen = Ref(this)](float fraction) {
        if (screen)
            screen->SetStepProgress(fraction);
    };
}

void LoadingScreen::SetUserId(const std::string& userId)
{
    _userIdLabel->SetPlainText("User ID: " + userId);
}

void LoadingScreen::OnFrame()
{
    float sinceJump = static_cast<float>(std::fmod(Time::RealNow(), 1.0));
    for (const Ref<UiRect>& dot : _dots)
    {
        // Each dot starts 0.15 s after the one before; the clamp keeps it on the ground before and
        // after its hop. At 0.5 s the first has landed, the second is coming down and the third is
        // at the top. A sixth would start at 0.75 s and be cut off when the second ends.
        const float flight = Math::Clamp01(sinceJump / JumpSeconds);
        dot->SetAnchoredPosition({dot->AnchoredPosition().X, JumpHeight * std::sin(flight * Math::Pi)});
        sinceJump -= SecondsBetweenDots;
    }
}
}
