/*
 * Declares the model of nitro looks: a fixed list with the worn looks per bike, and a growing list
 * of owned ids. Outsiders get read-only access and follow changes through the properties and the
 * collection. Writing is kept to `Apply`, which the enclosing `UserCustomization` reaches as a
 * friend.
 */
#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/NitroCustomizationType.h"
#include "Shared/User/Sections/Garage.h"
#include "Shared/User/UserPart.h"

#include <deque>

namespace Game
{
/// The nitro looks that the player owns, and those set on each bike. It lives inside `UserCustomization`.
class UserNitroCustomization final : public IUserModel
{
public:
    // The fire colour, trace shape and trace colour on one bike. Its bike id is fixed at
    // construction; the looks change together through the private `Set`.
    class NitroEquipped
    {
    public:
        explicit NitroEquipped(int bikeId) : _bikeId(bikeId) {}

        int BikeId() const { return _bikeId; }
        const ReadOnlyProperty<int>& FireColorId() const { return _fireColorId; }
        const ReadOnlyProperty<int>& TraceShapeId() const { return _traceShapeId; }
        const ReadOnlyProperty<int>& TraceColorId() const { return _traceColorId; }

    private:
        friend UserNitroCustomization;
        void Set(const NitroCustomizationDTO::Used& looks);

        int _bikeId;
        ReactiveProperty<int> _fireColorId;
        ReactiveProperty<int> _traceShapeId;
        ReactiveProperty<int> _traceColorId;
    };

    // Wraps the bare id of an owned look; which of the three kinds it is isn't stored here.
    struct NitroAvailable
    {
        int Id = 0;
    };

    UserNitroCustomization(const UserServices& services, const IUserMoney& money);

    /// One for every bike of the game data, owned or not.
    const std::deque<NitroEquipped>& NitroEquippedModels() const { return _nitroEquippedModels; }
    /// The three default looks come first.
    const ReactiveCollection<NitroAvailable>& NitroAvailableModels() const { return _nitroAvailableModels; }

    RpcCall BuyNitroCustomization(int nitroCustomId);
    RpcCall SetNitroCustomization(int bikeId, int nitroCustomId);

private:
    friend UserCustomization;

    void Apply(const NitroCustomizationDTO& looks);
    bool IsOwned(int nitroCustomId) const;

    // Held by reference, so the money part must outlive this object.
    const IUserMoney& _money;
    // A deque grows at its end without moving its elements, so references to them stay valid.
    std::deque<NitroEquipped> _nitroEquippedModels;
    ReactiveCollection<NitroAvailable> _nitroAvailableModels;
};
}
