/*
 * Holds the rules for the profile, the notifications, the tutorial and the links to social
 * networks. AddProfileRules hangs them into the book; from then on a call reaches its rule with a
 * PlayerState, through which the rule reads the game data and edits the player's diff. Nicknames
 * and social links also live in the store behind the transaction, because they have to be looked
 * up across accounts. The ledger remembers which networks have paid, apart from the list shown to
 * the client, and that is what keeps a reward from being paid twice.
 */
#include "Engine/Base/Text.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"

namespace LocalRealm
{
namespace
{
// The hours of the notifications are kept as seconds from the start of the day: 9 o'clock is 32400
// and 22 o'clock is 79200.
constexpr int SecondsPerHour = 60 * 60;
constexpr int DefaultNotificationsFrom = 9 * SecondsPerHour;
constexpr int DefaultNotificationsTo = 22 * SecondsPerHour;
// The game data does not list the tutorial's steps, so their size and number are all that can be limited.
constexpr size_t LongestTutorialStep = 128;
constexpr size_t MostTutorialSteps = 256;

void SetUpProfile(PlayerState& player)
{
    player.Edit(&Diff::profile).gender = PlayerRules::MaleGender;
    player.Edit(&Diff::notifications) = {
        .isAllowed = true, .from = DefaultNotificationsFrom, .to = DefaultNotificationsTo};
}

void AllowNewKindsOfNotification(PlayerState& player)
{
    // Runs at sign-in, so that kinds added to the game data later reach older players too. A kind
    // that is listed already keeps its entry, so one that the player switched off stays off.
    for (const WebContent::Notifications& kind : player.GameData.Notifications)
        FindOrAdd(player.Edit(&Diff::notifications).allowanceMap, &AllowanceDiff::contentId, {kind.Id, true});
}

// Nickname, rider and notifications

/// Controls, blanks other than the space, and marks that join, hide or reverse the letters around them.
bool IsInvisible(char32_t character)
{
    constexpr std::pair<char32_t, char32_t> Ranges[] = {
        {0x00, 0x1F},     {0x7F, 0xA0},     {0xAD, 0xAD},     {0x61C, 0x61C},   {0x115F, 0x1160},
        {0x180B, 0x180F}, {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x3000, 0x3000},
        {0x3164, 0x3164}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xE0000, 0xE0FFF}};
    // Both ends of a range belong to it. The plain space, 0x20, lies between the first two ranges
    // and therefore passes.
    return std::ranges::any_of(
        Ranges, [&](const auto& range) { return character >= range.first && character <= range.second; });
}

/// Other players will see it: nothing invisible, and nothing that looks like text mark-up.
bool IsFitNick(const WebContent::ProfileSettings& settings, const std::string& nick)
{
    // The limits count decoded characters, not bytes: four Cyrillic letters count as 4, though
    // they take 8 bytes in UTF-8.
    const std::u32string characters = Text::Decode(nick);
    const auto isUnfit = [](char32_t character) {
        return IsInvisible(character) || character == U'<' || character == U'>' ||
               character == Text::ReplacementCharacter;
    };
    // A nickname with blanks at either end is refused rather than trimmed, so the player never
    // gets another name than the one he typed.
    return std::ssize(characters) >= settings.NickMinimalLength &&
           std::ssize(characters) <= settings.NickMaximalLength && Text::Trim(nick) == nick &&
           std::ranges::none_of(characters, isUnfit);
}

std::optional<RefusalReason> ObjectionToNick(PlayerState& player, const std::string& nick)
{
    // The first objection found is the one reported: the form, then the cooldown, then whether the
    // name is taken, which needs the store.
    const WebContent::ProfileSettings& settings = *player.GameData.ProfileSettings;
    if (!IsFitNick(settings, nick))
        return ERR_INVALID_VALUE;
    // With a last change at 1000 and a cooldown of 600, a change is refused up to 1599 and allowed
    // from 1600.
    if (player.Now() < player.Read(&Diff::profile).nickModificationTime + settings.NickModificationCooldownSec)
        return ERR_TOO_EARLY;
    if (player.Transaction.Store().IsUsernameTaken(nick, player.Transaction.UserId()))
        return ERR_PROFILE_NICK_ALREADY_USED;
    return std::nullopt;
}

/// A nickname that is turned down is an answer for the player to read, not an error of the call.
void ChangeNick(PlayerState& player, const ProfileNickChangeRpcParameters& call)
{
    // Leaves before anything is edited, so a refused nickname does not start the cooldown anew.
    if (const std::optional<RefusalReason> objection = ObjectionToNick(player, call.nick))
        return player.Transaction.SetCustomData(Json::Object({{"status", false}, {"error", EnumText(*objection)}}));

    ProfileDiff& profile = player.Edit(&Diff::profile);
    profile.nickModificationTime = player.Now();
    profile.hasNickBeenChanged = true;
    player.Transaction.SetUsername(call.nick);
    player.Transaction.SetCustomData(Json::Object({{"status", true}}));
}

void ChangeGender(PlayerState& player, const ProfileGenderChangeRpcParameters& call)
{
    Require(call.gender == PlayerRules::MaleGender || call.gender == PlayerRules::FemaleGender, ERR_INVALID_VALUE);
    player.Edit(&Diff::profile).gender = call.gender;
}

void UpdateNotifications(PlayerState& player, const UpdateNotificationsRpcParameters& call)
{
    RequireWithin(call.from, SecondsPerDay);
    RequireWithin(call.to, SecondsPerDay);
    NotificationsDiff& notifications = player.Edit(&Diff::notifications);
    notifications.isAllowed = call.isAllowed;
    notifications.from = call.from;
    notifications.to = call.to;
    // The map may be partial: kinds that the call does not name keep their setting.
    for (const AllowanceDiff& allowance : call.allowanceMap)
    {
        // Only kinds known to the game data get in, so a client cannot grow the map with ids of
        // its own.
        Require(player.GameData.Notifications.Contains(allowance.contentId), ERR_NOT_FOUND);
        FindOrAdd(notifications.allowanceMap, &AllowanceDiff::contentId, allowance) = allowance;
    }
}

// Tutorial

template <class Step>
Step& TutorialStep(OptionalList<Step>& steps, const std::string& code)
{
    // Shared by the hard and the soft steps, whose codes come from the client. The reference
    // returned points into the list, so use it before the list grows again.
    Require(!code.empty() && code.size() <= LongestTutorialStep, ERR_INVALID_VALUE);
    Step& step = FindOrAdd(steps, &Step::step, {code});
    // Checked after the step was found or added: a step that is already in a full list of 256
    // still passes, and only a 257th is refused.
    Require(steps->size() <= MostTutorialSteps, ERR_LIMIT_REACHED);
    return step;
}

void ReportTutorialProgress(PlayerState& player, const TutorialProgressRpcParameters& call)
{
    Require(call.progress >= 0, ERR_INVALID_VALUE);
    int& progress = TutorialStep(player.Edit(&Diff::tutorial).hardSteps, call.step).progress;
    // Progress never goes back: with 3 stored, a late or repeated report of 2 leaves 3.
    progress = std::max(progress, call.progress);
}

void CompleteTutorialHint(PlayerState& player, const TutorialSoftCompleteRpcParameters& call)
{
    TutorialStep(player.Edit(&Diff::tutorial).softSteps, call.step).complete = true;
}

// Social networks

std::string SecretOf(PlayerState& player, const SocialLinkParameters& call)
{
    // Link later looks the network up with `At` to find its reward, and counts on this check.
    Require(player.GameData.SocialNetworks.Contains(call.authCode), ERR_NOT_FOUND);
    // The token comes either as an object, of which the signature is taken, or as the bare text.
    const Json& token = call.authToken.IsObject() ? call.authToken["signature"] : call.authToken;
    Require(token.IsText() && !token.AsText().empty(), ERR_INVALID_VALUE);
    return PlayerStore::SocialSecret(call.authCode, call.authToken["playerID"], token.AsText());
}

/// The first link to a network pays. `linkedAuth` names also those that were linked once, so that the client knows.
void Link(PlayerState& player, const std::string& network, const std::string& secret)
{
    player.Transaction.Store().SetSocialLink(player.Transaction.UserId(), network, secret);
    FindOrAdd(player.Edit(&Diff::social).linkedAuth, &SocialDiff::LinkedAuth::type, {network});

    // The ledger decides about the reward, not the link itself. Whoever links, unlinks and links
    // again finds the network here and gets nothing the second time.
    std::vector<std::string>& rewarded = player.EditLedger().RewardedNetworks;
    if (std::ranges::count(rewarded, network) > 0)
        return;
    rewarded.push_back(network);
    player.Earn(player.GameData.UiSettings->HardMoneyCode, player.GameData.SocialNetworks.At(network).Reward);
}

/// Realms once struck an unlinked network from `linkedAuth`, and the client would promise its gems again.
void NameRewardedNetworks(PlayerState& player)
{
    for (const std::string& network : player.EditLedger().RewardedNetworks)
        FindOrAdd(player.Edit(&Diff::social).linkedAuth, &SocialDiff::LinkedAuth::type, {network});
}

void CreateSocialLink(PlayerState& player, const SocialLinkParameters& call)
{
    const std::string secret = SecretOf(player, call);
    const std::optional<Account> owner = player.Transaction.Store().FindBySocialLink(secret);
    // A secret that nobody holds passes, and so does one that this player holds already; linking
    // again is harmless because the reward is paid once.
    Require(!owner || owner->UserId == player.Transaction.UserId(), ERR_SOCIAL_LINK_ALREADY_USED);
    Link(player, call.authCode, secret);
}

void RemoveSocialLink(PlayerState& player, const SocialLinkParameters& call)
{
    PlayerStore& store = player.Transaction.Store();
    Require(store.SocialId(player.Transaction.UserId(), call.authCode).has_value(), ERR_NOT_FOUND);
    // Only the link in the store goes. `linkedAuth` and the ledger keep the network, since both
    // tell what has been rewarded.
    store.RemoveSocialLink(player.Transaction.UserId(), call.authCode);
}

Account OtherOwner(PlayerState& player, const std::string& secret)
{
    // Rebinding and restoring both need a link held by another account: one that nobody holds is
    // not found, and one of the player's own leaves nothing to do.
    const std::optional<Account> owner = player.Transaction.Store().FindBySocialLink(secret);
    Require(owner.has_value(), ERR_NOT_FOUND);
    Require(owner->UserId != player.Transaction.UserId(), ERR_ALREADY_DONE);
    return *owner;
}

void RebindSocialLink(PlayerState& player, const SocialLinkParameters& call)
{
    const std::string secret = SecretOf(player, call);
    // Called for its refusals alone; the account it returns is not needed here.
    OtherOwner(player, secret); // who loses it
    Link(player, call.authCode, secret);
}

void RestoreSocialLink(PlayerState& player, const SocialLinkParameters& call)
{
    // The opposite of rebinding: the link stays where it is, and this device moves to the account
    // that holds it. Without a device digest there is nothing to move.
    const Account owner = OtherOwner(player, SecretOf(player, call));
    Require(!player.Transaction.DeviceDigest().empty(), ERR_NOT_ALLOWED);
    player.Transaction.Store().MoveDevice(player.Transaction.DeviceDigest(), owner.UserId);
}
}

void AddProfileRules(RuleBook& rules)
{
    rules.OnNewPlayer(SetUpProfile);
    // Rules at sign-in must not refuse. This one and the next only add entries that are lacking,
    // so running them again changes nothing.
    rules.OnSignIn(AllowNewKindsOfNotification);
    rules.OnSignIn(NameRewardedNetworks);
    rules.Add(Calls::NickChange, ChangeNick);
    rules.Add(Calls::GenderChange, ChangeGender);
    rules.Add(Calls::UpdateBatch, UpdateNotifications);
    rules.Add(Calls::TutorialProgress, ReportTutorialProgress);
    rules.Add(Calls::TutorialComplete, CompleteTutorialHint);
    rules.Add(Calls::CreateSocialLink, CreateSocialLink);
    rules.Add(Calls::RemoveSocialLink, RemoveSocialLink);
    rules.Add(Calls::RebindSocialLink, RebindSocialLink);
    rules.Add(Calls::RestoreSocialLink, RestoreSocialLink);
}
}
