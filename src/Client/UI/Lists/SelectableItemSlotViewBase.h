#pragma once

#include "Client/UI/Lists/GenericScroller.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"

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

/// Base of the items of type `T`. Two are equal if their hash codes are.
template <class T>
class DtoBase : public ISelectableItemSlotData
{
public:
    virtual ~DtoBase() = default;

    const ReadOnlyProperty<bool>& IsCurrent() const final { return _isCurrent; }
    const ReadOnlyProperty<bool>& IsSelected() const final { return _isSelected; }
    void SetCurrent(bool isCurrent) { _isCurrent.SetValue(isCurrent); }
    void SetSelected(bool isSelected) { _isSelected.SetValue(isSelected); }

    virtual size_t HashCode() const = 0;
    bool operator==(const DtoBase& other) const { return HashCode() == other.HashCode(); }

private:
    ReactiveProperty<bool> _isCurrent;
    ReactiveProperty<bool> _isSelected;
};

/// All of a selectable slot that does not depend on its item's type; name it as the base in `DESCRIBE_TYPE`.
class SelectableItemSlot : public BoundListCell
{
    RECORD(SelectableItemSlot)

    /// Along the list.
    virtual float CellSize() const = 0;
    virtual void Select(bool isSelected) { RestartEither(isSelected, _selectedTween, _notSelectedTween); }
    void SetCurrent(bool isCurrent) { RestartEither(isCurrent, _currentTween, _notCurrentTween); }

protected:
    void Bind(const ISelectableItemSlotData& data, std::function<void()> onClick);

private:
    Ref<Button> _button;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _notSelectedTween;
    Ref<TweenAnimation> _currentTween;
    Ref<TweenAnimation> _notCurrentTween;
};

/// A slot that shows its item's two flags and reports clicks with the item.
template <std::derived_from<ISelectableItemSlotData> TData>
class SelectableItemSlotViewBase : public SelectableItemSlot
{
public:
    /// First ends all of `Disposables()`, so add to them afterwards.
    virtual void SetData(std::shared_ptr<TData> data)
    {
        Disposables().Clear();
        _data = std::move(data);
        Bind(*_data, [this] { _clicked.Execute(_data); });
    }
    const std::shared_ptr<TData>& Data() const { return _data; }
    Observable<std::shared_ptr<TData>> Clicked() const { return _clicked; }

private:
    std::shared_ptr<TData> _data;
    ReactiveCommand<std::shared_ptr<TData>> _clicked;
};
}
