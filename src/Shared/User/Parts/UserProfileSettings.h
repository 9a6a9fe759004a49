#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/GenderType.h"
#include "Shared/User/Sections/Profile.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// Nickname and rider.
class UserProfileSettings final : public UserPart<ProfileDiff>
{
public:
    explicit UserProfileSettings(const UserServices& services);

    /// The nickname belongs to the account, not to this part's document: start-up hands over that of the session.
    void InitAfterServerLogic(std::string nickname) { _nickName.SetValue(std::move(nickname)); }
    const ReadOnlyProperty<std::string>& NickName() const { return _nickName; }
    const ReadOnlyProperty<bool>& HasNickBeenChanged() const { return _hasNickBeenChanged; }
    bool IsAvailableChangeName() const { return GetTimeChangeName() <= 0; }
    /// Seconds until the nickname may change again; 0 or less once it may.
    int64_t GetTimeChangeName() const;
    /// A nickname that the server turns down is a refusal, with the reason in the result's `Error`.
    RpcCall NickChange(const std::string& nick);

    /// "male" or "female".
    const ReadOnlyProperty<std::string>& Gender() const { return _gender; }
    GenderType GetCurrentGender() const { return GetGenderType(_gender.Value()); }
    static GenderType GetGenderType(std::string_view gender);
    RpcCall GenderChange(const std::string& gender);

private:
    void Apply(const ProfileDiff& section) override;

    ReactiveProperty<std::string> _nickName;
    ReactiveProperty<std::string> _gender;
    /// Asked for, and the answer did not come in time. A late one tells only when the nickname was changed.
    std::string _unansweredNick;
    int64_t _nickModificationTime = 0;
    ReactiveProperty<bool> _hasNickBeenChanged;
};
}
