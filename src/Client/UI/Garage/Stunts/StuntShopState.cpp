/*
 * Holds the selection in the stunt shop and works out what each stunt is to the player. The
 * constructor fixes the list and its order once, while states are computed from the user's stunts
 * at each call. Select and SelectButton store the choice before they publish, so that listeners
 * read the new one.
 */
#include "Client/UI/Garage/Stunts/StuntShopState.h"

#include "Shared/User/Parts/UserStunts.h"
#include "WebContent/Content.h"

namespace Game
{
StuntShopState::StuntShopState(const Content& content, const UserStunts& own, std::vector<std::string> targetStunts)
    : _own(own), _targetStunts(std::move(targetStunts))
{
    // The list points into the content, which must outlive this object.
    for (const Stunt& stunt : content.Stunts)
        if (!stunt.Hidden)
            _stunts.push_back(&stunt);
    std::ranges::stable_sort(_stunts, {}, [&](const Stunt* stunt) { return SortKey(*stunt, content); });

    const auto first = std::ranges::min_element(own.EquippedStunts(), {}, &UserStunts::EquippedStunt::Button);
    if (first != own.EquippedStunts().end())
    {
        _selectedButtonCode = first->Button;
        // Looked up in the whole content, so that an equipped stunt can be selected even if it is
        // hidden from the list.
        _selected = content.Stunts.Find(first->Code);
    }
    else if (!_stunts.empty())
        _selected = _stunts.front();
}

// The first match decides: an equipped stunt that costs likes gets 0, not 2. Those without a price
// follow in order of AnimationCode: code 3 gives 8.
int StuntShopState::SortKey(const Stunt& stunt, const Content& content) const
{
    const auto costs = [&](std::string_view money) {
        return std::ranges::any_of(stunt.StuntPrices, [&](const auto& price) { return price.MoneyCode == money; });
    };
    if (GetNumberSlot(stunt) > 0)
        return 0;
    if (_own.IsOwned(stunt.Code))
        return 1;
    if (costs(content.UiSettings->LikeMoneyCode))
        return 2;
    if (costs(content.UiSettings->HardMoneyCode))
        return 3;
    return stunt.StuntPrices.empty() ? 5 + stunt.AnimationCode : 4;
}

Observable<> StuntShopState::OnChanged() const
{
    return _changed.Merge(_own.Updated());
}

StuntUIState StuntShopState::GetState(const Stunt& stunt) const
{
    // Slots count from 1 and buttons from 0: with button 1 selected, slot 2 is Equipped and slot 1
    // Occupied.
    if (const int slot = GetNumberSlot(stunt); slot > 0)
        return slot == _selectedButtonCode + 1 ? StuntUIState::Equipped : StuntUIState::Occupied;
    if (_own.IsOwned(stunt.Code))
        return StuntUIState::Available;
    if (stunt.StuntPrices.empty())
        return StuntUIState::Blocked;
    return _own.CanBuyStunt(stunt.Code) ? StuntUIState::CanBuy : StuntUIState::CantBuy;
}

int StuntShopState::GetNumberSlot(const Stunt& stunt) const
{
    for (const UserStunts::EquippedStunt& equipped : _own.EquippedStunts())
        if (equipped.Code == std::string_view(stunt.Code))
            return equipped.Button + 1;
    return 0;
}

bool StuntShopState::IsTarget(const Stunt& stunt) const
{
    return std::ranges::count(_targetStunts, std::string(stunt.Code)) > 0;
}

bool StuntShopState::IsHinted(const Stunt& stunt) const
{
    // The stunt that the constructor selects does not count as clicked, so an equipped target
    // keeps its hint until Select is called for it.
    return IsTarget(stunt) && !(GetNumberSlot(stunt) > 0 && _clicked.contains(&stunt));
}

std::string StuntShopState::StuntOn(int buttonCode) const
{
    const auto found = std::ranges::find(_own.EquippedStunts(), buttonCode, &UserStunts::EquippedStunt::Button);
    return found == _own.EquippedStunts().end() ? "" : found->Code;
}

bool StuntShopState::IsButtonAvailable(int buttonCode) const
{
    // With two entries, buttons 0 and 1 are open and 2 is not.
    return buttonCode < std::ssize(_own.AvailableStunts());
}

void StuntShopState::SelectButton(int buttonCode)
{
    _selectedButtonCode = buttonCode;
    PublishChange();
}

void StuntShopState::Select(const Stunt& stunt)
{
    _clicked.insert(&stunt);
    _selected = &stunt;
    PublishChange();
}
}
