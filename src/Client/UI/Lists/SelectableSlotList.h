#pragma once

#include "Client/UI/Lists/SelectableItemSlotViewBase.h"

namespace Game
{
/// Fills a `RecyclingList` with one selectable slot for each item. A member of the window that has the list.
template <class Item>
class SelectableSlotList final : public Object, public IListSource
{
public:
    using Items = std::vector<std::shared_ptr<Item>>;

    /// `place` is a fraction of the way that the list scrolls.
    void Show(RecyclingList& list, const SelectableItemSlotViewBase<Item>& slotTemplate, Items items, float place = 0)
    {
        _list = &list;
        _recycling = list.Recycling().Subscribe([](const Ref<ListCell>& cell) { cell.As<BoundListCell>()->Dispose(); });
        _slotTemplate = &slotTemplate;
        _items = std::move(items);
        list.SetSource(Ref<SelectableSlotList>(this));
        list.Reload(place);
    }

    /// For the end of a showing, if the slots follow anything but their items.
    void Clear()
    {
        if (_list)
            _list->Unload();
        _items.clear();
    }

    const Items& All() const { return _items; }
    Observable<std::shared_ptr<Item>> Clicked() const { return _clicked; }

private:
    int GetNumberOfCells() override { return static_cast<int>(_items.size()); }
    float GetCellViewSize(int) override { return _slotTemplate->CellSize(); }

    ListCell& GetCellView(RecyclingList& list, int dataIndex) override
    {
        SelectableItemSlotViewBase<Item>& slot = list.TakeCell(*_slotTemplate);
        slot.SetData(_items.at(dataIndex));
        slot.Clicked()
            .Subscribe([this](const std::shared_ptr<Item>& item) { _clicked.Execute(item); })
            .AddTo(slot.Disposables());
        return slot;
    }

    Ref<RecyclingList> _list;
    DisposableSlot _recycling;
    Ref<const SelectableItemSlotViewBase<Item>> _slotTemplate;
    Items _items;
    ReactiveCommand<std::shared_ptr<Item>> _clicked;
};
}
