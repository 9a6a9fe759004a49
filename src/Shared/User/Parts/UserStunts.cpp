/*
 * Holds the player's owned and equipped stunts as diffs report them, and checks equipping and
 * buying locally before a call goes out. Both lists pass through the same filter for valid stunts,
 * so the queries below never see a hidden one. The calls do not touch the lists; these change when
 * a diff is applied.
 */
#include "Shared/User/Parts/UserStunts.h"

#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
namespace
{
// Works on its own copy, since the section is const. A list that the diff lacks stays absent and
// does not become an empty one.
template <class Entry>
OptionalList<Entry> ValidStunts(const Content& content, OptionalList<Entry> entries)
{
    if (entries)
        std::erase_if(*entries, [&](const Entry& entry) { return !PlayerRules::IsValidStunt(content, entry.code); });
    return entries;
}
}

UserStunts::UserStunts(const UserServices& services, const IUserMoney& money)
    : UserPart(services, &Diff::stunts), _money(money)

{
}

void UserStunts::Apply(const StuntDiff& section)
{
    Rebuild(_equippedStunts, ValidStunts(_content, section.equippedStunts), WhenAbsent::Keep,
            [](const StuntDiff::EquippedStunt& entry) { return EquippedStunt{entry.code, entry.button}; });
    // Ownership is matched by code, so a stunt that is reported again is not listed twice.
    AppendMissing(
        _availableStunts, ValidStunts(_content, section.availableStunts),
        [](const AvailableStunt& stunt, const CodeEntry& entry) { return stunt.Code == entry.code; },
        [](const CodeEntry& entry) { return AvailableStunt{entry.code}; });
    _updated.Execute();
}

RpcCall UserStunts::EquipStunt(int buttonCode, const std::string& stuntCode)
{
    return CallIf(PlayerRules::IsStuntButton(buttonCode) && IsOwned(stuntCode), Calls::EquipStunt,
                  {buttonCode, stuntCode});
}

RpcCall UserStunts::BuyStunt(const std::string& stuntCode)
{
    return CallIf(CanBuyStunt(stuntCode), Calls::BuyStunt, {stuntCode}, {"stunt_purchase", stuntCode});
}

bool UserStunts::CanBuyStunt(std::string_view stuntCode) const
{
    const WebContent::Stunts* stunt = _content.Stunts.Find(stuntCode);
    // A stunt without prices is not for sale, rather than free. The null check must come first, as
    // the prices are read from the record.
    return stunt && !IsOwned(stuntCode) && !stunt->StuntPrices.empty() && _money.CanSpend(PriceOf(stunt->StuntPrices));
}

bool UserStunts::IsEquipped(int buttonCode, std::string_view stuntCode) const
{
    // Button and code must match in the same entry; the stunt on another button does not count.
    return std::ranges::any_of(_equippedStunts, [&](const EquippedStunt& stunt) {
        return stunt.Button == buttonCode && stunt.Code == stuntCode;
    });
}

bool UserStunts::IsOwned(std::string_view stuntCode) const
{
    return std::ranges::count(_availableStunts, stuntCode, &AvailableStunt::Code) > 0;
}
}
