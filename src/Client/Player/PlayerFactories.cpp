/*
 * Makes bikes, riders and their skins along one path: await the preset for a bike id, pick the
 * template from it, and get an instance of that from the pool. PresetPart maps each product to its
 * part of the preset, so the two factory templates need no cases per type. PlayerFactories holds
 * one factory for each of the four products, all for the same world.
 */
#include "Client/Player/PlayerFactories.h"

#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/BikePreset.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/Player/PresetProvider.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
namespace
{
/// What a preset holds for each thing that is made from it.
template <class Made>
struct PresetPart;

template <>
struct PresetPart<PlayerBike>
{
    static auto Template(const BikePreset& preset) { return preset.BikeTemplate(); }
};

template <>
struct PresetPart<PlayerCharacter>
{
    static auto Template(const BikePreset& preset) { return preset.CharacterTemplate(); }
};

template <>
struct PresetPart<PlayerBikeSkin>
{
    // The owner is not needed for a bike's skin; it is accepted so that both kinds of skin can be
    // asked for in the same way.
    static auto Template(const BikePreset& preset, const PlayerObjectParams&) { return preset.BikeSkinTemplate(); }
    static auto Overrides(const BikePreset& preset) { return preset.BikeAnimationOverrides(); }
};

template <>
struct PresetPart<PlayerCharacterSkin>
{
    static auto Template(const BikePreset& preset, const PlayerObjectParams& owner)
    {
        // The rider's skin depends on the owner's gender as well as on the bike, which is why the
        // skin parts are given the owner.
        return preset.CharacterSkinTemplate(GenderOf(owner));
    }
    static auto Overrides(const BikePreset& preset) { return preset.CharacterAnimationOverrides(); }
};
}

// The params are taken by value, so they live in the coroutine and outlast the wait for the
// preset.
template <class Instance>
Task<Ref<Instance>> PlayerFactoryBase<Instance>::Create(typename Instance::Params params)
{
    const Ref<BikePreset> preset = co_await PresetProvider::GetBikePreset(*_world.Content, params.Owner.BikeID);
    if (!preset)
        co_return nullptr;
    // Replaces whatever world the caller gave, so callers such as PlayerBase can leave it out.
    params.Owner.World = _world;
    co_return &_templatePool->Get(PresetPart<Instance>::Template(*preset), std::move(params));
}

// Create is defined here and not in the header, so both kinds have to be instantiated here for
// other sources to link.
template class PlayerFactoryBase<PlayerBike>;
template class PlayerFactoryBase<PlayerCharacter>;

template <class Kind>
class PlayerViewSkinFactoryBase final : public Object, public IPlayerViewSkinFactory<Kind>
{
public:
    using Skin = typename Kind::Skin;

    PlayerViewSkinFactoryBase(const Content& content, Ref<TemplatePool> pool) : _content(content), _templatePool(pool)
    {
    }

    Task<Ref<Skin>> CreatePlayerViewSkin(PlayerObjectParams owner, typename Kind::SkinParams skinParams) override
    {
        const Ref<BikePreset> preset = co_await PresetProvider::GetBikePreset(_content, owner.BikeID);
        if (!preset)
            co_return nullptr;
        // The owner only chooses the template; the skin itself is initialised with the skin
        // params.
        Skin& skin = _templatePool->Get(PresetPart<Skin>::Template(*preset, owner), std::move(skinParams));
        BikeAnimationController& animation = skin.GetBikeAnimationController();
        // The preset's overrides are in place before the wrapper is made and before the caller
        // gets the skin.
        animation.SetAnimatorOverrideController(PresetPart<Skin>::Overrides(*preset));
        animation.CreateWrapper();
        co_return &skin;
    }

    void DisposeView(Skin& skin) override { skin.Dispose(); }

private:
    // A reference, so the content has to outlive the factory and the creations that still wait.
    const Content& _content;
    Ref<TemplatePool> _templatePool;
};

// The member `_world` is declared before the factories and so is copied first; the bike and rider
// factories refer to that copy and not to the argument. The content is dereferenced right here, so
// it must not be null.
PlayerFactories::PlayerFactories(const PlayerWorld& world, Ref<TemplatePool> templatePool)
    : _world(world), _bikeFactory(_world, templatePool), _characterFactory(_world, templatePool),
      _bikeViewSkinFactory(std::make_unique<PlayerViewSkinFactoryBase<BikeKind>>(*world.Content, templatePool)),
      _characterViewSkinFactory(
          std::make_unique<PlayerViewSkinFactoryBase<CharacterKind>>(*world.Content, templatePool))
{
}

// Defined here because the unique pointers need the complete skin factory type to delete it, and
// the header only declares it.
PlayerFactories::~PlayerFactories() = default;

Ref<IPlayerViewSkinFactory<BikeKind>> PlayerFactories::BikeViewSkinFactory() const
{
    return _bikeViewSkinFactory.get();
}

Ref<IPlayerViewSkinFactory<CharacterKind>> PlayerFactories::CharacterViewSkinFactory() const
{
    return _characterViewSkinFactory.get();
}
}
