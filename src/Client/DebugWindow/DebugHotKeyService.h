#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Input/Key.h"
#include "Runtime/Game.h"

#include <string>

namespace Engine
{
class SceneObject;
}

namespace Game
{
struct KeyCombo
{
    /// Such as "(F5+shift)".
    std::string ToString() const;
    /// Whether it went down in this frame. Other keys that are held as well do not matter.
    bool WasPressed() const;

    bool operator==(const KeyCombo&) const = default;

    Key KeyCode = Key::None;
    bool Ctrl = false;
    bool Shift = false;
};

/// Lets keys run the actions of a debug page. Each key is for one action, and each action has one key.
class DebugHotKeyService final : public Object
{
public:
    /// Two actions of one name are the same.
    struct Action
    {
        std::string Name;
        std::function<void()> Run;
    };

    ~DebugHotKeyService() override { Dispose(); }

    /// The title of `button`, if there is one, shows the key.
    void AddHotKey(Key key, Action onKeyDown, Ref<SceneObject> button = nullptr);
    void TryCreateHotKey(Key key, bool ctrl, bool shift, Action onKeyDown, Ref<SceneObject> button = nullptr);
    void RemoveHotKey(std::string_view actionName);
    void RemoveAllHotkeys();
    void Dispose() { RemoveAllHotkeys(); }

private:
    struct HotkeyData
    {
        std::string ActionName;
        KeyCombo Combo;
        Ref<SceneObject> Button;
        Disposable Subscription;
    };

    std::vector<HotkeyData> _hotKeys;
};
}
