#pragma once

#include "Client/UI/Lists/GenericScroller.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Game
{
/// Two flags that have nothing to do with each other; whoever owns the items sets them.
class ISelectableItemSlotData
{
public:
    /// The item that is in use, such as the language of the game.
    virtual const ReadOnlyProperty<bool>& IsCurrent() const = 0;
    /// The item that is picked in the list.
    virtual const ReadOnlyProperty<bool>& IsSelected() const = 0;

protected:
    ~ISelectableItemSlotData() = default;
};

/// Base of the items.
class DtoBase : public ISelectableItemSlotData
{
public:
    virtual ~DtoBase() = default;

    const ReadOnlyProperty<bool>& IsCurrent() const final { return _isCurrent; }
    const ReadOnlyProperty<bool>& IsSelected() const final { return _isSelected; }
    void SetCurrent(bool isCurrent) { _isCurrent.SetValue(isCurrent); }
    void SetSelected(bool isSelected) { _isSelected.SetValue(isSelected); }

private:
    ReactiveProperty<bool> _isCurrent;
    ReactiveProperty<bool> _isSelected;
};

/// All of a selectable slot that does not depend on its item's type; name it as the base in `DESCRIBE_TYPE`.
class SelectableItemSlot : public BoundListCell
{
    RECORD(SelectableItemSlot)

protected:
    /// First ends all that the slot still had from another item.
    void Follow(const ISelectableItemSlotData& data);

    Ref<Button> _button;

private:
    void Select(bool isSelected) { RestartEither(isSelected, _selectedTween, _notSelectedTween); }
    void SetCurrent(bool isCurrent) { RestartEither(isCurrent, _currentTween, _notCurrentTween); }

    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _notSelectedTween;
    Ref<TweenAnimation> _currentTween;
    Ref<TweenAnimation> _notCurrentTween;
};

/// A row that shows its item's two flags and reports clicks with the item. `Init` shows the rest of `Data()`.
template <std::derived_from<ISelectableItemSlotData> TData>
class SelectableItemSlotViewBase
    : public GenericScrollerView<std::shared_ptr<TData>, std::shared_ptr<TData>, SelectableItemSlot>
{
public:
    void SetData(std::shared_ptr<TData> data)
    {
        this->Follow(*data);
        SelectableItemSlotViewBase::GenericScrollerView::SetData(std::move(data));
    }
    const std::shared_ptr<TData>& Data() const { return this->InputParams(); }
    Observable<std::shared_ptr<TData>> OnClicked() final
    {
        return this->_button->Clicked().Map([data = Data()] { return data; });
    }
};
}
