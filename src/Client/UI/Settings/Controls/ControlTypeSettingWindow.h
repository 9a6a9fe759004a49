#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class ControlSlotView;

/// The choice of a steering scheme, and the way to the layout editor. It is given the scheme in use.
class ControlTypeSettingWindow final : public TypedWindow<ControlTypeSettingWindow, ControlType>
{
    OBJECT_TYPE(ControlTypeSettingWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

    /// Who listens applies and stores it.
    Observable<ControlType> OnSelectedControlType() const
    {
        return ForThisShowing<ControlType>(_onSelectedControlType);
    }

private:
    void Init() override;
    void Show(ControlType type);
    void Choose(ControlType type);

    Ref<Button> _configureButton;
    std::vector<Ref<ControlSlotView>> _controlSlots;

    ControlType _acceptedControlType = ControlType::None;
    ReactiveCommand<ControlType> _onSelectedControlType;
};
}
