/*
 * Builds the parts of the player's state, fills them from stored documents and passes each diff on
 * to them. The constructor creates the parts through `Add`, so `_parts` owns them while the named
 * members are plain references to them. A part that needs the money or the bikes gets a reference
 * to one made earlier. The emoticons are not in `_parts`, so they neither load nor see diffs.
 * `Initialize` must have finished before `Validate` can succeed.
 */
#include "Shared/User/User.h"

#include "Engine/Base/Format.h"
#include "Runtime/Log.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserBank.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/Parts/UserContext.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/Parts/UserEmoticons.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserFastTrackMissions.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/Parts/UserFollowMissions.h"
#include "Shared/User/Parts/UserGarages.h"
#include "Shared/User/Parts/UserJumpChecks.h"
#include "Shared/User/Parts/UserMissions.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/Parts/UserSocial.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Parts/UserStuntChecks.h"
#include "Shared/User/Parts/UserStuntMissions.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/Parts/UserVideoAdsController.h"

namespace Game
{
template <class Part, class... Arguments>
Part& User::Add(Arguments&&... arguments)
{
    // The services are `User`'s own members, so these and `_parts` must be declared before the
    // part references: members are initialised in the order of their declaration.
    _parts.push_back(
        std::make_unique<Part>(UserServices{_client, _content, _serverTime}, std::forward<Arguments>(arguments)...));
    // The reference stays valid when the vector grows, since only the pointer moves and not the
    // part.
    return static_cast<Part&>(*_parts.back());
}

// clang-format off
User::User(std::string userId, UserDiffHandler& client, const Content& content, IAdvertSystem* advertSystem,
           const IServerTimeSystem& serverTimeSystem)
    : _userId(std::move(userId)), _client(client), _content(content), _serverTime(serverTimeSystem),
      _context(Add<IUserContext>()),
      _money(Add<IUserMoney>()),
      _bikes(Add<IUserBikes>(_money)),
      _garages(Add<IUserGarages>(_money)),
      _missions(Add<IUserMissions>()),
      _dailyTasks(Add<IUserDailyTasks>(_money)),
      _stunts(Add<IUserStunts>(_money)),
      _nitro(Add<IUserNitro>(_bikes, _money)),
      _stuntMissions(Add<IUserStuntMissions>()),
      _collectables(Add<IUserCollectables>()),
      _speedChecks(Add<IUserSpeedChecks>()),
      _stuntChecks(Add<IUserStuntChecks>()),
      _districtGoals(Add<IUserDistrictGoals>()),
      _tutorial(Add<IUserTutorial>()),
      _social(Add<IUserSocial>()),
      _notifications(Add<IUserNotifications>()),
      _followMissions(Add<IUserFollowMissions>()),
      _videoAdsController(Add<IUserVideoAdsController>(advertSystem)),
      _customization(Add<IUserCustomization>(_money)),
      _settings(Add<IUserSettings>()),
      _bank(Add<IUserBank>()),
      _events(Add<IUserEvents>()),
      _masteryEvent(Add<UserMasteryEvent>(&Diff::masteryEvent, WhenAbsent::Keep)),
      _deliveryEvent(Add<UserDeliveryEvent>(&Diff::deliveryEvent, WhenAbsent::Keep)),
      _tournamentEvent(Add<UserTournamentEvent>(&Diff::tournamentEvent, WhenAbsent::Empty)),
      _profileSettings(Add<IUserProfileSettings>()),
      _jumpChecks(Add<IUserJumpChecks>()),
      _fastTrackMissions(Add<IUserFastTrackMissions>(_bikes)),
      _campaign(Add<IUserCampaign>()),
      _bikeDeliveryMissions(Add<IUserBikeDeliveryMissions>(_bikes)),
      _emoticons(std::make_unique<IUserEmoticons>())
{
}
// clang-format on

User::~User() = default;

Task<> User::Initialize()
{
    // All documents are asked for in one request, and parts without a stored one are left out.
    std::vector<std::string> keys;
    for (const auto& part : _parts)
        if (part->IsStoredOnServer())
            keys.emplace_back(part->KeyId());

    const auto read = _client.GetCollectionData(std::string(UserModelsCollection), std::move(keys));
    const std::optional<std::vector<StoredObject>> documents = co_await read;
    // Every part stays as it was built and `_isLoaded` stays false, which makes `Validate` fail.
    if (!documents)
        co_return;

    for (const auto& part : _parts)
    {
        // The answer is matched by key and not by position, so a document that is missing just
        // leaves its part as it was built.
        const auto document = std::ranges::find(*documents, part->KeyId(), &StoredObject::Key);
        if (part->IsStoredOnServer() && document != documents->end())
            part->Initialize(*document);
    }
    // Only the money's document decides: with it alone this is true; with all the others but not
    // it, false.
    _isLoaded = std::ranges::count(*documents, _money.KeyId(), &StoredObject::Key) > 0;
}

void User::Validate(const std::function<void(bool, const std::optional<std::string>&)>& callback) const
{
    if (_isLoaded)
        callback(true, std::nullopt);
    else
        callback(false, "User profile validation failed. Money data not found.");
}

bool User::ApplyDiff(const Diff& diff)
{
    bool isWhole = true;
    // Each part gets the whole diff. The context was added first, so the confirmed count may
    // already be the new one while later parts apply theirs.
    for (const auto& part : _parts)
    {
        // Caught for each part, so one that throws does not stop those after it; the false result
        // still tells `UserDiffHandler` that the diff was not fully applied.
        try
        {
            part->ApplyDiff(diff);
        }
        catch (const std::exception& error)
        {
            Log::Error(Format("Unable to apply the diff of \"{0}\". Reason: {1}", part->KeyId(), error.what()));
            isWhole = false;
        }
    }
    return isWhole;
}

int User::ConfirmedRpcId() const
{
    return _context.RpcId();
}

const ReadOnlyProperty<std::string>& User::Username() const
{
    return _profileSettings.NickName();
}
}
