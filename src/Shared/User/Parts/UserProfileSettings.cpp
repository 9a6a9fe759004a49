/*
 * Keeps the nickname, gender and rename cooldown. A nickname is taken over once the server
 * confirms it; if the call fails, it is remembered until a later section shows a newer
 * modification time. Gender changes only through `Apply`.
 */
#include "Shared/User/Parts/UserProfileSettings.h"

#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserProfileSettings::UserProfileSettings(const UserServices& services) : UserPart(services, &Diff::profile) {}

void UserProfileSettings::Apply(const ProfileDiff& section)
{
    _gender.SetValue(section.gender);
    // The old time is needed for the comparison below, which tells a fresh rename from a section
    // that merely repeats the known time.
    const int64_t previousModification = std::exchange(_nickModificationTime, section.nickModificationTime);
    if (_nickModificationTime > previousModification && !_unansweredNick.empty())
        _nickName.SetValue(std::exchange(_unansweredNick, {}));
    _hasNickBeenChanged.SetValue(section.hasNickBeenChanged);
    _updated.Execute();
}

int64_t UserProfileSettings::GetTimeChangeName() const
{
    // Changed at 1000 with a cooldown of 600, at time 1200 this gives 400; at 1700 it gives -100.
    return _nickModificationTime + _content.ProfileSettings->NickModificationCooldownSec - Now();
}

RpcCall UserProfileSettings::NickChange(const std::string& nick)
{
    return Then(Call(Calls::NickChange, {nick}), [this, nick](RpcResult& result) {
        // Must run before the early return, as failed calls are the ones to remember. Any other
        // outcome clears an older pending nickname.
        _unansweredNick = result.Outcome == RpcOutcome::Failed ? nick : "";
        if (!result.Succeeded())
            return;
        if (result.CustomData["status"] == Json(true))
            return _nickName.SetValue(nick);
        const Json& error = result.CustomData["error"];
        result.Outcome = RpcOutcome::Refused;
        result.Error = error.IsText() ? error.AsText() : "";
    });
}

GenderType UserProfileSettings::GetGenderType(std::string_view gender)
{
    // Every text other than the male one gives `Female`, including the empty text before the first
    // section.
    return gender == PlayerRules::MaleGender ? GenderType::Male : GenderType::Female;
}

RpcCall UserProfileSettings::GenderChange(const std::string& gender)
{
    return Call(Calls::GenderChange, {gender});
}
}
