#pragma once

#include "Client/Looks/CustomizationSlotType.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/Disposable.h"
#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardMoney.h"

namespace Engine
{
class Image;
}

namespace Game
{
class Content;
class PlayerBikeSkin;
class RpcCall;
class User;

namespace WebContent
{
struct CustomNitro;
}

enum class CustomizationItemState
{
    Equipped,
    Available,
    CanBuy,
    CantBuy,
    Locked, ///< it has no price, and must be won
};
DESCRIBE_ENUM(CustomizationItemState, Equipped, Available, CanBuy, CantBuy, Locked)

/// The slot that a nitro look takes.
CustomizationSlotType SlotOf(const WebContent::CustomNitro& look);

/// One look on one slot of one bike: a colour, a flag or a part of the nitro. It judges by the player's state at the
/// moment of asking.
class CustomizationItem
{
public:
    CustomizationItem() = default;
    /// `lookId` is of the game data's colours, flags or nitro looks; it throws if there is no such. The content must
    /// outlive it.
    CustomizationItem(Ref<User> user, const Content& content, int bikeId, CustomizationSlotType slot, int lookId);

    /// What the garage lists for a slot: the look in use, those that are owned, those for sale, and those to win. The
    /// entry "no flag" is always first.
    static std::vector<CustomizationItem> AllOf(Ref<User> user, const Content& content, int bikeId,
                                                CustomizationSlotType slot);

    int BikeId() const { return _bikeId; }
    CustomizationSlotType CustomizationSlot() const { return _slot; }
    int LookId() const { return _lookId; }
    /// For reports: a colour goes by the id of its offer for this bike.
    int Id() const;

    // Phrase keys.
    std::string_view CustomizationType() const;
    std::string_view Title() const { return _title; }
    std::string_view Description() const { return _description; }
    /// Shows the picture of the look, in the look's colour.
    [[nodiscard]] Disposable ShowIcon(Image& image) const;

    const Price& Cost() const { return _cost; }
    bool IsAvailable() const;
    bool IsEquipped() const;
    CustomizationItemState GetState() const;

    RpcCall Buy() const;
    RpcCall Equip() const;
    /// Changes only the model. A nitro look burns, together with the two other parts that the bike has.
    void SetPreview(PlayerBikeSkin& skin) const;

private:
    bool IsNoFlag() const;
    int DefaultColorId() const;

    Ref<User> _user;
    const Content* _content = nullptr;
    int _bikeId = 0;
    CustomizationSlotType _slot = CustomizationSlotType::Flag;
    int _lookId = 0;

    std::string_view _title;
    std::string_view _description;
    std::string_view _icon;
    Color _color = Color::White;
    Price _cost;
};
}
