/*
 * Drives a map view that shows the marks near its focus and hides captions that would collide.
 * `Init` sets up the view, then follows mark updates and the cell in focus, and thins out captions
 * on a timer. A point chosen by code is remembered, so that its selection survives new marks.
 */
#include "Client/UI/Map/BigMap.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Map/MapUtilities.h"
#include "Client/UI/Map/MapView.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/IMapActivity.h"

namespace Game
{
DESCRIBE_TYPE(BigMap, MapBase, FIELD(_mapView), FIELD(_mapViewNormalPanelSizeReference),
              FIELD(_mapViewHidedLeftPanelSizeReference));

void BigMap::Init()
{
    _mapView->Init({.CanDrag = true, .Districts = InputParams().Districts}).AddTo(Disposables());
    if (Surface().Player)
        _mapView->ScrollTo(Surface().Player->WorldPosition(), true);
    _mapView->ScheduleMarksUpdateDistributedByFrames();
    MarksUpdated().Subscribe([this] { OnMarksUpdated(); }).AddTo(Disposables());
    // Comes after the subscription, so an update during this call is not missed.
    MapBase::Init();

    // Watching the cell instead of the position avoids a new set of marks for moves within a cell.
    Streams::Watch([this] {
        return CellOf(_mapView->WorldFocusPosition());
    }).Subscribe([this](Vector2Int cell) {
          _mapView->SetVisibleMarks(GetVisibleMarks(cell));
      }).AddTo(Disposables());
    constexpr float SecondsBetweenLooks = 0.2f;
    Streams::Interval(SecondsBetweenLooks).Subscribe([this] { ThinOutCaptions(); }).AddTo(Disposables());
    AtDispose([this] { _focusCodeMarker.reset(); });
}

void BigMap::OnMarksUpdated() const
{
    _mapView->SetMarks(Marks(), GetVisibleMarks(CellOf(_mapView->WorldFocusPosition())));
    if (!_focusCodeMarker)
        return;
    // The view has just been given its marks anew, so the remembered one is selected again.
    if (const MapMarkHandle mark = MapUtilities::GetCodeInitialMark(*_focusCodeMarker, _mapView->Marks()))
        mark->SetSelected(true);
}

void BigMap::ThinOutCaptions() const
{
    const Rect frame = UiRect::Of(*_mapView).WorldRect();
    // Room already used. Marks claim theirs first, then captions in list order: of two that
    // overlap, the earlier shows and the later hides.
    std::vector<Rect> taken;
    for (const MapMarkHandle& handle : GetVisibleMarks(CellOf(_mapView->WorldFocusPosition())))
        if (const MapMarkBase* mark = handle.Get();
            mark && !mark->IsToScale() && mark->Type() != MapMarkType::OtherPlayers)
            taken.push_back(UiRect::Of(*mark).WorldRect());
    for (const MapMarkHandle& mark : GetMarksOfType({MapMarkType::Event}))
        if (const auto* event = dynamic_cast<const MapEventPointMark*>(mark.Get()))
        {
            const Rect area = event->CaptionArea();
            // Both corners inside the frame mean that the whole caption is.
            const bool isFree = frame.Contains(area.Min()) && frame.Contains(area.Max()) &&
                                std::ranges::none_of(taken, [&](const Rect& other) { return other.Overlaps(area); });
            event->ShowCaption(isFree);
            if (isFree)
                taken.push_back(area);
        }
}

void BigMap::SelectOnStartPoint(const std::string& code)
{
    // Kept even if no such mark exists yet; `OnMarksUpdated` tries again.
    _focusCodeMarker = code;
    if (const MapMarkHandle mark = SelectPoint(code))
        _mapView->ScrollTo(mark->Position(), false);
}

void BigMap::FocusOnStartPoint(const IMapActivity& activity) const
{
    _mapView->ScrollTo(activity.Position(), false);
}

void BigMap::TakeWidthOf(const UiRect& reference) const
{
    UiRect::Of(*_mapView).SetWidth(reference.Width());
}
}
