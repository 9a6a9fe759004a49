#pragma once

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class IStuntClipSource;
class TemplatePool;

/// Makes the bikes or the riders of a world from their presets. They come from the pool and go back when disposed.
template <class Instance>
class PlayerFactoryBase final : public Object
{
public:
    /// `world` must outlive it.
    PlayerFactoryBase(const PlayerWorld& world, Ref<TemplatePool> pool) : _world(world), _templatePool(pool) {}

    /// Initialised, in this factory's world. None for a bike without a preset.
    Task<Ref<Instance>> Create(typename Instance::Params params);

private:
    const PlayerWorld& _world;
    Ref<TemplatePool> _templatePool;
};

/// Makes the skins of bikes or of riders from the bikes' presets. They come from the pool and go back when disposed.
template <class Kind>
class PlayerViewSkinFactoryBase;

using PlayerBikeFactory = PlayerFactoryBase<PlayerBike>;
using PlayerCharacterFactory = PlayerFactoryBase<PlayerCharacter>;

/// The four factories of a world, which all its players share.
class PlayerFactories final : public Object
{
public:
    /// The world needs its content.
    PlayerFactories(const PlayerWorld& world, Ref<TemplatePool> templatePool);
    ~PlayerFactories() override;

    const PlayerWorld& World() const { return _world; }
    PlayerBikeFactory& BikeFactory() { return _bikeFactory; }
    PlayerCharacterFactory& CharacterFactory() { return _characterFactory; }
    Ref<IPlayerViewSkinFactory<BikeKind>> BikeViewSkinFactory() const;
    Ref<IPlayerViewSkinFactory<CharacterKind>> CharacterViewSkinFactory() const;

    /// Without one, players have no stunts to show.
    Ref<IStuntClipSource> StuntClipSource;

private:
    PlayerWorld _world;
    PlayerBikeFactory _bikeFactory;
    PlayerCharacterFactory _characterFactory;
    std::unique_ptr<PlayerViewSkinFactoryBase<BikeKind>> _bikeViewSkinFactory;
    std::unique_ptr<PlayerViewSkinFactoryBase<CharacterKind>> _characterViewSkinFactory;
};
}
