#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Extensions/TimeExtensions.h"

namespace Game
{
/// How the build describes itself in the shipped file "BuildInfo.bytes".
class BuildInfo
{
    RECORD(BuildInfo)

#ifdef NDEBUG
    static constexpr bool IsDebugBuild = false;
#else
    static constexpr bool IsDebugBuild = true;
#endif

    std::string BuildNumber;
    std::string BranchName;
    std::string CommitHash;

    DateTime BuildTime() const;
    /// The name by which the servers and the analytics know this client.
    static std::string Platform() { return "android"; }

private:
    int64_t _buildTimestamp = 0; ///< ticks since 1601-01-01 UTC
};

class VarnholtBuildInfo : public BuildInfo
{
    RECORD(VarnholtBuildInfo)

    /// Loads the file unless that has been done. Fails if it is missing, empty or malformed; a later call tries again.
    static Task<> Init();
    /// Null until `Init` has succeeded.
    static const VarnholtBuildInfo* Instance();

    /// The path of the world's scene file.
    std::string StartupWorldSceneName() const;

private:
    std::string _startupWorldSceneName;
};
}
