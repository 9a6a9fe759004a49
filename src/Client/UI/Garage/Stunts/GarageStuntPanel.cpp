/*
 * Draws the strip of stunt buttons from the shop state and turns presses into button selections. A
 * press goes from the item to SelectButton, and when the shop publishes a change, Refresh
 * initialises the items anew. An item derives its look from its parameters alone.
 */
#include "Client/UI/Garage/Stunts/GarageStuntPanel.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntPanelItem, Component, FIELD(_clickButton), FIELD(_buttonCodeText), FIELD(_stuntIcon),
              FIELD(_selected), FIELD(_locked), FIELD(_free));
DESCRIBE_TYPE(GarageStuntPanel, Component, FIELD(_title), FIELD(_items));

void GarageStuntPanelItem::Init()
{
    const auto& [buttonCode, stuntCode, isSelected, isAvailable] = InputParams();
    // Codes count from 0 and the label from 1, so code 0 reads "1".
    _buttonCodeText->SetText(std::to_string(buttonCode + 1));
    _selected->SetActive(isSelected);
    // Exactly one of lock, free sign and stunt icon is shown. The lock wins: an unavailable button
    // hides its stunt even if it has one.
    _locked->SetActive(!isAvailable);
    _free->SetActive(isAvailable && stuntCode.empty());
    _stuntIcon->GetSceneObject().SetActive(isAvailable && !stuntCode.empty());
    IconBinding::Show(*_stuntIcon, Client().Content->Stunts, stuntCode).AddTo(Disposables());
}

Observable<int> GarageStuntPanelItem::OnClicked() const
{
    // The parameters are read at the press, not here, because the panel subscribes once, before it
    // first initialises the items.
    return _clickButton->Clicked().Filter([this] { return InputParams().IsAvailable; }).Map([this] {
        return InputParams().ButtonCode;
    });
}

void GarageStuntPanel::Init()
{
    for (const Ref<GarageStuntPanelItem>& item : _items)
        item->OnClicked().Subscribe([this](int code) { InputParams()->SelectButton(code); }).AddTo(Disposables());
    InputParams()->OnChanged().StartWith().Subscribe([this] { Refresh(); }).AddTo(Disposables());
    AtDispose([this] { _shown.Clear(); });
}

void GarageStuntPanel::Refresh()
{
    // Ends the former round of item bindings and the title before the same items are initialised
    // again.
    _shown.Clear();
    const StuntShopState& shop = *InputParams();
    for (int code = 0; code < std::ssize(_items); ++code)
        _items[code]
            ->Init({code, shop.StuntOn(code), code == shop.SelectedButtonCode(), shop.IsButtonAvailable(code)})
            .AddTo(_shown);
    // Indexed by the selected button's code, which must therefore lie between 0 and 2.
    constexpr const char* Titles[] = {"garage_stunt_title_1", "garage_stunt_title_2", "garage_stunt_title_3"};
    TextLabelExtensions::Localize(_title, Client().Content, Titles[shop.SelectedButtonCode()]).AddTo(_shown);
}
}
