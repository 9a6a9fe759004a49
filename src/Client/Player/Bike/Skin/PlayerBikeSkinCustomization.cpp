/*
 * Looks up the ids of colours and flags in the content and applies what it finds to a skin. The
 * three colour setters share TryGetColor, which puts the bike's default in place of id 0 and
 * parses the entry's preset. The flag takes another path: one reserved id switches it off, and the
 * others lead to a sprite that is loaded while the caller waits.
 */
#include "Client/Player/Bike/Skin/PlayerBikeSkinCustomization.h"

#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Scene/Catalogue.h"
#include "WebContent/Content.h"

namespace Game
{
PlayerBikeSkinCustomization::PlayerBikeSkinCustomization(const Content* content, int bikeId) : _content(content)
{
    // Without content, or for an unknown bike, the default stays 0, and colour id 0 is then looked
    // up as it is.
    if (const WebContent::Bikes* bike = content ? content->Bikes.Find(bikeId) : nullptr)
        _defaultBikeColorId = bike->DefaultColorId;
}

const WebContent::CustomColors* PlayerBikeSkinCustomization::TryGetCustomColorData(int colorId) const
{
    return _content ? _content->CustomColors.Find(colorId == 0 ? _defaultBikeColorId : colorId) : nullptr;
}

std::optional<Color> PlayerBikeSkinCustomization::TryGetColor(int colorId) const
{
    const WebContent::CustomColors* const paint = TryGetCustomColorData(colorId);
    // Empty for an unknown id as well as for a preset that does not parse; the setters then keep
    // the present paint.
    return paint ? Color::Parse(paint->Preset) : std::nullopt;
}

void PlayerBikeSkinCustomization::AskSetFrontBikePartsColor(int colorId, PlayerBikeSkin& skin) const
{
    if (const std::optional<Color> color = TryGetColor(colorId))
        skin.SetFrontPartsColor(*color);
}

void PlayerBikeSkinCustomization::AskSetMiddleBikePartsColor(int colorId, PlayerBikeSkin& skin) const
{
    if (const std::optional<Color> color = TryGetColor(colorId))
        skin.SetMiddlePartsColor(*color);
}

void PlayerBikeSkinCustomization::AskSetRearBikePartsColor(int colorId, PlayerBikeSkin& skin) const
{
    if (const std::optional<Color> color = TryGetColor(colorId))
        skin.SetRearPartsColor(*color);
}

void PlayerBikeSkinCustomization::SetEnableAndSetBikeFlag(int flagId, PlayerBikeSkin& skin, const Content* content)
{
    if (flagId == NoFlagId)
        return DisableFlag(skin);
    const WebContent::CustomFlags* const flag = content ? content->CustomFlags.Find(flagId) : nullptr;
    // Returns before the skin is touched, so a flag already flying stays as it was.
    if (!flag)
        return;
    skin.ChangeFlagEnabledState(true);
    const std::shared_ptr<AssetLoad> load = Catalogue::Load(flag->Preset);
    // Blocks until the load is over, as its result is read right after.
    load->Wait();
    if (const Ref<Sprite> picture = load->Get<Sprite>())
        skin.SetFlag(picture);
}

void PlayerBikeSkinCustomization::DisableFlag(PlayerBikeSkin& skin)
{
    skin.ChangeFlagEnabledState(false);
}
}
