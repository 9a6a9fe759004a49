#include "Engine/Canvas/RecyclingList.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Instantiate.h"

namespace Engine
{
namespace
{
/// Units per second below which a gliding list snaps.
constexpr float SnapSpeed = 250;
constexpr float SnapSeconds = 0.18f;

float SlowDown(float time)
{
    return 1 - (1 - time) * (1 - time);
}
}

DESCRIBE_TYPE(ListCell, UiElement);
DESCRIBE_TYPE(RecyclingList, ScrollView, FIELD(_spacing), FIELD(_padding), FIELD(_snapping), FIELD(_snapViewOffset),
              FIELD(_snapCellOffset));

void RecyclingList::SetSource(Ref<IListSource> source)
{
    _source = source;
    _isReloadDue = true;
}

void RecyclingList::Reload(float fraction)
{
    const int load = _loadCount + 1;
    Unload();
    if (load != _loadCount)
        return;
    // Summed with more digits than are kept, or the error would grow from row to row.
    double start = _horizontal ? _padding.Left : _padding.Top;
    std::vector<float> starts{static_cast<float>(start)};
    const int count = _source ? _source->GetNumberOfCells() : 0;
    for (int index = 0; index < count; ++index)
    {
        start += _source->GetCellViewSize(index) + _spacing;
        starts.push_back(static_cast<float>(start));
    }
    _starts = std::move(starts);

    Vector2 size;
    size[Axis()] = _starts.back() - (count > 0 ? _spacing : 0) + (_horizontal ? _padding.Right : _padding.Bottom);
    MadeContent().SetExtraSize(size);
    SetScrollPosition(Math::Clamp01(fraction) * ScrollRange());
}

void RecyclingList::Unload()
{
    const int load = ++_loadCount;
    _isReloadDue = false;
    _isSnapDue = false;
    _jump.reset();
    RecycleOutside(0, -1);
    if (load != _loadCount)
        return;
    _starts = {0};
    MadeContent().SetExtraSize({});
}

void RecyclingList::RefreshCells()
{
    for (const Ref<ListCell>& cell : ActiveCells())
        if (cell)
            cell->RefreshCellView();
}

ListCell& RecyclingList::TakeCellOf(const ListCell& cellTemplate)
{
    std::erase(_stock, nullptr);
    const ObjectId kind = cellTemplate.GetObjectId();
    // The last first, so that cells keep their order in a list that is loaded anew.
    const auto stocked =
        std::ranges::find(_stock.rbegin(), _stock.rend(), kind, [](const auto& cell) { return cell->_template; });
    if (stocked == _stock.rend())
    {
        ListCell& cell = Instantiate(cellTemplate, {.Parent = &MadeContent().GetSceneObject(), .IsActive = true});
        cell._template = kind;
        return cell;
    }
    ListCell& cell = **stocked;
    _stock.erase(std::prev(stocked.base()));
    cell.GetSceneObject().SetActive(true);
    return cell;
}

UiRect& RecyclingList::MadeContent()
{
    if (!_content)
    {
        SceneObject& object = SceneObject::Create("Content", &GetSceneObject());
        object.SetSiblingIndex(0);
        _content = &UiRect::Of(object);
        _content->SetAnchors(_horizontal ? Anchors{{0, 0}, {0, 1}} : Anchors{{0, 1}, {1, 1}});
        _content->SetPivot({0, 1});
    }
    return *_content;
}

float RecyclingList::ScrollPosition() const
{
    const Vector2 position = _content ? _content->AnchoredPosition() : Vector2::Zero;
    return _horizontal ? -position.X : position.Y;
}

void RecyclingList::SetScrollPosition(float position)
{
    Halt();
    MoveTo(Math::Clamp(position, 0, ScrollRange()));
}

float RecyclingList::ScrollFraction() const
{
    return Math::InverseLerp(0, ScrollRange(), ScrollPosition());
}

float RecyclingList::ScrollRange() const
{
    return _content ? std::max(_content->ExtraSize()[Axis()] - View().Size()[Axis()], 0.0f) : 0;
}

void RecyclingList::JumpTo(Jump jump)
{
    if (_isReloadDue)
        Reload();
    if (!IsAlive())
        return;
    Halt();
    _jump = RunningJump{std::move(jump), ScrollPosition()};
    if (_jump->Target.Seconds <= 0)
        ContinueJump();
}

void RecyclingList::SnapTo(int dataIndex)
{
    JumpTo({.DataIndex = dataIndex, .ViewOffset = _snapViewOffset, .CellOffset = _snapCellOffset});
}

void RecyclingList::OnGrabbed(const PointerEvent& event)
{
    ScrollView::OnGrabbed(event);
    // A list that is caught between two rows must still come to rest on one.
    _isSnapDue = _isSnapDue || _jump.has_value();
    _jump.reset();
}

void RecyclingList::OnDragBegun(const PointerEvent& event)
{
    ScrollView::OnDragBegun(event);
    _jump.reset();
    _isSnapDue = true;
}

void RecyclingList::OnWheel(const PointerEvent& event, float notches)
{
    ScrollView::OnWheel(event, notches);
    _jump.reset();
    _isSnapDue = true;
}

void RecyclingList::OnDestroyed()
{
    ++_loadCount;
    _source = nullptr;
    _jump.reset();
}

void RecyclingList::AfterMovement()
{
    if (_isReloadDue)
        Reload();
    SnapWhenSlow();
    if (_jump)
    {
        _jump->Elapsed += Time::UnscaledDelta();
        ContinueJump();
    }
    ShowCellsInView();
}

void RecyclingList::Halt()
{
    StopMovement();
    _jump.reset();
    _isSnapDue = false;
}

int RecyclingList::IndexAt(float position) const
{
    const auto after = std::ranges::upper_bound(_starts, position);
    return Math::Clamp(static_cast<int>(after - _starts.begin()) - 1, 0, Count() - 1);
}

float RecyclingList::PositionFor(const Jump& jump) const
{
    if (Count() == 0)
        return 0;
    const int index = std::clamp(jump.DataIndex, 0, Count() - 1);
    const float pointOfCell = _starts[index] + CellSize(index) * jump.CellOffset;
    return Math::Clamp(pointOfCell - View().Size()[Axis()] * jump.ViewOffset, 0, ScrollRange());
}

void RecyclingList::MoveTo(float position)
{
    MadeContent().SetAnchoredPosition(_horizontal ? Vector2{-position, 0} : Vector2{0, position});
    ShowCellsInView();
}

void RecyclingList::ShowCellsInView()
{
    if (Count() == 0 || !_source)
        return;
    const int load = _loadCount;
    const int first = IndexAt(ScrollPosition());
    const int last = IndexAt(ScrollPosition() + View().Size()[Axis()]);
    RecycleOutside(first, last);
    if (load == _loadCount && _cells.empty())
        _firstIndex = first;

    while (load == _loadCount && (_firstIndex > first || _firstIndex + std::ssize(_cells) <= last))
    {
        const bool isAtFront = _firstIndex > first;
        const int index = isAtFront ? _firstIndex - 1 : _firstIndex + static_cast<int>(_cells.size());
        ListCell& cell = _source->GetCellView(*this, index);
        cell._dataIndex = index;
        if (load != _loadCount)
            return Recycle(&cell);
        Place(cell);
        _cells.emplace(isAtFront ? _cells.begin() : _cells.end(), &cell);
        _firstIndex -= isAtFront;
    }
}

void RecyclingList::RecycleOutside(int first, int last)
{
    const int load = _loadCount;
    while (load == _loadCount && !_cells.empty() &&
           (_firstIndex < first || _firstIndex + std::ssize(_cells) > last + 1))
    {
        const bool isAtFront = _firstIndex < first;
        const auto place = isAtFront ? _cells.begin() : _cells.end() - 1;
        const Ref<ListCell> cell = *place;
        _cells.erase(place);
        _firstIndex += isAtFront;
        Recycle(cell);
    }
}

void RecyclingList::Place(ListCell& cell) const
{
    const float start = _starts[cell._dataIndex];
    const float end = start + CellSize(cell._dataIndex);
    const Rect offsets = _horizontal ? Rect::FromMinMax({start, _padding.Bottom}, {end, -_padding.Top})
                                     : Rect::FromMinMax({_padding.Left, -end}, {-_padding.Right, -start});
    UiRect& rect = cell.GetRect();
    rect.SetAnchors(_content->GetAnchors());
    rect.SetExtraSize(offsets.Size());
    rect.SetAnchoredPosition(offsets.PointAt(rect.Pivot()));
}

void RecyclingList::Recycle(Ref<ListCell> cell)
{
    if (cell)
        _recycling.Execute(cell);
    if (!cell)
        return;
    cell->_dataIndex = -1;
    _stock.push_back(cell);
    cell->GetSceneObject().SetActive(false);
}

void RecyclingList::ContinueJump()
{
    const Jump& target = _jump->Target;
    if (_jump->Elapsed < target.Seconds)
    {
        const float time = _jump->Elapsed / target.Seconds;
        return MoveTo(
            Math::LerpUnclamped(_jump->From, PositionFor(target), target.Ease ? target.Ease(time) : SlowDown(time)));
    }
    const Jump arrived = std::move(std::exchange(_jump, std::nullopt)->Target);
    MoveTo(PositionFor(arrived));
    if (arrived.OnArrived)
        arrived.OnArrived();
}

void RecyclingList::SnapWhenSlow()
{
    if (!_snapping || !_isSnapDue || Count() == 0 || IsDragged() || IsWheeling() || Velocity().Length() > SnapSpeed)
        return;
    SnapAfter(0, SnapSeconds);
}

void RecyclingList::FinishSnapping()
{
    if (_snapping && _isSnapDue && Count() > 0)
    {
        const Vector2 rest = RestOfWay(SnapSpeed);
        SnapAfter(_horizontal ? -rest.X : rest.Y, 0);
    }
    else if (_jump)
    {
        _jump->Elapsed = _jump->Target.Seconds;
        ContinueJump();
    }
}

void RecyclingList::SnapAfter(float way, float seconds)
{
    const int index = IndexAt(ScrollPosition() + way + View().Size()[Axis()] * _snapViewOffset + _spacing / 2);
    const auto tell = [this, index] {
        if (index >= _firstIndex && index - _firstIndex < std::ssize(_cells))
            _snapped.Execute(_cells[index - _firstIndex]);
    };
    JumpTo({.DataIndex = index,
            .ViewOffset = _snapViewOffset,
            .CellOffset = _snapCellOffset,
            .Seconds = seconds,
            .OnArrived = tell});
}
}
