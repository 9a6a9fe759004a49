#include "Client/UI/Lists/GenericScroller.h"

namespace Game
{
DESCRIBE_DERIVED(GenericScrollerBase, Component, FIELD(_scroller), FIELD(_viewTemplate));

void GenericScrollerBase::Init()
{
    AtDispose([this] {
        if (_scroller)
            _scroller->Unload();
        _listEvents.Clear();
    });
    _listEvents.Clear();
    _scroller->Recycling()
        .Subscribe([](const Ref<ListCell>& cell) { cell.As<BoundListCell>()->Dispose(); })
        .AddTo(_listEvents);
    _scroller->Snapped().Subscribe([this](const Ref<ListCell>& cell) { OnSnapped(*cell); }).AddTo(_listEvents);
    _scroller->SetSource(this);
    _scroller->Reload();
}

float GenericScrollerBase::GetCellViewSize(int)
{
    const UiRect& row = _viewTemplate->GetRect();
    return _scroller->IsHorizontal() ? row.Width() : row.Height();
}
}
