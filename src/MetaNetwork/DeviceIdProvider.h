#pragma once

#include <string>

namespace Game
{
/// The device id is the player's login: it is never logged or shown, and changes only for a new game.
class DeviceIdProvider
{
public:
    static constexpr std::string_view PrefsKey = "device_id";
    /// The ids that `StartNewGame` has replaced, one a line.
    static constexpr std::string_view FormerPrefsKey = "former_device_ids";

    static std::string LoadOrGenerateDeviceId();
    /// The platform's id, or a random one if it has none.
    static std::string GenerateNewDeviceId();
    /// Providers made from now on have an id that no server knows. The old one is kept, because a ban can be lifted.
    static void StartNewGame();

    const std::string DeviceId = LoadOrGenerateDeviceId();
};
}
