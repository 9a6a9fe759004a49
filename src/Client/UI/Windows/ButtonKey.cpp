#include "Client/UI/Windows/ButtonKey.h"

#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(ButtonKey, Component, FIELD(_inputName), FIELD(_label), FIELD(_button));

namespace
{
/// Who presses a window's main button twice shall not open the next thing.
constexpr float SecondsAfterWindow = 1;

bool BelongsToWindows(std::string_view inputName)
{
    const Ref<IWindowManager> windows = Window::Client().WindowManager;
    const Ref<Window> top = windows ? windows->TopWindow().Value() : nullptr;
    return top && (windows->TopModalWindow().Value() || windows->TopFullScreenWindow().Value() ||
                   (inputName == "Cancel" && top->HasCloseButton()));
}
}

std::string ButtonKey::CapOf(std::string_view inputName)
{
    constexpr std::string_view DigitPrefix = "Digit";
    const Key key = Catalogue::Get<InputBindings>("settings/Input")->ButtonNamed(inputName).Keys.at(0);
    const std::string name = EnumText(key);
    if (name.starts_with(DigitPrefix))
        return name.substr(DigitPrefix.size());
    return key == Key::Escape ? "Esc" : name;
}

bool ButtonKey::WasPressed(std::string_view inputName)
{
    return Input::WasPressed(inputName) && !BelongsToWindows(inputName);
}

void ButtonKey::OnCreated()
{
    _label->SetText(CapOf(_inputName));
}

void ButtonKey::OnLateFrame()
{
    const bool isPressed = WasPressed(_inputName);
    const bool isEnter = Input::WasPressed(Key::Enter);
    if (isEnter && !isPressed)
        _windowPressTime = Time::RealNow();
    const bool isSecondPress = isEnter && Time::RealNow() - _windowPressTime < SecondsAfterWindow;
    if (_button && isPressed && !isSecondPress)
        ClickByKey(*_button);
}
}
