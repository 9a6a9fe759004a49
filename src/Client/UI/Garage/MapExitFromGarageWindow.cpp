#include "Client/UI/Garage/MapExitFromGarageWindow.h"

#include "Client/Garages/GarageTexts.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/UI/Map/MapView.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(AvailableGarageListItem, ListCell, FIELD(_nameGarage), FIELD(_numberGarage), FIELD(_chooseGarage),
              FIELD(_selectTween), FIELD(_notSelectTween));
DESCRIBE_TYPE(GaragesScroller, GenericScrollerBase);
DESCRIBE_TYPE(MapExitFromGarageWindow, Window, FIELD(_districtLabel), FIELD(_garagesScroller), FIELD(_mapView),
              FIELD(_spawnInCityButton));

void AvailableGarageListItem::Init()
{
    const Content* content = Client().Content;
    IGarage& garage = InputParams().Garage;
    TextLabelExtensions::Localize(_nameGarage, content, content->Garages.At(garage.Code).TitlePhrase)
        .AddTo(Disposables());
    TextLabelExtensions::Localize(_numberGarage, content, "garage_start_text_btn", {garage.Number})
        .AddTo(Disposables());
    InputParams()
        .SelectedCode
        .Subscribe([this, &garage](const std::string& code) {
            RestartEither(code == garage.Code, _selectTween, _notSelectTween);
        })
        .AddTo(Disposables());
}

Observable<std::string> AvailableGarageListItem::OnClicked()
{
    return _chooseGarage->Clicked().Map([code = InputParams().Garage.Code] { return code; });
}

void MapExitFromGarageWindow::Init()
{
    InitMap();
    _selectedCode.SetValue(InputParams().SelectedCode);
    _selectedCode.SetValue(Selected().Code);
    _selectedCode.Subscribe([this] { ShowSelection(); }).AddTo(Disposables());
    AtDispose([this] { _selection.Clear(); });

    const auto rows = std::make_shared<std::vector<AvailableGarageRow>>();
    for (IGarage& garage : InputParams().PurchasedGarages)
        rows->push_back({garage, _selectedCode});
    _garagesScroller->Init({rows}).AddTo(Disposables());
    _garagesScroller->Clicked()
        .Subscribe([this](const std::string& code) { _selectedCode.SetValue(code); })
        .AddTo(Disposables());

    OnClick(_spawnInCityButton, [this] {
        const WindowLease<> showing(this);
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
    return found == garages.end() ? garages.at(0) : *found;
}

void MapExitFromGarageWindow::ShowSelection()
{
    _selection.Clear();
    IGarage& selected = Selected();
    const std::string district = DistrictPhraseOf(selected, InputParams().DistrictsConfig, *Client().User);
    TextLabelExtensions::Localize(_districtLabel, Client().Content, district).AddTo(_selection);

    for (const MapMarkHandle& mark : _mapView->Marks())
        mark->SetSelected(mark->Code() == selected.Code);
    _mapView->ScrollTo(selected.GaragePointData.Point, true);
}

void MapExitFromGarageWindow::OnCloseButtonClicked()
{
    const WindowLease<> showing(this);
    _onCloseWindow.Execute();
    showing.Close();
}
}
