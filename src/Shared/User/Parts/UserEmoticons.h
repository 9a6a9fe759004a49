#pragma once

#include <algorithm>
#include <array>
#include <string_view>

namespace Game
{
/// The emoticons that the player may show. Every player has the same.
class UserEmoticons
{
public:
    /// Their addresses, by the index that stands for each in a room.
    static constexpr std::array<std::string_view, 8> Codes = {
        "Emoticons/ui_icon_sad.png",  "Emoticons/ui_icon_friendly.png",  "Emoticons/ui_icon_glusses.png",
        "Emoticons/ui_icon_love.png", "Emoticons/ui_icon_wave_hand.png", "Emoticons/ui_icon_thumbs_up.png",
        "Emoticons/ui_icon_cry.png",  "Emoticons/ui_icon_yell.png"};

    bool IsAvailable(std::string_view emoticonCode) const { return std::ranges::count(Codes, emoticonCode) > 0; }
};
}
