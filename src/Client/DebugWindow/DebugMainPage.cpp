/*
 * Lets a tester change the pace of the game and switch its monitors, with the present state in the
 * captions. OnStarted reads the engine's values, shows them and wires the controls; later changes
 * of time and frame rate go through setters that write the engine's value and its caption
 * together. Telemetry and the bike monitor need a world, so their captions are redrawn when one
 * comes or goes and when the page is enabled. The subscriptions end with the page.
 */
#include "Client/DebugWindow/DebugMainPage.h"

#include "Client/DebugWindow/DebugDropdowns.h"
#include "Client/DebugWindow/FrameMonitor.h"
#include "Client/DebugWindow/WorldDebugContext.h"
#include "Client/UI/BikeControls/BikeMonitor.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Engine/Base/LogHistory.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(DebugMainPage, DebugPage, FIELD(_frameMonitor), FIELD(_logConsole), FIELD(_selectWorldDropdown),
              FIELD(_timeScaleSlider), FIELD(_timeScaleLabel), FIELD(_timeScaleZero), FIELD(_timeScaleOne),
              FIELD(_timeScaleTwo), FIELD(_switchTargetFps), FIELD(_switchTargetFixedDeltaTime),
              FIELD(_groundCheckButton), FIELD(_telemetry), FIELD(_bikeMonitor), FIELD(_showLogs), FIELD(_showFps),
              FIELD(_unloadAssets), FIELD(_restartGame), FIELD(_logType), FIELD(_device));

namespace
{
constexpr float MostTimeScale = 2;
constexpr int FrameRates[] = {5, 10, 15, 30, 60, 120};
constexpr float FixedDeltaTimes[] = {0.0077f, 0.0155f, 0.0333f, 0.0455f, 0.0755f, 0.1f, 0.15f};
/// Read by the bike's physics in every step.
constexpr std::string_view GroundCheckKey = "IsGroundCheck";

void Caption(const Ref<Button>& button, std::string_view text)
{
    // A button given here needs a label somewhere below it, which may be inactive.
    button->GetSceneObject().FindBelow<Label>(Inactive::Include)->SetText(text);
}

SceneObject& MonitorOf(const WorldDebugContext& world)
{
    // The monitor belongs to the world's hud, so it is looked up at each use and not kept.
    return world.World.Scene.Hud->BikeUiProvider().BikeMonitor().GetSceneObject();
}

/// After the last comes the first, and after a value that is not listed the second.
template <class T, size_t Count>
T NextOf(const T (&values)[Count], const std::function<bool(T)>& isPresent)
{
    const auto present = std::ranges::find_if(values, isPresent);
    // With the frame rates, 30 gives 60, 120 at index 5 wraps to (5 + 1) % 6 = 0 and gives 5, and
    // an unlisted 24 gives 10. The list needs at least two entries.
    return present == std::end(values) ? values[1] : values[(present - values + 1) % Count];
}
}

void DebugMainPage::OnStarted()
{
    // Taken before the first SetTimescale, which multiplies it by the scale and would otherwise
    // set a step of 0.
    _fixedDeltaTime = Time::PhysicsStep;
    _timeScaleSlider->SetRange(0, MostTimeScale);
    _timeScaleSlider->Changed().Subscribe([this](float value) { SetTimescale(value); }).AddTo(_subscriptions);
    // Fills the caption even if the game is paused, as SetTimescale leaves the step alone at scale
    // 0.
    SetTargetFixedDeltaTime(Time::PhysicsStep);
    SetTimescale(Time::Scale());
    OnClick(_timeScaleZero, [this] { SetTimescale(0); });
    OnClick(_timeScaleOne, [this] { SetTimescale(1); });
    OnClick(_timeScaleTwo, [this] { SetTimescale(2); });

    const std::string lines[] = {"Device Name: " + Device::Machine().Name, "Device Model: " + Device::Machine().Model,
                                 "Video Type: " + Device::Display().GraphicsName,
                                 "Processor Type: " + Device::Machine().ProcessorType};
    _device->SetPlainText(Text::Join(lines, "\n"));

    // Whatever was stored before, the check is on once this page has started.
    Preferences::SetInt(GroundCheckKey, 1);
    ShowGroundCheck();
    OnClick(_groundCheckButton, [this] { FlipGroundCheck(); });
    OnClick(_telemetry, [this] { FlipTelemetry(); });
    OnClick(_bikeMonitor, [this] { FlipBikeMonitor(); });
    OnClick(_showLogs, [this] { _logConsole->SetActive(true); });
    OnClick(_showFps, [this] { StepFrameMonitor(); });
    OnClick(_switchTargetFps, [this] { StepTargetFps(); });
    OnClick(_switchTargetFixedDeltaTime, [this] { StepFixedDeltaTime(); });
    OnClick(_unloadAssets, [this] { UnloadAssets(); });
    OnClick(_restartGame, [this] { RestartGame(); });
    // The index is taken as the level itself, so the entries must stand in the order of the enum's
    // values.
    _logType->Changed()
        .Subscribe([](int level) { LogHistory::SetLowestLevel(static_cast<LogLevel>(level)); })
        .AddTo(_subscriptions);

    // A key flips it too.
    Streams::Watch([this] {
        return _world && MonitorOf(*_world).IsActive();
    }).Subscribe([this](bool) {
          ShowWorldSwitches();
      }).AddTo(_subscriptions);

    // Without a target the button keeps the caption it came with until the first click.
    if (const std::optional<int> targetFps = Presentation::Settings().TargetFrameRate)
        SetTargetFps(*targetFps);
}

void DebugMainPage::OnClick(const Ref<Button>& button, std::function<void()> handler)
{
    button->Clicked().Subscribe(std::move(handler)).AddTo(_subscriptions);
}

void DebugMainPage::OnWorldLoaded(WorldDebugContext& world)
{
    DebugPage::OnWorldLoaded(world);
    _selectWorldDropdown->SetWorld(&world);
    ShowWorldSwitches();
}

void DebugMainPage::OnWorldUnloaded()
{
    DebugPage::OnWorldUnloaded();
    // The dropdown holds a bare pointer, which must not outlive the world.
    _selectWorldDropdown->SetWorld(nullptr);
    ShowWorldSwitches();
}

// The physics step grows and shrinks with the scale, so their ratio stays the same: from a base of
// 0.02, scale 0.5 gives 0.01 and scale 2 gives 0.04. Values outside 0 to 2 are clamped first, so 3
// counts as 2.
void DebugMainPage::SetTimescale(float value)
{
    const float scale = Math::Clamp(value, 0, MostTimeScale);
    // With a notice, the slider's handler would call this method again.
    _timeScaleSlider->SetValue(scale, Notify::No);
    Time::SetScale(scale);
    // At scale 0 the physics keep their last step, as a step of no length is not possible.
    if (scale > 0)
        SetTargetFixedDeltaTime(_fixedDeltaTime * scale);
    _timeScaleLabel->SetText(Format("TimeScale: {0:0.00}", scale));
}

void DebugMainPage::SetTargetFps(int targetFps)
{
    Presentation::Settings().TargetFrameRate = targetFps;
    Caption(_switchTargetFps, Format("Target Fps: {0}", targetFps));
}

void DebugMainPage::SetTargetFixedDeltaTime(float seconds)
{
    Time::SetPhysicsStep(seconds);
    Caption(_switchTargetFixedDeltaTime, Format("Fixed Delta: {0:0.000}", seconds));
}

void DebugMainPage::StepTargetFps()
{
    // A missing target equals no rate in the list, so the first click then sets 10.
    SetTargetFps(NextOf<int>(FrameRates, [](int rate) { return Presentation::Settings().TargetFrameRate == rate; }));
}

void DebugMainPage::StepFixedDeltaTime()
{
    // Floats are compared with a tolerance. A step that a time scale has changed, such as 0.01, is
    // not listed and leads to 0.0155.
    SetTargetFixedDeltaTime(
        NextOf<float>(FixedDeltaTimes, [](float step) { return Math::Approximately(step, Time::PhysicsStep); }));
}

void DebugMainPage::FlipGroundCheck()
{
    // Subtraction swaps 1 and 0; a missing key counts as 1 and so becomes 0.
    Preferences::SetInt(GroundCheckKey, 1 - Preferences::GetInt(GroundCheckKey, 1));
    ShowGroundCheck();
}

void DebugMainPage::ShowGroundCheck() const
{
    Caption(_groundCheckButton, Preferences::GetInt(GroundCheckKey, 1) == 1 ? "Ground check: on" : "Ground check: off");
}

void DebugMainPage::FlipTelemetry()
{
    if (_world)
        _world->Telemetry.IsEnabled = !_world->Telemetry.IsEnabled;
    // Runs without a world too, and then shows "not connected".
    ShowWorldSwitches();
}

void DebugMainPage::FlipBikeMonitor()
{
    if (!_world)
        return;
    SceneObject& monitor = MonitorOf(*_world);
    monitor.SetActive(!monitor.IsActive());
    ShowWorldSwitches();
}

void DebugMainPage::ShowWorldSwitches() const
{
    Caption(_telemetry, std::string("Telemetry: ") + (!_world                       ? "not connected"
                                                      : _world->Telemetry.IsEnabled ? "ON"
                                                                                    : "off"));
    Caption(_bikeMonitor, _world && MonitorOf(*_world).IsActive() ? "Bike Monitor: On" : "Bike Monitor: Off");
}

void DebugMainPage::StepFrameMonitor()
{
    using enum FrameMonitor::Module;
    constexpr int ModeCount = 3;
    // Mode 0 hides all modules, 1 shows frame rate and memory, 2 adds audio, and the next click
    // returns to 0.
    _frameMonitorMode = (_frameMonitorMode + 1) % ModeCount;
    for (const FrameMonitor::Module module : {FrameRate, Memory})
        _frameMonitor->SetShown(module, _frameMonitorMode >= 1);
    _frameMonitor->SetShown(Audio, _frameMonitorMode == 2);
    _frameMonitor->SetShown(Advanced, false);
}

void DebugMainPage::UnloadAssets()
{
    constexpr int64_t Megabyte = 1 << 20;
    Catalogue::ReleaseUnused();
    // Read after the release and cut to whole megabytes: 500,000,000 bytes are shown as 476.
    Caption(_unloadAssets, Format("Unload assets: {0} MB used", Device::UsedMemoryBytes() / Megabyte));
}

void DebugMainPage::RestartGame()
{
    // A phone would be asked to start the app again in a second.
    Caption(_restartGame, "Hard restart: not supported");
}
}
