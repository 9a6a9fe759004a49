#pragma once

#include "Client/Garages/Garage.h"
#include "Client/UI/Lists/SelectableItemSlotViewBase.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class DistrictsConfig;
class MapView;

struct AvailableGarageRow final : DtoBase
{
    explicit AvailableGarageRow(IGarage& garage) : Garage(garage) {}

    Game::Garage Garage;
};

/// A garage in the list.
class AvailableGarageListItem final : public SelectableItemSlotViewBase<AvailableGarageRow>
{
    OBJECT_TYPE(AvailableGarageListItem)

private:
    void Init() override;

    Ref<Label> _nameGarage;
    Ref<Label> _numberGarage;
};

struct MapExitFromGarageWindowParams
{
    /// At least one.
    std::vector<Garage> PurchasedGarages;
    /// The one to begin with; the first if none has this code.
    std::string SelectedCode;
    Ref<Game::DistrictsConfig> DistrictsConfig;
};

/// Asks by which garage the player wants to leave.
class MapExitFromGarageWindow final : public TypedWindow<MapExitFromGarageWindow, MapExitFromGarageWindowParams>
{
    OBJECT_TYPE(MapExitFromGarageWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

    Observable<SpawnBikeData> OnExitInCity() const { return ForThisShowing<SpawnBikeData>(_onExitInCity); }
    /// The player stays in the garage.
    Observable<> OnCloseWindow() const { return ForThisShowing<Unit>(_onCloseWindow); }

private:
    void Init() override;
    void OnCloseButtonClicked() override;
    IGarage& Selected() const;
    void InitMap();
    void ShowSelection();

    Ref<Label> _districtLabel;
    GenericScroller<AvailableGarageListItem> _garagesScroller;
    Ref<MapView> _mapView;
    Ref<Button> _spawnInCityButton;

    ReactiveProperty<std::string> _selectedCode;
    ReactiveCommand<SpawnBikeData> _onExitInCity;
    ReactiveCommand<> _onCloseWindow;
    DisposableGroup _selection;
};
}
