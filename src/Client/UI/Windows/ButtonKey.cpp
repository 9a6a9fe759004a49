#include "Client/UI/Windows/ButtonKey.h"

#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Reactive/ClockStreams.h"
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
    return Input::CapOf(Catalogue::Get<InputBindings>("settings/Input")->ButtonNamed(inputName).Keys.at(0));
}

Observable<PhraseValues> ButtonKey::CapsOf(std::vector<std::string_view> inputNames)
{
    const auto read = [names = std::move(inputNames)] {
        std::vector<std::string> caps;
        std::ranges::transform(names, std::back_inserter(caps), CapOf);
        return caps;
    };
    return Streams::Watch(read).Map([](const std::vector<std::string>& caps) {
        PhraseValues values;
        values.assign(caps.begin(), caps.end());
        return values;
    });
}

bool ButtonKey::WasPressed(std::string_view inputName)
{
    return Input::WasPressed(inputName) && !BelongsToWindows(inputName);
}

void ButtonKey::OnCreated()
{
    _label->SetPlainText(CapOf(_inputName));
}

void ButtonKey::OnLateFrame()
{
    _label->SetPlainText(CapOf(_inputName)); // the player may change the layout
    const bool isPressed = WasPressed(_inputName);
    const bool isEnter = Input::WasPressed(Key::Enter);
    if (isEnter && !isPressed)
        _windowPress = FirstPress(nullptr);
    const bool isSecondPress = isEnter && _windowPress.MayRepeat(SecondsAfterWindow);
    if (_button && isPressed && !isSecondPress)
        ClickByKey(*_button);
}
}
