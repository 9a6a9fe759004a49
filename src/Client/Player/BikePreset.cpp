/*
 * Picks the rider's skin that suits a gender and tells whether a bike's assets are complete enough
 * for the garage.
 */
#include "Client/Player/BikePreset.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Engine/Canvas/Sprite.h"

namespace Game
{
DESCRIBE_TYPE(BikePreset, Asset, FIELD(_bikeTemplate), FIELD(_bikeSkinTemplate), FIELD(_characterTemplate),
              FIELD(_characterSkinTemplates), FIELD(_availableBikeSprite), FIELD(_lockedBikeSprite),
              FIELD(_deliveryBikeSprite), FIELD(_tournamentBikeSprite), FIELD(_bikeAnimationOverrides),
              FIELD(_characterAnimationOverrides));

Ref<PlayerCharacterSkin> BikePreset::CharacterSkinTemplate(GenderType gender) const
{
    for (const Ref<PlayerCharacterSkin>& skin : _characterSkinTemplates)
        if (skin->GenderType() == gender)
            return skin;
    // Reached when no skin has that gender; an empty list gives null, which callers must expect.
    return _characterSkinTemplates.empty() ? nullptr : _characterSkinTemplates.front();
}

bool BikePreset::IsFitForGarage() const
{
    // Rider skins and the delivery and tournament pictures are not asked for, so a preset can pass
    // while `CharacterSkinTemplate` still gives null.
    return _bikeTemplate && _characterTemplate && _availableBikeSprite && _lockedBikeSprite && _bikeSkinTemplate &&
           _bikeAnimationOverrides && _characterAnimationOverrides;
}
}
