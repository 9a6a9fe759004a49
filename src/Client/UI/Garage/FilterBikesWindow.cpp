/*
 * Keeps the select-all toggle and the type toggles in step in both directions, and sends out the
 * ticked codes at confirmation. Each side sets the other with Notify::No, so that neither handler
 * sets off the other.
 */
#include "Client/UI/Garage/FilterBikesWindow.h"

#include "Engine/Canvas/Toggle.h"

namespace Game
{
DESCRIBE_TYPE(FilterBikesWindow, Window, FIELD(_confirmButton), FIELD(_filterSelectAll), FIELD(_filterCategories));

void FilterBikesWindow::Init()
{
    const auto showWhetherAll = [this] {
        // With five types, four ticks leave this off and the fifth turns it on.
        _filterSelectAll->SetOn(std::ssize(Ticked()) == _filterCategories.Count(), Notify::No);
    };
    const auto& [selected, isFirstEntry] = InputParams();
    for (const auto& [code, toggle] : _filterCategories)
    {
        toggle->SetOn(isFirstEntry || std::ranges::count(selected, code) > 0, Notify::No);
        toggle->Changed().Subscribe(showWhetherAll).AddTo(Disposables());
    }
    // Called once by hand, because the toggles above were set without a notice.
    showWhetherAll();

    const auto setAll = [this](bool isOn) {
        for (const auto& [code, toggle] : _filterCategories)
            toggle->SetOn(isOn, Notify::No);
    };
    _filterSelectAll->Changed().Subscribe(setAll).AddTo(Disposables());
    OnClick(_confirmButton, [this] {
        const WindowLease<> showing(this);
        _onSelectedBikeTypes.Execute(Ticked());
        showing.Close();
    });
}

FilterBikesWindow::BikeTypes FilterBikesWindow::Ticked() const
{
    BikeTypes codes;
    for (const auto& [code, toggle] : _filterCategories)
        if (toggle->IsOn())
            codes.push_back(code);
    return codes;
}
}
