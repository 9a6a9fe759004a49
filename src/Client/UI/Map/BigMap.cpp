#include "Client/UI/Map/BigMap.h"

#include "Client/Player/Bike/IPlayer.h"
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
    MapBase::Init();

    Streams::Watch([this] {
        return CellOf(_mapView->WorldFocusPosition());
    }).Subscribe([this](Vector2Int cell) {
          _mapView->SetVisibleMarks(GetVisibleMarks(cell));
      }).AddTo(Disposables());
    AtDispose([this] { _focusCodeMarker.reset(); });
}

void BigMap::OnMarksUpdated() const
{
    _mapView->SetMarks(Marks(), GetVisibleMarks(CellOf(_mapView->WorldFocusPosition())));
    if (!_focusCodeMarker)
        return;
    if (const MapMarkHandle mark = MapUtilities::GetCodeInitialMark(*_focusCodeMarker, _mapView->Marks()))
        mark->SetSelected(true);
}

void BigMap::SelectOnStartPoint(const std::string& code)
{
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
