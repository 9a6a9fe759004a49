#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class AnimatorController;
class Sprite;
}

namespace Game
{
class PlayerBike;
class PlayerBikeSkin;
class PlayerCharacter;
class PlayerCharacterSkin;
enum class GenderType;

/// The templates and pictures of one bike; its record in the content names it by the address in its `Preset`.
class BikePreset final : public Asset
{
    OBJECT_TYPE(BikePreset)

    Ref<PlayerBike> BikeTemplate() const { return _bikeTemplate; }
    Ref<PlayerBikeSkin> BikeSkinTemplate() const { return _bikeSkinTemplate; }
    Ref<PlayerCharacter> CharacterTemplate() const { return _characterTemplate; }
    const std::vector<Ref<PlayerCharacterSkin>>& CharacterSkinTemplates() const { return _characterSkinTemplates; }
    /// The first of that gender, or else the first of all.
    Ref<PlayerCharacterSkin> CharacterSkinTemplate(GenderType gender) const;

    /// Shown in lists, previews, rewards and notices.
    Ref<Sprite> AvailableBikeSprite() const { return _availableBikeSprite; }
    Ref<Sprite> LockedBikeSprite() const { return _lockedBikeSprite; }
    Ref<Sprite> DeliveryBikeSprite() const { return _deliveryBikeSprite; }
    Ref<Sprite> TournamentBikeSprite() const { return _tournamentBikeSprite; }

    // Controllers for the two skins, with the clips that suit this bike.
    Ref<AnimatorController> BikeAnimationOverrides() const { return _bikeAnimationOverrides; }
    Ref<AnimatorController> CharacterAnimationOverrides() const { return _characterAnimationOverrides; }

    /// Whether it has all that the garage needs to offer the bike.
    bool IsFitForGarage() const;

private:
    Ref<PlayerBike> _bikeTemplate;
    Ref<PlayerBikeSkin> _bikeSkinTemplate;
    Ref<PlayerCharacter> _characterTemplate;
    std::vector<Ref<PlayerCharacterSkin>> _characterSkinTemplates;
    Ref<Sprite> _availableBikeSprite;
    Ref<Sprite> _lockedBikeSprite;
    Ref<Sprite> _deliveryBikeSprite;
    Ref<Sprite> _tournamentBikeSprite;
    Ref<AnimatorController> _bikeAnimationOverrides;
    Ref<AnimatorController> _characterAnimationOverrides;
};
}
