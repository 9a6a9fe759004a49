/*
 * Keeps the presentation settings in step with the stored preset and with whether the garage is
 * open. Both sources are merged into one stream, and each event looks up the preset anew and
 * applies its city or garage half. The running controller is also kept in a file-wide reference,
 * through which the static query reaches the current preset.
 */
#include "Client/Graphics/GraphicsSettingsController.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Engine/Base/Format.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
Ref<GraphicsSettingsController> running;
}

bool GraphicsSettingsController::AllowsGroundVFX(bool isLocalBike)
{
    if (!running)
        return true;
    // Null while no known preset is applied, and then the answer is no for every bike.
    const GraphicSettingsAssociator* preset = running->_current.Value();
    return preset && (isLocalBike ? preset->EnableLocalGroundVFX : preset->EnableNetworkGroundVFX);
}

void GraphicsSettingsController::Init()
{
    running = this;
    LocalDataSettings& settings = InputParams().LocalDataStorage->Settings;
    // Filled in before the subscription below, so the first application already finds a chosen
    // type.
    if (settings.GraphicSettings.Value().SettingsType == GraphicSettingsType::None)
        settings.GraphicSettings.SetValue({settings.GetGraphicSettingsType()});

    const Ref<IGarageState> garages = InputParams().GaragesSystem;
    // The current value is skipped because StartWith already causes the first application.
    const Observable<bool> garageChanged = garages ? garages->IsGarageOpen().SkipCurrent() : Observable<bool>();
    Streams::Merge(garageChanged, settings.GraphicSettings.Changed())
        .StartWith()
        .Subscribe([this, garages] { ApplyGraphicSettings(garages && garages->IsGarageOpen().Value()); })
        .AddTo(Disposables());
    AtDispose([this] {
        running = nullptr;
        _current.SetValue(nullptr);
    });
}

void GraphicsSettingsController::ApplyGraphicSettings(bool isOpened)
{
    const GraphicSettingsType stored = InputParams().LocalDataStorage->Settings.GraphicSettings.Value().SettingsType;
    const std::vector<GraphicSettingsAssociator>& presets = InputParams().Presets->GraphicPresets;
    const auto preset = std::ranges::find(presets, stored, &GraphicSettingsAssociator::GraphicType);
    if (preset == presets.end())
    {
        Log::Error(Format("Can't find graphic settings preset {0}", EnumText(stored)));
        // The presentation settings stay as they were; only the followers learn that there is no
        // preset.
        return _current.SetValue(nullptr);
    }

    // The window keeps the size that the player gave it; it is the scene that is drawn with fewer rows.
    const bool isNative = preset->ResolutionPreset == ResolutionPresets::Native;
    // Only the height is passed on: 1080 for FullHD1080p, none for Native.
    Presentation::Settings().SceneHeight = isNative ? std::nullopt : std::optional(preset->Resolution().Y);
    (isOpened ? preset->Garage : preset->City).Apply();
    // Points into the presets' own vector, which must therefore not change while this is followed.
    // Set last, so followers find the presentation settings already updated.
    _current.SetValue(&*preset);
}
}
