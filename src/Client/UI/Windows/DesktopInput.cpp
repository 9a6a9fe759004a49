// What lets keys and a pad work windows that were made for a finger. Only templates name these components.

#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "Client/UI/Windows/Window.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Input/FirstPress.h"

#include <map>

namespace Game
{
namespace
{
/// Gives the keys to a window that no `WindowManager` takes for modal, for as long as it runs.
class MenuInput final : public Component
{
    OBJECT_TYPE(MenuInput)

private:
    void OnEnabled() override { _menu = KeyFocus::Take(); }
    void OnDisabled() override { _menu.Clear(); }

    DisposableSlot _menu;
};
DESCRIBE_TYPE(MenuInput, Component);

/// Marks the one thing to press on a window. "Submit" presses that of the uppermost window in which a finger could, and
/// none where that window has several.
class MainButton final : public Component
{
    OBJECT_TYPE(MainButton)

private:
    static void PressOnSubmit()
    {
        if (_running.empty() || !Input::WasPressed("Submit"))
            return;
        std::multimap<int, Button*, std::greater<>> topDown;
        for (const MainButton* candidate : _running)
            if (Button* button = candidate->ReachableButton())
                topDown.emplace(button->GetSceneObject().FindAbove<Canvas>()->SortingOrder(), button);
        if (topDown.empty() || topDown.count(topDown.begin()->first) > 1)
            return;
        Input::UseUp("Submit"); // or the same key would open the chat
        Button& button = *topDown.begin()->second;
        if (_latest.MayRepeat() && !_latest.WasOn(button.GetSceneObject()))
            return;
        _latest = FirstPress(&button.GetSceneObject());
        ClickByKey(button);
    }

    Button* ReachableButton() const
    {
        const SceneObject& object = GetSceneObject();
        Button* button = object.Find<Button>();
        if (!button || !button->IsInteractable() || !(object.FindAbove<Window>() || object.FindAbove<MenuInput>()))
            return nullptr;
        const Graphic* hit = Pointer::HitTest(button->GetRect().WorldRect().Center());
        return hit && hit->GetSceneObject().IsBelow(object) ? button : nullptr;
    }

    void OnEnabled() override { _running.push_back(this); }
    void OnDisabled() override { std::erase(_running, this); }

    static inline std::vector<const MainButton*> _running;
    static inline FirstPress _latest;
    /// Before anything else reads the key.
    static inline const LoopHook _hook{Phase::Input, PressOnSubmit};
    static inline const LoopHook _resetHook{Phase::EndSystems, [] { _latest = {}; }};
};
DESCRIBE_TYPE(MainButton, Component);

/// Shows where the pad has moved the pointer, which the desktop's own arrow does not.
class PadPointer final : public Component
{
    OBJECT_TYPE(PadPointer)

private:
    void OnLateFrame() override
    {
        _mark->SetActive(Input::IsPadPointing());
        if (_mark->IsActive())
            _mark->GetTransform().SetPosition({Input::PointerPosition().X, Input::PointerPosition().Y, 0});
    }

    Ref<SceneObject> _mark;
};
DESCRIBE_TYPE(PadPointer, Component, FIELD(_mark));
}
}
