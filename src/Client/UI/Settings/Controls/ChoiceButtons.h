#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"

namespace Game
{
/// A button that stands for one value of several, and shows whether that is the chosen one.
template <class Choice>
class ChoiceButton : public Component
{
public:
    Choice Value() const { return _value; }
    Observable<Choice> Clicked() const
    {
        return _button->Clicked().Map([value = _value] { return value; });
    }
    void SetSelected(bool isSelected) const { RestartEither(isSelected, _selectedTween, _notSelectedTween); }

protected:
    Choice _value{};
    Ref<Button> _button;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _notSelectedTween;
};

/// A scheme of steering.
class ControlSlotView final : public ChoiceButton<ControlType>
{
    OBJECT_TYPE(ControlSlotView)
};

/// An index for `TurnWidget::ChangeSensitivity`.
class SensitivityButton final : public ChoiceButton<int>
{
    OBJECT_TYPE(SensitivityButton)
};
}
