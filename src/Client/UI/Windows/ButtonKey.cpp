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

bool BelongsToWindows(std::string_view inputName)
{
    const Ref<IWindowManager> windows = Window::Client().WindowManager;
    const Ref<Window> top = windows ? windows->TopWindow().Value() : nullptr;
    return top && (windows->TopModalWindow().Value() || (inputName == "Cancel" && top->HasCloseButton()));
}
}

void ButtonKey::OnCreated()
{
    _label->SetText(CapOf(Catalogue::Get<InputBindings>("settings/Input")->ButtonNamed(_inputName).Keys.at(0)));
}

void ButtonKey::OnLateFrame()
{
    if (_button && Input::WasPressed(_inputName) && !BelongsToWindows(_inputName))
        _button->Click();
}
}
