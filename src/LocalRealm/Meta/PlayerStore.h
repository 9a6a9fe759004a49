#pragma once

#include "Engine/Base/Json.h"
#include "LocalRealm/Meta/Database.h"

namespace LocalRealm
{
struct Account
{
    std::string UserId;
    std::string Username;
    bool IsBanned = false;
};

/// Who has signed in, and from where.
struct Caller
{
    std::string UserId;
    /// Empty after a sign-in by a social link.
    std::string DeviceDigest;
};

/// Accounts and their documents. A device id is its player's login, so only a keyed digest of it is kept.
class PlayerStore
{
public:
    PlayerStore(const std::string& path, bool isFresh);

    void Transact(const std::function<void()>& work) { _database.Transact(work); }
    void Safeguard() { _database.Safeguard(); }
    bool HaveOthersWritten() { return _database.HaveOthersWritten(); }

    /// Made once for each file, so that it still holds for a client that reconnects after a restart.
    const std::string& ServerKey() const { return _serverKey; }

    /// Stands for a device id or a social link's secret, and opens nothing.
    std::string DigestOf(std::string_view secret) const;

    std::optional<Account> FindByDevice(std::string_view deviceId);
    std::optional<Account> Find(std::string_view userId);
    Account Create(std::string_view deviceId);
    void Save(const Account& account);
    /// Whether another account has it; ASCII letters of either case count as the same.
    bool IsUsernameTaken(std::string_view username, std::string_view exceptUserId);

    // A social link's secret opens its account as a device id does, so it too is kept only as a digest.

    /// The realm cannot ask a network whose proof this is, so the whole proof counts as a password: only who shows the
    /// same one again is the same person. A player id by itself, which not every network has, would let anyone in.
    static std::string SocialSecret(std::string_view network, const Engine::Json& playerId, std::string_view token);
    std::optional<Account> FindBySocialLink(std::string_view secret);
    /// Stands for the player's id with that network; none without a link.
    std::optional<std::string> SocialId(std::string_view userId, std::string_view network);
    /// An account has one link for each network, and a secret belongs to one account.
    void SetSocialLink(std::string_view userId, std::string_view network, std::string_view secret);
    void RemoveSocialLink(std::string_view userId, std::string_view network);
    /// That device signs in to this account from now on; all others stay with theirs.
    void MoveDevice(std::string_view deviceDigest, std::string_view toUserId);

    std::optional<std::string> Read(std::string_view userId, std::string_view collection, std::string_view key);
    void Write(std::string_view userId, std::string_view collection, std::string_view key, std::string_view value);
    void Erase(std::string_view userId, std::string_view collection, std::string_view key);
    std::vector<std::string> Keys(std::string_view userId, std::string_view collection);

    // The outcomes of a player's calls, for a client that sends them again.

    std::optional<std::string> FindCall(std::string_view userId, std::string_view fingerprint);
    /// Keeps what came of a call, until another call of that player takes the same `place`.
    void RememberCall(std::string_view userId, std::string_view place, std::string_view fingerprint,
                      std::string_view outcome);

private:
    void CreateTables();
    std::string RandomSetting(std::string_view name);

    Database _database;
    std::string _serverKey;
    std::string _deviceSalt;
};
}
