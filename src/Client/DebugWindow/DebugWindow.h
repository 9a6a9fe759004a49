#pragma once

#include "Client/DebugWindow/WorldDebugContext.h"
#include "Client/Scenes/IDebugWindow.h"
#include "Engine/Scene/Component.h"

#include <optional>

namespace Engine
{
class Button;
class Toggle;
}

namespace Game
{
class DebugPage;

/// The window of cheats and readings for whoever works on the game; see docs/debug.md. It lasts for the whole run, and
/// lies over all other windows.
class DebugWindow final : public Component, public IDebugWindow
{
    OBJECT_TYPE(DebugWindow)

    struct Tab
    {
        RECORD(Tab)

        Ref<DebugPage> Content;
        Ref<Toggle> TabToggle;
    };

    bool IsVisible() const { return _isVisible; }
    void SetVisible(bool isVisible);

    void OnClientInitialized() override;
    void OnWorldLoaded(const WorldServices& world) override;
    void OnWorldUnloaded() override;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override { _subscriptions.Clear(); }
    void ReadGesture();
    void Select(const Tab& selected) const;

    Ref<SceneObject> _content;
    Ref<Button> _closeButton;
    std::vector<Tab> _tabs;

    bool _isVisible = false;
    /// Real seconds for which four fingers have been held while the window is hidden.
    float _fourTapsDuration = 0;
    std::optional<WorldDebugContext> _worldDebugContext;
    DisposableGroup _subscriptions;
    DisposableSlot _backKey;
};
}
