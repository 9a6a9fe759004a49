#pragma once

#include "Client/DebugWindow/DebugPage.h"

namespace Engine
{
class Slider;
}

namespace Game
{
class FrameMonitor;
class SelectWorldDropdown;

/// How fast the game runs, in which steps, and what it shows of itself. What is set here holds for the whole run.
class DebugMainPage final : public DebugPage
{
    OBJECT_TYPE(DebugMainPage)

    void OnWorldLoaded(WorldDebugContext& world) override;
    void OnWorldUnloaded() override;

private:
    void OnStarted() override;
    void OnEnabled() override { ShowWorldSwitches(); }
    void OnDestroyed() override { _subscriptions.Clear(); }
    void OnClick(const Ref<Button>& button, std::function<void()> handler);

    void SetTimescale(float value);
    void SetTargetFps(int targetFps);
    void SetTargetFixedDeltaTime(float seconds);
    void StepTargetFps();
    void StepFixedDeltaTime();
    void FlipGroundCheck();
    void ShowGroundCheck() const;
    void FlipTelemetry();
    void FlipBikeMonitor();
    void ShowWorldSwitches() const;
    void StepFrameMonitor();
    void UnloadAssets();
    void RestartGame();

    Ref<FrameMonitor> _frameMonitor;
    Ref<SceneObject> _logConsole;
    Ref<SelectWorldDropdown> _selectWorldDropdown;

    Ref<Slider> _timeScaleSlider;
    Ref<Label> _timeScaleLabel;
    Ref<Button> _timeScaleZero;
    Ref<Button> _timeScaleOne;
    Ref<Button> _timeScaleTwo;
    Ref<Button> _switchTargetFps;
    Ref<Button> _switchTargetFixedDeltaTime;
    Ref<Button> _groundCheckButton;
    Ref<Button> _telemetry;
    Ref<Button> _bikeMonitor;
    Ref<Button> _showLogs;
    Ref<Button> _showFps;
    Ref<Button> _unloadAssets;
    Ref<Button> _restartGame;
    /// One entry for each `LogLevel`.
    Ref<DropDown> _logType;
    Ref<Label> _device;

    /// The step that a time scale of 1 goes with.
    float _fixedDeltaTime = 0;
    int _frameMonitorMode = 0;
    DisposableGroup _subscriptions;
};
}
