/*
 * Reads the build's description from a shipped text record into one instance for the whole
 * process. Init fills it once, Instance lends a pointer to it, and the EndSystems phase drops it,
 * after which Init reads the file again.
 */
#include "Runtime/Build/BuildInfo.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "Runtime/Build/Consts.h"

#include <algorithm>

namespace Game
{
DESCRIBE(BuildInfo, FIELD_AS(_buildTimestamp, "_buildTimestamp"), FIELD(BuildNumber), FIELD(BranchName),
         FIELD(CommitHash));
DESCRIBE_DERIVED(VarnholtBuildInfo, BuildInfo, FIELD_AS(_startupWorldSceneName, "_startupWorldSceneName"));

namespace
{
constexpr DateTime EarliestBuildTime = std::chrono::sys_days(std::chrono::year(1601) / 1 / 1);
constexpr DateTime LatestBuildTime = std::chrono::sys_days(std::chrono::year(10000) / 1 / 1) - Ticks(1);
constexpr const char* DefaultWorldScene = "Worlds/Varnholt.json";

std::optional<VarnholtBuildInfo> instance;
// Pointers handed out by Instance dangle from here on, so they must not be kept beyond this phase.
const LoopHook forget(Phase::EndSystems, [] { instance.reset(); });
}

DateTime BuildInfo::BuildTime() const
{
    // The clamp comes before the sum, so a negative stamp gives the first moment of 1601 and one
    // that is too large gives the last tick of 9999.
    return EarliestBuildTime + std::clamp(Ticks(_buildTimestamp), Ticks(0), LatestBuildTime - EarliestBuildTime);
}

Task<> VarnholtBuildInfo::Init()
{
    if (instance)
        co_return;
    const std::string path = Consts::GetShippedContentPath("BuildInfo.bytes");
    const std::optional<std::string> text = Files::Read(path);
    if (!text || Text::IsBlank(*text))
        throw std::runtime_error("The build information is missing or empty: " + path);
    instance = Records::FromText<VarnholtBuildInfo>(*text);
}

const VarnholtBuildInfo* VarnholtBuildInfo::Instance()
{
    return instance ? &*instance : nullptr;
}

std::string VarnholtBuildInfo::StartupWorldSceneName() const
{
    return _startupWorldSceneName.empty() ? DefaultWorldScene : _startupWorldSceneName;
}
}
