/*
 * Implements the controls of the debug pages, which turn the text of their fields into arguments
 * for a stored action. The base class routes the button's click to the virtual OnClick, and each
 * control reads its fields there. The int and string controls also keep their last input in the
 * preferences, under a key made from their title, so the title has to be set before input is
 * restored or saved.
 */
#include "Client/DebugWindow/DebugActions.h"

#include "Engine/Base/Text.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Device/Preferences.h"

namespace Game
{
DESCRIBE_DERIVED(DebugActionAbstract, Component, FIELD(_button), FIELD(_label));
DESCRIBE_TYPE(DebugAction, DebugActionAbstract);
DESCRIBE_TYPE(DebugActionInt, DebugActionAbstract, FIELD(_inputField));
DESCRIBE_TYPE(DebugActionString, DebugActionAbstract, FIELD(_inputField));
DESCRIBE_TYPE(DebugActionDoubleInt, DebugActionAbstract, FIELD(_inputFieldA), FIELD(_inputFieldB));
DESCRIBE_TYPE(DebugActionSelectableInt, DebugActionAbstract, FIELD(_dropdown));
DESCRIBE_TYPE(DebugActionToggle, DebugActionAbstract, FIELD(_isOnImage));
DESCRIBE_TYPE(DebugActionToggleInt, DebugActionAbstract, FIELD(_isOnImage), FIELD(_inputField));

namespace
{
constexpr std::string_view IntKey = "DebugActionInt_";
constexpr std::string_view StringKey = "DebugActionString_";

// The kind keeps an int and a string control of the same title apart: the title "Speed" gives
// "DebugActionInt_Speed" or "DebugActionString_Speed".
std::string KeyFor(std::string_view kind, const DebugActionAbstract& control)
{
    return std::string(kind) + control.Title();
}

std::optional<int> NumberIn(const Ref<InputField>& field)
{
    return Text::ParseInt(field->GetText());
}
}

std::string DebugActionAbstract::Title() const
{
    return _label->GetText();
}

void DebugActionAbstract::SetTitle(std::string_view title)
{
    _label->SetText(title);
}

void DebugActionAbstract::OnCreated()
{
    _button->Clicked().Subscribe([this] { OnClick(); }).AddTo(_subscriptions);
}

void DebugActionInt::SetTitle(std::string_view title)
{
    constexpr int NeverEntered = -1;
    DebugActionAbstract::SetTitle(title);
    // The base has to set the label first, because KeyFor reads the title back from it. With
    // nothing stored, the field shows -1.
    _inputField->SetText(std::to_string(Preferences::GetInt(KeyFor(IntKey, *this), NeverEntered)));
}

void DebugActionInt::OnClick()
{
    constexpr int NotANumber = -1;
    const std::optional<int> number = NumberIn(_inputField);
    Action(number.value_or(NotANumber));
    if (!number)
        return;
    Preferences::SetInt(KeyFor(IntKey, *this), *number);
    Preferences::Save();
}

void DebugActionString::SetTitle(std::string_view title)
{
    DebugActionAbstract::SetTitle(title);
    _inputField->SetText(Preferences::GetString(KeyFor(StringKey, *this)));
}

void DebugActionString::OnClick()
{
    Action(_inputField->GetText());
    Preferences::SetString(KeyFor(StringKey, *this), _inputField->GetText());
    Preferences::Save();
}

void DebugActionDoubleInt::OnClick()
{
    const std::optional<int> first = NumberIn(_inputFieldA);
    const std::optional<int> second = NumberIn(_inputFieldB);
    if (first && second)
        Action(*first, *second);
}

void DebugActionSelectableInt::SetDrop(std::vector<std::string> options)
{
    _dropdown->SetOptions(std::move(options));
    // Selects the first option without notifying listeners, as nobody has chosen it.
    _dropdown->SetValue(0, Notify::No);
}

void DebugActionSelectableInt::OnClick()
{
    Action(_dropdown->Value());
}

void DebugActionToggleInt::OnClick()
{
    // The switch flips even when the field holds no number.
    Flip(NumberIn(_inputField).value_or(0));
}
}
