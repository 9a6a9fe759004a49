#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class IPlayer;
class SteeringControl;

struct TurnWidgetParams
{
    Ref<IPlayer> LocalPlayer;
    /// The player's stored choice.
    ControlType ControlsType = ControlType::Buttons;
};

/// Shows one form of steering, and passes on the axes of all of them.
class TurnWidget final : public InitializableComponent<TurnWidgetParams>
{
    GAME_COMPONENT(TurnWidget, TurnWidgetParams)

    ControlType CurrentControlType() const { return _currentControlType; }
    /// One that has no form of its own shows the buttons.
    void SelectedControlType(ControlType type);
    void ChangeSensitivity(ControlType type, int index) const;
    /// Fires at each change of any form.
    Observable<Vector2> DeltaPosition() const { return _deltaPosition; }

protected:
    void Init() override;

private:
    SteeringControl& FormOf(ControlType type) const;

    OrderedMap<ControlType, Ref<SteeringControl>> _forms;

    ControlType _currentControlType = ControlType::Buttons;
    ReactiveCommand<Vector2> _deltaPosition;
};
}
