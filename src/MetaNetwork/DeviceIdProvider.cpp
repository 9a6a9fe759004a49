#include "MetaNetwork/DeviceIdProvider.h"

#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/SecureRandom.h"

namespace Game
{
using namespace Engine;

std::string DeviceIdProvider::LoadOrGenerateDeviceId()
{
    if (std::string stored = Preferences::GetString(PrefsKey); !stored.empty())
        return stored;
    std::string id = GenerateNewDeviceId();
    Preferences::SetString(PrefsKey, id);
    Preferences::Save(); // at once: a crash before the next save would cost the player the account
    return id;
}

void DeviceIdProvider::StartNewGame()
{
    Preferences::SetString(FormerPrefsKey, Preferences::GetString(FormerPrefsKey) + LoadOrGenerateDeviceId() + "\n");
    Preferences::SetString(PrefsKey, SecureRandom::Guid());
    Preferences::Save();
}

std::string DeviceIdProvider::GenerateNewDeviceId()
{
    std::string id = Device::UniqueId();
    return id.empty() || id == Device::NoUniqueId ? SecureRandom::Guid() : id;
}
}
