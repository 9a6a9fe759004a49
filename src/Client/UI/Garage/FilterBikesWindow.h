#pragma once

#include "Client/UI/Windows/TypedWindow.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class Toggle;
}

namespace Game
{
struct FilterBikesWindowParams
{
    std::vector<std::string> SelectedBikeTypes;
    /// Whether all types begin as selected.
    bool FirstEntryInFilterWindow = false;
};

/// Lets the player tick types of bikes. The garage's own list is short, and shows all.
class FilterBikesWindow final : public TypedWindow<FilterBikesWindow, FilterBikesWindowParams>
{
    OBJECT_TYPE(FilterBikesWindow)

    using BikeTypes = std::vector<std::string>;

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }
    bool IsFullScreen() const override { return false; }

    /// Fires at the confirmation, with the types in the order of the window; there may be none.
    Observable<BikeTypes> OnSelectedBikeTypes() const { return ForThisShowing<BikeTypes>(_onSelectedBikeTypes); }

private:
    void Init() override;
    BikeTypes Ticked() const;

    Ref<Button> _confirmButton;
    Ref<Toggle> _filterSelectAll;
    /// Keyed by the type's code.
    OrderedMap<std::string, Ref<Toggle>> _filterCategories;

    ReactiveCommand<BikeTypes> _onSelectedBikeTypes;
};
}
