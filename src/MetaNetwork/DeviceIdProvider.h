#pragma once

#include <string>

namespace Game
{
/// The device id is the player's login: it is never logged or shown, and never changes once stored.
class DeviceIdProvider
{
public:
    static constexpr std::string_view PrefsKey = "device_id";

    static std::string LoadOrGenerateDeviceId();
    /// The platform's id, or a random one if it has none.
    static std::string GenerateNewDeviceId();

    const std::string DeviceId = LoadOrGenerateDeviceId();
};
}
