#pragma once

#include "Engine/Canvas/ScrollView.h"

#include <deque>

namespace Engine
{
class RecyclingList;

/// Base of the views that a recycling list shows.
class ListCell : public UiElement
{
    OBJECT_TYPE(ListCell)

    /// -1 while it is in stock.
    int DataIndex() const { return _dataIndex; }
    /// See `RecyclingList::RefreshCells`.
    virtual void RefreshCellView() {}

private:
    friend class RecyclingList;

    int _dataIndex = -1;
    ObjectId _template;
};

class IListSource
{
public:
    virtual int GetNumberOfCells() = 0;
    /// The length of the cell along the list.
    virtual float GetCellViewSize(int dataIndex) = 0;
    /// Takes a cell from `list.TakeCell` and fills it.
    virtual ListCell& GetCellView(RecyclingList& list, int dataIndex) = 0;

protected:
    ~IListSource() = default;
};

/// A scroll view over any number of rows, of which only those in view exist. It makes its own content rectangle.
/// Positions are measured along the list, from its top or left end.
class RecyclingList : public ScrollView
{
    OBJECT_TYPE(RecyclingList)

    struct Jump
    {
        int DataIndex = 0;
        /// The point of the view, 0 its start and 1 its end, to which the jump brings the point `CellOffset` of the
        /// cell, as far as the ends of the list allow.
        float ViewOffset = 0;
        float CellOffset = 0;
        /// Real time; 0 arrives inside the call.
        float Seconds = 0;
        /// From time to way, both 0..1. None slows down softly.
        std::function<float(float)> Ease;
        /// Not called if the player or another jump cuts in.
        std::function<void()> OnArrived;
    };

    void OnLoaded() { UiElement::OnLoaded(); }

    /// The list reloads late in this frame, unless `Reload` is called before.
    void SetSource(Ref<IListSource> source);
    /// Recycles all cells, asks for count and sizes again and shows the list at `fraction` of its scroll range.
    void Reload(float fraction = 0);
    /// Recycles all cells and shows nothing until the next reload.
    void Unload();
    void RefreshCells();
    /// In list order.
    std::vector<Ref<ListCell>> ActiveCells() const { return {_cells.begin(), _cells.end()}; }
    int Count() const { return static_cast<int>(_starts.size()) - 1; }
    float Spacing() const { return _spacing; }

    /// An active cell from the stock of that template, or a new copy of it.
    template <std::derived_from<ListCell> T>
    T& TakeCell(const T& cellTemplate)
    {
        return static_cast<T&>(TakeCellOf(cellTemplate));
    }
    /// A cell is about to go back into stock; it still has its index.
    const Observable<Ref<ListCell>>& Recycling() const { return _recycling; }

    float ScrollPosition() const;
    void SetScrollPosition(float position);
    /// What `Reload` takes to stay in place.
    float ScrollFraction() const;
    /// An index outside the list goes to the nearer end.
    void JumpTo(Jump jump);
    /// Jumps at once to where snapping would leave that row, and tells nobody.
    void SnapTo(int dataIndex);
    /// Ends at once, and tells, what snapping would come to after a moment.
    void FinishSnapping();
    /// The list came to rest on this cell after the player moved it.
    const Observable<Ref<ListCell>>& Snapped() const { return _snapped; }

    void OnGrabbed(const PointerEvent& event) override;
    void OnDragBegun(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event, float notches) override;

protected:
    void OnDestroyed() override;
    void AfterMovement() override;

private:
    struct RunningJump
    {
        Jump Target;
        float From = 0;
        float Elapsed = 0;
    };

    int Axis() const { return _horizontal ? 0 : 1; }
    ListCell& TakeCellOf(const ListCell& cellTemplate);
    UiRect& MadeContent();
    float CellSize(int dataIndex) const { return _starts[dataIndex + 1] - _starts[dataIndex] - _spacing; }
    int IndexAt(float position) const;
    float ScrollRange() const;
    float PositionFor(const Jump& jump) const;
    /// Ends gliding, jumping and snapping.
    void Halt();
    void MoveTo(float position);
    void ShowCellsInView();
    void RecycleOutside(int first, int last);
    void Place(ListCell& cell) const;
    void Recycle(Ref<ListCell> cell);
    void ContinueJump();
    void SnapWhenSlow();
    /// To the row that is in the middle after this way.
    void SnapAfter(float way, float seconds);

    float _spacing = 0;
    Insets _padding;
    bool _snapping = false;
    /// The point of the view and the point of a cell that snapping brings together.
    float _snapViewOffset = 0.5f;
    float _snapCellOffset = 0.5f;

    Ref<IListSource> _source;
    /// Where each row begins, and where one after the last would.
    std::vector<float> _starts{0};
    /// The rows from `_firstIndex` on.
    std::deque<Ref<ListCell>> _cells;
    int _firstIndex = 0;
    std::vector<Ref<ListCell>> _stock;
    /// Counts reloads, so that a fill notices when the source or a listener started another, or ended the list.
    int _loadCount = 0;
    bool _isReloadDue = false;
    bool _isSnapDue = false;
    std::optional<RunningJump> _jump;
    ReactiveCommand<Ref<ListCell>> _recycling;
    ReactiveCommand<Ref<ListCell>> _snapped;
};
}
