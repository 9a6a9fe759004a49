#pragma once

#include "Client/DebugWindow/ActiveCheatsInfo.h"
#include "Engine/Canvas/Button.h"

#include <variant>

namespace Engine
{
class DropDown;
class InputField;
}

namespace Game
{
/// What an action of a debug page takes. That decides which control it gets.
using DebugCallback =
    std::variant<std::function<void()>, std::function<void(int)>, std::function<void(std::string)>,
                 std::function<void(bool)>, std::function<void(bool, int)>, std::function<void(int, int)>>;

/// A control of a debug page: a button, with fields for what its action takes.
class DebugActionAbstract : public Component
{
    RECORD(DebugActionAbstract)

    Engine::Button& Button() const { return *_button; }
    std::string Title() const;
    /// The control takes up what was last entered under that title.
    virtual void SetTitle(std::string_view title);
    /// Throws if the control is not for such an action.
    virtual void SetAction(const DebugCallback& action) = 0;
    virtual void OnClick() = 0;

protected:
    void OnCreated() override;
    void OnDestroyed() override { _subscriptions.Clear(); }

    Ref<Engine::Button> _button;
    Ref<Label> _label;

private:
    DisposableGroup _subscriptions;
};

template <class... Inputs>
class DebugActionWith : public DebugActionAbstract
{
public:
    void SetAction(const DebugCallback& action) final { Action = std::get<std::function<void(Inputs...)>>(action); }

    std::function<void(Inputs...)> Action;
};

class DebugAction final : public DebugActionWith<>
{
    OBJECT_TYPE(DebugAction)

    void OnClick() override { Action(); }
};

class DebugActionInt final : public DebugActionWith<int>
{
    OBJECT_TYPE(DebugActionInt)

    void SetTitle(std::string_view title) override;
    /// What is no number counts as -1, and is not remembered.
    void OnClick() override;

private:
    Ref<InputField> _inputField;
};

class DebugActionString final : public DebugActionWith<std::string>
{
    OBJECT_TYPE(DebugActionString)

    void SetTitle(std::string_view title) override;
    void OnClick() override;

private:
    Ref<InputField> _inputField;
};

class DebugActionDoubleInt final : public DebugActionWith<int, int>
{
    OBJECT_TYPE(DebugActionDoubleInt)

    /// Does nothing unless both are numbers.
    void OnClick() override;

private:
    Ref<InputField> _inputFieldA;
    Ref<InputField> _inputFieldB;
};

class DebugActionSelectableInt final : public DebugActionWith<int>
{
    OBJECT_TYPE(DebugActionSelectableInt)

    void SetDrop(std::vector<std::string> options);
    /// Runs the action with the index of the chosen option.
    void OnClick() override;

private:
    Ref<DropDown> _dropdown;
};

/// Each click flips it. It is off at the start of every run.
template <class... Inputs>
class DebugSwitch : public DebugActionWith<bool, Inputs...>, public IToggle
{
public:
    std::string Name() const override { return this->Title(); }
    bool IsOn() const override { return _isOn; }
    Observable<bool> Toggled() const override { return _isOnChanged; }

protected:
    void Flip(Inputs... inputs)
    {
        _isOn = !_isOn;
        this->Action(_isOn, inputs...);
        _isOnImage->SetActive(_isOn);
        _isOnChanged.Execute(_isOn);
    }

    Ref<SceneObject> _isOnImage;

private:
    bool _isOn = false;
    ReactiveCommand<bool> _isOnChanged;
};

class DebugActionToggle final : public DebugSwitch<>
{
    OBJECT_TYPE(DebugActionToggle)

    void OnClick() override { Flip(); }
};

class DebugActionToggleInt final : public DebugSwitch<int>
{
    OBJECT_TYPE(DebugActionToggleInt)

    /// What is no number counts as 0.
    void OnClick() override;

private:
    Ref<InputField> _inputField;
};
}
