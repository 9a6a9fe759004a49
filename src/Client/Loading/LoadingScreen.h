#pragma once

#include "Client/Loading/LoadScheduler.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
class Label;
class Slider;
class UiRect;
}

namespace Game
{
/// The stages of a start, each a tenth of the bar.
enum class LoadingStep
{
    None = 0,
    LoadingMetaScene = 1,
    Authorization = 2,
    UpdatingContent = 3,
    ParsingContent = 4,
    ValidateContent = 5,
    ConnectingToMetaServer = 6,
    ValidateUserProfile = 7,
    ConnectingToRealtimeServer = 8,
    LoadingWorld = 9,
    Loaded = 10,
};
DESCRIBE_ENUM(LoadingStep, None, LoadingMetaScene, Authorization, UpdatingContent, ParsingContent, ValidateContent,
              ConnectingToMetaServer, ValidateUserProfile, ConnectingToRealtimeServer, LoadingWorld, Loaded)

/// Covers the picture from the start until the player is ready in the world. It lasts for the whole run.
class LoadingScreen final : public Component
{
    OBJECT_TYPE(LoadingScreen)

    using Step = LoadingStep;

    Step CurrentStep() const { return _currentStep; }
    /// `Loaded` hides the screen; any other step shows it.
    void SetCurrentStep(Step step);
    /// 0..1 within the current step.
    void SetStepProgress(float fraction);
    /// `SetStepProgress` for someone who may outlive the screen.
    std::function<void(float)> StepProgress();
    void SetUserId(const std::string& userId);

    Observable<> WorldLoaded() const { return _worldLoaded; }
    Game::LoadScheduler& LoadScheduler() { return _loadScheduler; }

private:
    void OnCreated() override { SetCurrentStep(_currentStep); }
    void OnFrame() override;

    Ref<Slider> _progressSlider;
    Ref<Label> _currentStepLabel;
    Ref<Label> _userIdLabel;
    /// They jump in turn, once a second.
    std::vector<Ref<UiRect>> _dots;

    Step _currentStep = Step::None;
    ReactiveCommand<> _worldLoaded;
    Game::LoadScheduler _loadScheduler;
};
}
