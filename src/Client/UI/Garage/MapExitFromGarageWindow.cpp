/*
 * Lets the player pick one of the purchased garages from a list or a map, then reports the exit
 * point and direction of the one picked. A click on either only writes the selected code; the
 * subscription to that code redraws the district, the marks and the rows and scrolls both views,
 * which keeps them in step. Init fills the list and the map before it subscribes, because
 * ShowSelection walks both.
 */
#include "Client/UI/Garage/MapExitFromGarageWindow.h"

#include "Client/Districts/DistrictTexts.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/UI/Map/MapView.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(AvailableGarageListItem, SelectableItemSlot, FIELD(_nameGarage), FIELD(_numberGarage));
DESCRIBE_TYPE(MapExitFromGarageWindow, Window, FIELD(_districtLabel), FIELD(_garagesScroller), FIELD(_mapView),
              FIELD(_spawnInCityButton));

void AvailableGarageListItem::Init()
{
    const Content* content = Client().Content;
    IGarage& garage = Data()->Garage;
    TextLabelExtensions::Localize(_nameGarage, content, content->Garages.At(garage.Code).TitlePhrase)
        .AddTo(Disposables());
    TextLabelExtensions::Localize(_numberGarage, content, "garage_start_text_btn", {garage.Number})
        .AddTo(Disposables());
}

void MapExitFromGarageWindow::Init()
{
    std::vector<std::shared_ptr<AvailableGarageRow>> rows;
    for (IGarage& garage : InputParams().PurchasedGarages)
        rows.push_back(std::make_shared<AvailableGarageRow>(garage));
    _garagesScroller.Init(std::move(rows)).AddTo(Disposables());
    _garagesScroller.Clicked()
        .Subscribe([this](const auto& row) { _selectedCode.SetValue(row->Garage.Code); })
        .AddTo(Disposables());
    AtDispose([this] { _selection.Clear(); });

    InitMap();
    _selectedCode.SetValue(InputParams().SelectedCode);
    _selectedCode.Subscribe([this] { ShowSelection(); }).AddTo(Disposables());

    OnClick(_spawnInCityButton, [this] {
        const WindowLease<> showing(this);
        // Copied before the subscribers run inside Execute, and the window is closed only after
        // they have been told.
        const GaragePointData door = Selected().GaragePointData;
        _onExitInCity.Execute({door.Point, door.DirectionExit});
        showing.Close();
    });
}

void MapExitFromGarageWindow::InitMap()
{
    const MapMarkFactory factory(*Client().TemplatePool, {});
    MapMarks marks;
    for (IGarage& garage : InputParams().PurchasedGarages)
    {
        // Each mark is tied to the window's life here, before the list is moved into the map view.
        marks.emplace_back(factory.CreateGarageWithArrow(garage.AsMark()));
        marks.back()->AsDisposable().AddTo(Disposables());
    }
    _mapView->Init({.Marks = std::move(marks), .IsAutoZoomUsed = true, .CanDrag = true}).AddTo(Disposables());
    _mapView->MarkClicked()
        .Subscribe([this](const MapMarkHandle& mark) { _selectedCode.SetValue(mark->Code()); })
        .AddTo(Disposables());
}

IGarage& MapExitFromGarageWindow::Selected() const
{
    const std::vector<Garage>& garages = InputParams().PurchasedGarages;
    const auto found = std::ranges::find(garages, _selectedCode.Value(), &Garage::Code);
    // The reference points into the window's own parameters, which ShowSelection needs for its
    // index. On an empty list at(0) throws instead of reading past the end.
    return found == garages.end() ? garages.at(0) : *found;
}

void MapExitFromGarageWindow::ShowSelection()
{
    _selection.Clear();
    IGarage& selected = Selected();
    const std::string district =
        DistrictPhraseAt(selected.GaragePointData.Point, InputParams().DistrictsConfig, *Client().User);
    TextLabelExtensions::Localize(_districtLabel, Client().Content, district).AddTo(_selection);

    // Compared with the code of the garage found, not with _selectedCode, so that after a fallback
    // the first garage is still marked.
    for (const MapMarkHandle& mark : _mapView->Marks())
        mark->SetSelected(mark->Code() == selected.Code);
    for (const auto& row : _garagesScroller.Models())
        row->SetSelected(row->Garage.Code == selected.Code);
    // The distance from the start of the vector is the row number, as the rows were built in the
    // same order: the third garage gives 2. A copy from Selected would break this.
    const auto index = static_cast<int>(&selected - InputParams().PurchasedGarages.data());
    _garagesScroller.JumpTo({.DataIndex = index, .ViewOffset = 0.5f, .CellOffset = 0.5f});
    _mapView->ScrollTo(selected.GaragePointData.Point, true);
}

void MapExitFromGarageWindow::OnCloseButtonClicked()
{
    const WindowLease<> showing(this);
    _onCloseWindow.Execute();
    showing.Close();
}
}
