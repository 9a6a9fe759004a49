#pragma once

// The account: who the player is, has learnt and has chosen.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct ContextDiff
{
    RECORD(ContextDiff)
    /// The server's count of the calls it has answered.
    int rpcId = 0;
};

struct TutorialDiff
{
    RECORD(TutorialDiff)
    struct HardStep
    {
        RECORD(HardStep)
        std::string step;
        int progress = 0;
    };
    struct SoftStep
    {
        RECORD(SoftStep)
        std::string step;
        bool complete = false;
    };
    OptionalList<HardStep> hardSteps;
    OptionalList<SoftStep> softSteps;
};

struct SettingsKeyValuePair
{
    RECORD(SettingsKeyValuePair)
    std::string key;
    std::string value;

    bool operator==(const SettingsKeyValuePair&) const = default;
};
using SettingsDiff = std::vector<SettingsKeyValuePair>;

struct ProfileDiff
{
    RECORD(ProfileDiff)
    int64_t nickModificationTime = 0;
    bool hasNickBeenChanged = false;
    std::string gender;
};

struct SocialDiff
{
    RECORD(SocialDiff)
    struct LinkedAuth
    {
        RECORD(LinkedAuth)
        std::string type;
    };
    OptionalList<LinkedAuth> linkedAuth;
};

struct AllowanceDiff
{
    RECORD(AllowanceDiff)
    int contentId = 0;
    bool isAllowed = false;
};

struct NotificationsDiff
{
    RECORD(NotificationsDiff)
    bool isAllowed = false;
    /// The allowed hours, in seconds after the start of the day.
    int from = 0;
    int to = 0;
    OptionalList<AllowanceDiff> allowanceMap;
};
}
