/*
 * Lists, judges, buys, equips and previews looks for one slot of one bike. AllOf collects the look
 * ids that the game data offers for the slot, builds an item from each and sorts them by state.
 * The constructor copies or views what the garage shows, while IsEquipped, IsAvailable and
 * GetState read the player's state anew at each call. Most methods branch on the slot's kind,
 * since paint, flags and nitro parts are kept in different places and have their own calls for
 * buying and equipping.
 */
#include "Client/Looks/CustomizationItem.h"

#include "Client/Nitro/NitroVfxRuntime.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkinCustomization.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Engine/Canvas/Image.h"
#include "Shared/User/NitroCustomizationType.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
using enum CustomizationSlotType;

constexpr std::string_view ColorIcon = "GarageColorIcon";
constexpr std::string_view FireIcon = "icons/Flame";

// Gives a reference, so the same choice serves to read a worn part and to replace it for a
// preview. A slot that is neither fire colour nor trace shape falls to the trace colour, so
// callers must first make sure that the slot is a nitro one.
int& PartOf(NitroLooks& looks, CustomizationSlotType slot)
{
    return slot == NitroFireColor    ? looks.FireColorId
           : slot == NitroTraceShape ? looks.TraceShapeId
                                     : looks.TraceColorId;
}

/// Ids of looks, keyed by the order that the game data gives them.
std::multimap<int, int> ListedLookIds(const Content& content, int bikeId, CustomizationSlotType slot)
{
    // A multimap keeps looks that share an order number, in the sequence in which they were
    // inserted; a plain map would drop all but the first of them.
    std::multimap<int, int> ids;
    if (IsPaintType(slot))
    {
        // Paint depends on the bike: its own offers are walked, and those without a colour record
        // are passed over. Flags and nitro looks are listed alike for all bikes.
        for (const WebContent::BikeColorsAvailable& offer : content.Bikes.At(bikeId).BikeAvailableColors)
            if (const WebContent::CustomColors* color = offer.CustomColor())
                ids.emplace(color->Sort, color->Id);
    }
    else if (slot == Flag)
    {
        for (const WebContent::CustomFlags& flag : content.CustomFlags)
            if (!flag.Unavailable)
                ids.emplace(flag.Sort, flag.Id);
    }
    else
    {
        for (const WebContent::CustomNitro& look : content.CustomNitro)
            if (!look.Hidden && SlotOf(look) == slot)
                ids.emplace(look.Order, look.Id);
    }
    return ids;
}
}

CustomizationSlotType SlotOf(const WebContent::CustomNitro& look)
{
    // A type that is neither of the two trace kinds counts as a fire colour.
    switch (ParseNitroCustomizationType(look.Type))
    {
    case NitroCustomizationType::TraceShape: return NitroTraceShape;
    case NitroCustomizationType::TraceColor: return NitroTraceColor;
    default: return NitroFireColor;
    }
}

CustomizationItem::CustomizationItem(Ref<User> user, const Content& content, int bikeId, CustomizationSlotType slot,
                                     int lookId)
    : _user(user), _content(&content), _bikeId(bikeId), _slot(slot), _lookId(lookId)
{
    // The three record types share the names of their title and price fields but differ in the
    // rest, so the caller passes description, icon and colour. Title, description and icon are
    // held as views, not as copies.
    const auto take = [this](const auto& record, std::string_view description, std::string_view icon,
                             std::string_view color) {
        _title = record.TitlePhrase;
        _description = description;
        _icon = icon;
        // A colour text that cannot be parsed gives white.
        _color = Color::Parse(color).value_or(Color::White);
        _cost = PriceOf(record.PricesResolve);
    };
    if (IsPaintType(slot))
    {
        const WebContent::CustomColors& color = content.CustomColors.At(lookId);
        take(color, color.DescriptionPhrase, ColorIcon, color.Preset);
    }
    else if (slot == Flag)
    {
        const WebContent::CustomFlags& flag = content.CustomFlags.At(lookId);
        take(flag, flag.DescriptionPhrase, flag.Preset, "");
    }
    else
    {
        const WebContent::CustomNitro& look = content.CustomNitro.At(lookId);
        // A trace shape is pictured by its own shape; fire and trace colours share a general icon,
        // which ShowIcon tints.
        const std::string_view swatch = slot == NitroFireColor ? FireIcon : ColorIcon;
        take(look, look.MiningDescriptionCodePhrase, slot == NitroTraceShape ? std::string_view(look.Shape) : swatch,
             look.Color);
    }
}

std::vector<CustomizationItem> CustomizationItem::AllOf(Ref<User> user, const Content& content, int bikeId,
                                                        CustomizationSlotType slot)
{
    std::vector<CustomizationItem> items;
    for (const auto& [order, lookId] : ListedLookIds(content, bikeId, slot))
        items.emplace_back(user, content, bikeId, slot, lookId);
    // Sorts by pair: false comes before true, so "no flag" leads, and then the declaration order
    // of CustomizationItemState decides. Reordering that enum would reorder the garage. Being
    // stable, the sort keeps the game data's order within a group: looks that are CantBuy,
    // Equipped, CanBuy come out as Equipped, CantBuy, CanBuy.
    std::ranges::stable_sort(items, {}, [](const CustomizationItem& item) {
        const CustomizationItemState state = item.GetState();
        // What the player can pay changes with every ride, and the order shall not.
        return std::pair(!item.IsNoFlag(),
                         state == CustomizationItemState::CantBuy ? CustomizationItemState::CanBuy : state);
    });
    return items;
}

int CustomizationItem::Id() const
{
    // A colour that the bike has no offer for goes by its look id, as flags and nitro looks do.
    if (IsPaintType(_slot))
        for (const WebContent::BikeColorsAvailable& offer : _content->Bikes.At(_bikeId).BikeAvailableColors)
            if (offer.CustomColorId == _lookId)
                return offer.Id;
    return _lookId;
}

std::string_view CustomizationItem::CustomizationType() const
{
    switch (_slot)
    {
    case Flag: return "tuning_type_flag";
    case NitroFireColor: return "tuning_type_nitro_firecolor";
    case NitroTraceShape: return "tuning_type_nitro_exhaustshape";
    case NitroTraceColor: return "tuning_type_nitro_exhaustcolor";
    default: return "tuning_type_color";
    }
}

Disposable CustomizationItem::ShowIcon(Image& image) const
{
    image.SetColor(_color);
    return IconBinding::Show(image, std::string(_icon));
}

bool CustomizationItem::IsNoFlag() const
{
    return _slot == Flag && _lookId <= PlayerBikeSkinCustomization::NoFlagId;
}

int CustomizationItem::DefaultColorId() const
{
    return _content->Bikes.At(_bikeId).DefaultColorId;
}

bool CustomizationItem::IsAvailable() const
{
    // Generic, because owned nitro looks, flags and colours are lists of different types that have
    // an Id in common.
    const auto lists = [this](const auto& owned) {
        return std::ranges::any_of(owned, [this](const auto& look) { return look.Id == _lookId; });
    };
    UserCustomization& looks = _user->UserCustomization();
    if (IsNitroType(_slot))
        return lists(looks.UserNitroCustomization().NitroAvailableModels());
    if (_slot == Flag)
        return IsNoFlag() || lists(looks.AvailableFlags());
    const UserCustomization::Bike* bike = looks.FindBike(_bikeId);
    // The bike's default colour needs no purchase, so it is available even if the player's state
    // has no record of the bike.
    return _lookId == DefaultColorId() || (bike && lists(bike->Colors));
}

bool CustomizationItem::IsEquipped() const
{
    UserCustomization& looks = _user->UserCustomization();
    if (IsNitroType(_slot))
    {
        NitroLooks worn = NitroLooks::EquippedOn(_bikeId, looks.UserNitroCustomization());
        return PartOf(worn, _slot) == _lookId;
    }
    const UserCustomization::Bike* bike = looks.FindBike(_bikeId);
    if (_slot == Flag)
    {
        // A missing bike record and a disabled flag both read as 0. When the worn id is no higher
        // than NoFlagId, the "no flag" entry is the one in use, whatever its exact id.
        const int worn = bike && !bike->FlagDisabled ? bike->FlagId : 0;
        return worn <= PlayerBikeSkinCustomization::NoFlagId ? IsNoFlag() : worn == _lookId;
    }
    const auto [front, middle, rear] = bike ? bike->SlotsColors : UserCustomization::SlotsColors();
    const int worn = _slot == FrontBike ? front : _slot == MiddleBike ? middle : rear;
    // A paint slot of 0 means that nothing was chosen, so the default colour counts as worn: with
    // 0 in the slot and a default of 7, the item for look 7 is equipped.
    return (worn == 0 ? DefaultColorId() : worn) == _lookId;
}

CustomizationItemState CustomizationItem::GetState() const
{
    // The order matters: ownership is settled before price, so an owned look without a price is
    // Available and not Locked, and money is looked at last.
    if (IsEquipped())
        return CustomizationItemState::Equipped;
    if (IsAvailable())
        return CustomizationItemState::Available;
    if (_cost.empty())
        return CustomizationItemState::Locked;
    return _user->Money().CanSpend(_cost) ? CustomizationItemState::CanBuy : CustomizationItemState::CantBuy;
}

RpcCall CustomizationItem::Buy() const
{
    UserCustomization& looks = _user->UserCustomization();
    if (IsNitroType(_slot))
        return looks.UserNitroCustomization().BuyNitroCustomization(_lookId);
    // Colours are bought for one bike; flags and nitro looks are bought without naming a bike.
    return _slot == Flag ? looks.BuyBikeCustomizationFlag(_lookId) : looks.BuyBikeCustomizationColor(_bikeId, _lookId);
}

RpcCall CustomizationItem::Equip() const
{
    UserCustomization& looks = _user->UserCustomization();
    if (IsNitroType(_slot))
        return looks.UserNitroCustomization().SetNitroCustomization(_bikeId, _lookId);
    // The enum value is sent as the paint slot number, MiddleBike as 2 for example, so the first
    // three values must not be renumbered.
    if (IsPaintType(_slot))
        return looks.SetBikeCustomizationColor(_bikeId, static_cast<int>(_slot), _lookId);
    return IsNoFlag() ? looks.DisableBikeCustomizationFlag(_bikeId) : looks.SetBikeCustomizationFlag(_bikeId, _lookId);
}

void CustomizationItem::SetPreview(PlayerBikeSkin& skin) const
{
    switch (_slot)
    {
    case FrontBike: return skin.SetFrontPartsColor(_color);
    case MiddleBike: return skin.SetMiddlePartsColor(_color);
    case RearBike: return skin.SetRearPartsColor(_color);
    case Flag:
        return IsNoFlag() ? PlayerBikeSkinCustomization::DisableFlag(skin)
                          : PlayerBikeSkinCustomization::SetEnableAndSetBikeFlag(_lookId, skin, _content);
    default:
        // Starts from a local copy of the worn set and swaps one part: with fire 3, shape 5 and
        // colour 8 worn, a preview of shape 6 shows 3, 6 and 8. The player's state stays as it
        // was.
        NitroLooks looks = NitroLooks::EquippedOn(_bikeId, _user->UserCustomization().UserNitroCustomization());
        PartOf(looks, _slot) = _lookId;
        looks.ShowOn(skin, *_content);
        skin.UpdateNitroIntensity(true);
    }
}
}
