/*
 * Shows messages in a vertical layout and scrolls the layout's container by code. A message goes
 * straight in when the stack is idle; otherwise its maker waits in a queue that timers empty one
 * by one. Showing a cell adds a scroll step, and its fading later gives its room back. Container
 * placement depends on the cell count and the steps left, so a change to either must be followed
 * by `PlaceContainer`.
 */
#include "Client/UI/Lists/StackedViews.h"

#include "Engine/Canvas/Layout.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tween/Tweens.h"

namespace Game
{
DESCRIBE_TYPE(StackedViews, Component, FIELD(_container), FIELD(_verticalLayout), FIELD(_orientation), FIELD(_easeType),
              FIELD(_scrollDuration));

void StackedViews::Init()
{
    _verticalLayout->SetAlignment({{0.5f, _orientation == Orientation::BottomToTop ? 1.0f : 0.0f}});
    Clear();
    AtDispose([this] { Clear(); });
}

void StackedViews::Clear()
{
    // Timers and makers go together: a timer left alone would pop from an empty queue.
    _waits.Clear();
    _waiting.clear();
    _scroll.Clear();
    _stepsToScroll = 0;
    // `_cells` is emptied first, so whatever disposal sets off finds no old cells.
    for (ShownCell& shown : std::exchange(_cells, {}))
        shown.Use.Dispose();
}

void StackedViews::Enqueue(CellMaker make)
{
    if (_cells.empty() && _waiting.empty())
        return ShowCell(make);
    _waiting.push_back(std::move(make));
    // With a duration of 0.5, the first to wait gets 0.5 seconds and the second 1.
    Streams::Timer(_scrollDuration * static_cast<float>(_waiting.size()))
        .Subscribe([this] { ShowNextWaiting(); })
        .AddTo(_waits);
}

void StackedViews::ShowNextWaiting()
{
    const CellMaker make = std::move(_waiting.front());
    _waiting.pop_front();
    ShowCell(make);
}

void StackedViews::ShowCell(const CellMaker& make)
{
    StackedCellViewBase& cell = make(*InputParams().TemplatePool, _container->GetSceneObject());
    if (_orientation == Orientation::TopToBottom)
        cell.GetSceneObject().SetSiblingIndex(0);
    _cells.push_back({cell.AsDisposable(), &cell});
    cell.Faded().Subscribe([this, faded = Ref(&cell)] { OnFaded(faded); }).AddTo(cell.Disposables());
    if (_cells.size() > 1)
        Scroll();
    PlaceContainer();
    cell.Appear();
}

void StackedViews::OnFaded(Ref<StackedCellViewBase> cell)
{
    for (ShownCell& shown : _cells)
        shown.HasFaded |= shown.Cell == cell;
    // One that fades before an older one keeps its room, or the older one would jump.
    while (!_cells.empty() && _cells.front().HasFaded)
    {
        // Taken out of the queue before disposal, for the same reason as in `Clear`.
        Disposable use = _cells.front().Use;
        _cells.pop_front();
        use.Dispose();
    }
    if (_cells.empty())
    {
        _scroll.Clear();
        _stepsToScroll = 0;
    }
    else
        PlaceContainer();
}

void StackedViews::Scroll()
{
    const auto show = [this](float steps) {
        _stepsToScroll = steps;
        PlaceContainer();
    };
    // Added to what an unfinished scroll has left: 0.4 becomes 1.4, so the container doesn't jump.
    _stepsToScroll += 1;
    _scroll = Tweens::Between(_stepsToScroll, 0, _scrollDuration, show).SetEase(_easeType).SetOwner(this);
}

void StackedViews::PlaceContainer()
{
    const float step = InputParams().CellViewTemplate->CellSize() + _verticalLayout->Spacing();
    // Three cells with one step left and a step of 50 give 100.
    const float inView = (static_cast<float>(_cells.size()) - _stepsToScroll) * step;
    const float shift = inView - UiRect::Of(*this).Height();
    _container->SetAnchoredPosition({0, _orientation == Orientation::BottomToTop ? shift : -shift});
}
}
