#include "LocalRealm/Meta/CallTable.h"

#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Sections/Profile.h"

#include <algorithm>

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

namespace
{
constexpr size_t MaxSettingCount = 256;
constexpr size_t MaxSettingKeySize = 128;
/// Bytes of all values together: the whole list travels with every change.
constexpr size_t MaxSettingsSize = 32 << 10;

void GetTime(PlayerTransaction& player, const EmptyRpcParameters&)
{
    player.SetCustomData(Json::Object({{"time", player.Now()}}));
}

size_t SizeOf(const SettingsDiff& settings)
{
    size_t size = 0;
    for (const SettingsKeyValuePair& pair : settings)
        size += pair.value.size();
    return size;
}

void UpdateSettings(PlayerTransaction& player, const UpdateSettingsRpcParameters& parameters)
{
    auto settings = player.Read<SettingsDiff>("settings");
    const size_t room = std::max(MaxSettingsSize, SizeOf(settings));
    for (const SettingsKeyValuePair& pair : parameters.settings)
    {
        if (pair.key.empty() || pair.key.size() > MaxSettingKeySize)
            throw Refusal(RefusalReason::ERR_INVALID_VALUE);
        const auto known = std::ranges::find(settings, pair.key, &SettingsKeyValuePair::key);
        if (known != settings.end())
            known->value = pair.value;
        else if (settings.size() < MaxSettingCount)
            settings.push_back(pair);
        else
            throw Refusal(RefusalReason::ERR_LIMIT_REACHED);
    }
    if (SizeOf(settings) > room)
        throw Refusal(RefusalReason::ERR_LIMIT_REACHED);
    player.Write("settings", settings);
}
}

CallTable BasicRules()
{
    CallTable calls;
    calls.Add(Calls::GetTime, GetTime);
    calls.Add(Calls::SettingsUpdate, UpdateSettings);
    return calls;
}
}
