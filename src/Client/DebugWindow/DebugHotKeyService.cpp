/*
 * Keeps a list of shortcuts, each with a subscription that looks at the keys in every frame and
 * runs the action when its combination goes down. Adding refuses a known name or combination and
 * writes the combination behind the button's title; removing takes it off again. Entry and
 * subscription go together, so a removed shortcut no longer fires.
 */
#include "Client/DebugWindow/DebugHotKeyService.h"

#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Toggle.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/StringExtensions.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
Label* TitleOf(const Ref<SceneObject>& button)
{
    return button ? button->FindBelow<Label>(Inactive::Include) : nullptr;
}
}

std::string KeyCombo::ToString() const
{
    return Format("({0}{1}{2})", EnumText(KeyCode), Ctrl ? "+ctrl" : "", Shift ? "+shift" : "");
}

bool KeyCombo::WasPressed() const
{
    // Since extra keys are ignored, ctrl with F5 sets off a plain F5 shortcut as well as one for
    // F5 with ctrl.
    return Input::WasPressed(KeyCode) && !Input::IsEnteringText() && (!Ctrl || Input::IsHeld(Key::Control)) &&
           (!Shift || Input::IsHeld(Key::Shift));
}

void DebugHotKeyService::AddHotKey(Key key, Action onKeyDown, Ref<SceneObject> button)
{
    TryCreateHotKey(key, false, false, std::move(onKeyDown), button);
}

void DebugHotKeyService::TryCreateHotKey(Key key, bool ctrl, bool shift, Action onKeyDown, Ref<SceneObject> button)
{
    if (!onKeyDown.Run)
        return;
    const KeyCombo combo{key, ctrl, shift};
    if (const auto known = std::ranges::find(_hotKeys, onKeyDown.Name, &HotkeyData::ActionName);
        known != _hotKeys.end())
        return Log::Error(Format("Shortcut for {0} already exist : {1}", onKeyDown.Name, known->Combo.ToString()));
    if (std::ranges::count(_hotKeys, combo, &HotkeyData::Combo))
        return Log::Error(Format("Shortcut for {0} already exist : {1} ", combo.ToString(), onKeyDown.Name));

    // Holds copies and not the list entry, which moves when the vector grows or an earlier entry
    // is erased.
    const auto runIfPressed = [combo, run = std::move(onKeyDown.Run)] {
        if (combo.WasPressed())
            run();
    };
    if (Label* title = TitleOf(button))
        title->SetText(title->GetText() + combo.ToString());
    _hotKeys.push_back({std::move(onKeyDown.Name), combo, button, Streams::EveryFrame().Subscribe(runIfPressed)});
}

void DebugHotKeyService::RemoveHotKey(std::string_view actionName)
{
    const auto known = std::ranges::find(_hotKeys, actionName, &HotkeyData::ActionName);
    if (known == _hotKeys.end())
        return;
    // Taken out first, because erasing invalidates the iterator while the button and combination
    // are still needed.
    HotkeyData removed = std::move(*known);
    _hotKeys.erase(known);
    removed.Subscription.Dispose();
    if (Label* title = TitleOf(removed.Button))
        title->SetText(TrimEnd(title->GetText(), removed.Combo.ToString()));
    if (Toggle* toggle = removed.Button ? removed.Button->Find<Toggle>() : nullptr)
        toggle->SetOn(false, Notify::No);
}

void DebugHotKeyService::RemoveAllHotkeys()
{
    // The name is copied, as the entry that owns it is moved from during the removal.
    while (!_hotKeys.empty())
        RemoveHotKey(std::string(_hotKeys.front().ActionName));
}
}
