#pragma once

#include "Engine/Base/Color.h"
#include "Runtime/Game.h"

namespace Game::WebContent
{
struct CustomColors;
}

namespace Game
{
class Content;
class PlayerBikeSkin;

/// Turns the ids of colours and flags into paint and cloth on a skin. An id that the content lacks changes nothing.
class PlayerBikeSkinCustomization
{
public:
    /// The flag that everyone owns and that is not flown.
    static constexpr int NoFlagId = 1;

    /// `content` may be none, and must outlive this otherwise.
    PlayerBikeSkinCustomization(const Content* content, int bikeId);

    /// The colour id 0 is the bike's own colour.
    std::optional<Color> TryGetColor(int colorId) const;
    const WebContent::CustomColors* TryGetCustomColorData(int colorId) const;

    void AskSetFrontBikePartsColor(int colorId, PlayerBikeSkin& skin) const;
    void AskSetMiddleBikePartsColor(int colorId, PlayerBikeSkin& skin) const;
    void AskSetRearBikePartsColor(int colorId, PlayerBikeSkin& skin) const;

    /// The picture is loaded inside the call.
    void EnableAndSetBikeFlag(int flagId, PlayerBikeSkin& skin) const
    {
        SetEnableAndSetBikeFlag(flagId, skin, _content);
    }
    static void SetEnableAndSetBikeFlag(int flagId, PlayerBikeSkin& skin, const Content* content);
    static void DisableFlag(PlayerBikeSkin& skin);

private:
    const Content* _content;
    int _defaultBikeColorId = 0;
};
}
