#include "Client/UI/Windows/ButtonKey.h"

#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Input/Input.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(ButtonKey, Component, FIELD(_inputName), FIELD(_label), FIELD(_button));

namespace
{
std::string CapOf(Key key)
{
    constexpr std::string_view DigitPrefix = "Digit";
    const std::string name = EnumText(key);
    if (name.starts_with(DigitPrefix))
        return name.substr(DigitPrefix.size());
    return key == Key::Escape ? "Esc" : name;
}

/// A window locks its own buttons while another covers it; nothing does that for a button outside the windows.
bool IsUnderModalWindow(const Button& button)
{
    const Ref<IWindowManager> windows = Window::Client().WindowManager;
    return windows && windows->TopModalWindow().Value() && !button.GetSceneObject().FindAbove<Window>();
}
}

void ButtonKey::OnCreated()
{
    _label->SetText(CapOf(Catalogue::Get<InputBindings>("settings/Input")->ButtonNamed(_inputName).Keys.at(0)));
}

void ButtonKey::OnLateFrame()
{
    if (_button && Input::WasPressed(_inputName) && !IsUnderModalWindow(*_button))
        _button->Click();
}
}
