#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Label;
class Toggle;
}

namespace Game
{
/// A switch that the line of active cheats names while it is on.
class IToggle
{
public:
    virtual std::string Name() const = 0;
    virtual bool IsOn() const = 0;
    virtual Observable<bool> Toggled() const = 0;

protected:
    ~IToggle() = default;
};

/// Makes a toggle of the interface such a switch.
class ToggleWrapper final : public Component, public IToggle
{
    OBJECT_TYPE(ToggleWrapper)

    std::string Name() const override;
    bool IsOn() const override;
    Observable<bool> Toggled() const override;
    bool Inverted() const { return _inverted; }

private:
    Ref<Toggle> _toggle;
    bool _inverted = false;
};

struct ActiveCheatData
{
    Ref<IToggle> ToggleWrapper;
    /// It counts as active while it is off.
    bool Inverted = false;
};

/// The line that lists the debug switches which are on. It is empty while none is.
class ActiveCheatsInfo final : public Component
{
    OBJECT_TYPE(ActiveCheatsInfo)

    void AddToggle(ActiveCheatData data);

private:
    void OnStarted() override;
    void OnDestroyed() override { _subscriptions.Clear(); }
    void Redraw() const;

    Ref<Label> _activeCheatsText;
    std::vector<ActiveCheatData> _cheatData;
    DisposableGroup _subscriptions;
};
}
