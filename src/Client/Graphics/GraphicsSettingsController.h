#pragma once

#include "Client/Graphics/GraphicSettings.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"

namespace Game
{
class LocalDataStorage;

/// What the graphics need to know of the garages.
class IGarageState
{
public:
    virtual const ReadOnlyProperty<bool>& IsGarageOpen() const = 0;

protected:
    ~IGarageState() = default;
};

struct GraphicsSettingsControllerParams
{
    /// None in a world without garages.
    Ref<IGarageState> GaragesSystem;
    Ref<Game::LocalDataStorage> LocalDataStorage;
    Ref<const GraphicSettings> Presets;
};

/// Chooses a preset on the first run, and applies the stored one whenever it changes or the garage opens or closes.
class GraphicsSettingsController final : public Initializable<GraphicsSettingsControllerParams>
{
    INITIALIZABLE(GraphicsSettingsController, GraphicsSettingsControllerParams)

    /// Whether the tyres of the own bike, or of another, throw up the ground. Outside a world they always do.
    static bool AllowsGroundVFX(bool isLocalBike);

    /// Null before the first is applied, and while the stored one is unknown. Whoever has a part in a preset, such as
    /// the skid marks, follows this.
    const ReadOnlyProperty<const GraphicSettingsAssociator*>& CurrentGraphicSetting() const { return _current; }
    void ApplyGraphicSettings(bool isOpened);

private:
    void Init() override;

    ReactiveProperty<const GraphicSettingsAssociator*> _current;
};
}
