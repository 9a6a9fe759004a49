/*
 * Connects the recycling list to its source and works out how long each row is. `Load` drops the
 * earlier subscriptions first, so it can run repeatedly, and subscribes before it reloads, so that
 * cells recycled by the reload are disposed.
 */
#include "Client/UI/Lists/GenericScroller.h"

#include "Engine/Tween/Ease.h"

namespace Game
{
DESCRIBE(GenericScrollerBase, FIELD(_scroller), FIELD(_viewTemplate), FIELD(_widestStretch));

void GenericScrollerBase::RushTo(int dataIndex) const
{
    constexpr float Seconds = 0.2f;
    JumpTo({.DataIndex = dataIndex, .Seconds = Seconds, .Ease = FunctionOf(Ease::InBack)});
}

void GenericScrollerBase::Load(float place)
{
    _listEvents.Clear();
    _scroller->Recycling()
        .Subscribe([](const Ref<ListCell>& cell) { cell.As<BoundListCell>()->Dispose(); })
        .AddTo(_listEvents);
    _scroller->Snapped().Subscribe([this](const Ref<ListCell>& cell) { OnSnapped(*cell); }).AddTo(_listEvents);
    _scroller->SetSource(this);
    _scroller->Reload(place);
}

void GenericScrollerBase::Unload()
{
    if (_scroller)
        _scroller->Unload();
    // Cleared last, so that a cell recycled during the unloading still loses its bindings.
    _listEvents.Clear();
}

float GenericScrollerBase::GetCellViewSize(int dataIndex)
{
    const auto lengthOf = [this](const UiRect& rect) {
        return _scroller->IsHorizontal() ? rect.Width() : rect.Height();
    };
    const float usual = lengthOf(TemplateOf(dataIndex).GetRect());
    const auto count = static_cast<float>(GetNumberOfCells());
    // Rows have one gap fewer than their count, hence the added spacing. A list of 500 with
    // spacing 10 and 4 rows gives 510 / 4 - 10 = 117.5; rows of 100 take that if `_widestStretch`
    // is 1.5, but stay at 100 if it is 1.
    const float share = (lengthOf(_scroller->GetRect()) + _scroller->Spacing()) / count - _scroller->Spacing();
    return Math::Clamp(share, usual, usual * _widestStretch);
}
}
