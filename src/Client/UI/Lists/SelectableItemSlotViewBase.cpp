/*
 * Ties two yes-or-no streams of an item to pairs of tweens, so the slot's look follows the item.
 */
#include "Client/UI/Lists/SelectableItemSlotViewBase.h"

namespace Game
{
DESCRIBE_DERIVED(SelectableItemSlot, ListCell, FIELD(_button), FIELD(_selectedTween), FIELD(_notSelectedTween),
                 FIELD(_currentTween), FIELD(_notCurrentTween));

void SelectableItemSlot::Follow(const ISelectableItemSlotData& data)
{
    // A reused slot would otherwise still answer to its former item.
    Disposables().Clear();
    data.IsSelected().Subscribe([this](bool isSelected) { Select(isSelected); }).AddTo(Disposables());
    data.IsCurrent().Subscribe([this](bool isCurrent) { SetCurrent(isCurrent); }).AddTo(Disposables());
}
}
