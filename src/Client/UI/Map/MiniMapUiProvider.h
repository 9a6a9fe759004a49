#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Map/MapMarkSource.h"

namespace Engine
{
class Graphic;
}

namespace Game
{
class MiniMap;

struct MiniMapUiProviderParams
{
    MapBaseParams Map;
    /// Shows the map's window until the handle is disposed. Without it the mini-map is no button.
    std::function<Disposable()> OpenMap;
};

/// The mini-map in its frame, "templates/hud/MiniMap", with the north and the state of the connection on its rim.
class MiniMapUiProvider final : public ClientInitializableComponent<MiniMapUiProviderParams>
{
    GAME_COMPONENT(MiniMapUiProvider, MiniMapUiProviderParams)

    /// Does as a press on it does: nothing before the tutorial allows the map.
    void OpenMinimap();
    TutorialTarget MinimapTutorialTarget() const { return _button; }

private:
    void Init() override;
    void ShowNorth(float heading) const;

    Ref<MiniMap> _miniMap;
    Ref<Button> _button;
    /// It turns with the map, and carries the north's letter at its top.
    Ref<Transform> _rotateAnchor;
    Ref<Transform> _northImageAnchor;
    Ref<Graphic> _connectionIcon;

    DisposableSlot _mapWindow;
};
}
