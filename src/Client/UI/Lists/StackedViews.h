#pragma once

#include "Engine/Tween/Tween.h"
#include "Runtime/TemplatePool.h"

#include <deque>

namespace Engine
{
class UiRect;
class VerticalLayout;
}

namespace Game
{
/// What `StackedViews` needs of a cell. The cell decides by itself when to fade.
class StackedCellViewBase : public InitializableComponentBase
{
public:
    /// The height of the cell.
    virtual float CellSize() const = 0;
    /// Fires when the cell has faded out.
    virtual Observable<> Faded() const = 0;
    virtual void Appear() = 0;
    virtual void Fade() = 0;
};

template <class Record>
using StackedCellView = WithParams<StackedCellViewBase, Record>;

struct StackedViewsParams
{
    /// Its size is the step by which the stack scrolls.
    Ref<const StackedCellViewBase> CellViewTemplate;
    Ref<Game::TemplatePool> TemplatePool;
};

/// A short stack of messages: each new one scrolls in at one end, and leaves without moving the others when it has
/// faded. Those that come in a crowd wait for a scroll of their own.
class StackedViews final : public InitializableComponent<StackedViewsParams>
{
    GAME_COMPONENT(StackedViews, StackedViewsParams)

    enum class Orientation
    {
        BottomToTop,
        TopToBottom,
    };

    template <std::derived_from<StackedCellViewBase> Cell>
    void Add(const Cell& cellTemplate, typename Cell::Params cellParams)
    {
        Enqueue([original = Ref(&cellTemplate), cellParams](TemplatePool& pool, SceneObject& parent) -> Cell& {
            return pool.Get(*original, cellParams, &parent);
        });
    }

    /// Removes the cells that are shown and those that wait.
    void Clear();

private:
    using CellMaker = std::function<StackedCellViewBase&(TemplatePool&, SceneObject& parent)>;

    struct ShownCell
    {
        Disposable Use;
        Ref<StackedCellViewBase> Cell;
        bool HasFaded = false;
    };

    void Init() override;
    void Enqueue(CellMaker make);
    void ShowNextWaiting();
    void ShowCell(const CellMaker& make);
    void OnFaded(Ref<StackedCellViewBase> cell);
    void Scroll();
    void PlaceContainer();

    /// Fills the stack's own rectangle.
    Ref<UiRect> _container;
    Ref<VerticalLayout> _verticalLayout;
    Orientation _orientation = Orientation::BottomToTop;
    Ease _easeType = Ease::InOutQuad;
    /// Seconds.
    float _scrollDuration = 0;

    /// The oldest first.
    std::deque<ShownCell> _cells;
    std::deque<CellMaker> _waiting;
    DisposableGroup _waits;
    DisposableSlot _scroll;
    /// How many cells the container is still short of its place.
    float _stepsToScroll = 0;
};
DESCRIBE_ENUM(StackedViews::Orientation, BottomToTop, TopToBottom)
}
