/*
 * Keeps accounts, documents, social links, moved devices and the outcomes of recent calls in
 * SQLite tables. Device ids and social secrets are stored only as digests, keyed with a salt that
 * the constructor loads, so lookups digest their input first and compare. Apart from the
 * constructor, the methods open no transaction; a caller whose steps belong together wraps them in
 * `Transact`, as the sign-in does.
 */
#include "LocalRealm/Meta/PlayerStore.h"

#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/SecureRandom.h"

namespace LocalRealm
{
using namespace Engine;

namespace
{
// Keeps "no row" apart from a row with empty text.
std::optional<std::string> FirstColumn(const std::optional<Database::Row>& row)
{
    return row ? std::optional(row->at(0)) : std::nullopt;
}

// Columns are read by position, so a query must select user_id, username and is_banned in this
// order.
std::optional<Account> ToAccount(const std::optional<Database::Row>& row)
{
    if (!row)
        return std::nullopt;
    return Account{.UserId = row->at(0), .Username = row->at(1), .IsBanned = row->at(2) == "1"};
}
}

// `isFresh` empties the player tables but leaves `settings`, so the server key and the salt stay
// the same and clients that hold the key can still sign in. One transaction covers it, so a
// failure can't leave half of the tables emptied.
PlayerStore::PlayerStore(const std::string& path, bool isFresh) : _database(path)
{
    Transact([&] {
        CreateTables();
        if (isFresh)
        {
            _database.Run("DELETE FROM documents");
            _database.Run("DELETE FROM accounts");
            _database.Run("DELETE FROM social_links");
            _database.Run("DELETE FROM moved_devices");
            _database.Run("DELETE FROM recent_calls");
        }
        _serverKey = RandomSetting("server_key");
        _deviceSalt = RandomSetting("device_salt");
    });
}

// Runs at each start and skips what exists, so a column changed here doesn't reach a database made
// earlier.
void PlayerStore::CreateTables()
{
    _database.Run("CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT NOT NULL)");
    // The unique digest lets a device own one account at most.
    _database.Run("CREATE TABLE IF NOT EXISTS accounts (user_id TEXT PRIMARY KEY, username TEXT NOT NULL, "
                  "is_banned INTEGER NOT NULL DEFAULT 0, device_digest TEXT NOT NULL UNIQUE)");
    // Rows are stored in the order of the primary key, which suits the stepwise search in `Keys`.
    _database.Run("CREATE TABLE IF NOT EXISTS documents (user_id TEXT, collection TEXT, key TEXT, "
                  "value TEXT NOT NULL, PRIMARY KEY (user_id, collection, key)) WITHOUT ROWID");
    // Holds two rules: a player has one link per network, and a secret belongs to one player.
    _database.Run("CREATE TABLE IF NOT EXISTS social_links (user_id TEXT, network TEXT, "
                  "secret_digest TEXT NOT NULL UNIQUE, PRIMARY KEY (user_id, network))");
    _database.Run("CREATE TABLE IF NOT EXISTS moved_devices (device_digest TEXT PRIMARY KEY, user_id TEXT NOT NULL)");
    // One row per player and place, so a later call at the same place pushes out the earlier one.
    _database.Run("CREATE TABLE IF NOT EXISTS recent_calls (user_id TEXT, place TEXT, fingerprint TEXT NOT NULL, "
                  "outcome TEXT NOT NULL, PRIMARY KEY (user_id, place))");
    // `FindCall` searches by fingerprint, which the primary key doesn't cover.
    _database.Run("CREATE INDEX IF NOT EXISTS recent_calls_by_fingerprint ON recent_calls (user_id, fingerprint)");
}

// Offers a new random value each time, but the insert is ignored if the name exists, so the first
// value lasts. Its 16 bytes become 32 hex characters. The row is certain to exist by the time of
// the select.
std::string PlayerStore::RandomSetting(std::string_view name)
{
    constexpr size_t Size = 16;
    _database.Run("INSERT OR IGNORE INTO settings VALUES (?, ?)", {name, Encoding::ToHex(SecureRandom::Bytes(Size))});
    return _database.Run("SELECT value FROM settings WHERE name = ?", {name}).value().at(0);
}

// Gives 64 hex characters. With another salt, no stored device or link would be found any more.
std::string PlayerStore::DigestOf(std::string_view secret) const
{
    return Encoding::ToHex(Digest::HmacSha256(_deviceSalt, secret));
}

// A move wins over the device's own account, whose row keeps the digest. If a device made A and
// was moved to B, both tables know it and the answer is B. There is no way back to A if B is
// missing.
std::optional<Account> PlayerStore::FindByDevice(std::string_view deviceId)
{
    const std::string digest = DigestOf(deviceId);
    if (const auto moved = _database.Run("SELECT user_id FROM moved_devices WHERE device_digest = ?", {digest}))
        return Find(moved->at(0));
    return ToAccount(
        _database.Run("SELECT user_id, username, is_banned FROM accounts WHERE device_digest = ?", {digest}));
}

std::optional<Account> PlayerStore::Find(std::string_view userId)
{
    return ToAccount(_database.Run("SELECT user_id, username, is_banned FROM accounts WHERE user_id = ?", {userId}));
}

Account PlayerStore::Create(std::string_view deviceId)
{
    Account account{.UserId = SecureRandom::Guid()};
    // The count is only a first guess: with 4 accounts it tries Rider5, and if that is taken,
    // Rider6.
    int number = std::stoi(_database.Run("SELECT COUNT(*) FROM accounts").value().at(0));
    do // a player may have chosen such a name
        account.Username = "Rider" + std::to_string(++number);
    while (IsUsernameTaken(account.Username, account.UserId));
    _database.Run("INSERT INTO accounts (user_id, username, device_digest) VALUES (?, ?, ?)",
                  {account.UserId, account.Username, DigestOf(deviceId)});
    return account;
}

// Writes the name and the ban only; the device digest stays. An unknown id changes no row and
// raises no error.
void PlayerStore::Save(const Account& account)
{
    _database.Run("UPDATE accounts SET username = ?, is_banned = ? WHERE user_id = ?",
                  {account.Username, account.IsBanned ? "1" : "0", account.UserId});
}

// SQLite's NOCASE folds ASCII letters only, so "rider5" collides with "Rider5" but "é" and "É"
// differ. Leaving out the player's own row lets them change the case of their name.
bool PlayerStore::IsUsernameTaken(std::string_view username, std::string_view exceptUserId)
{
    return _database
        .Run("SELECT 1 FROM accounts WHERE username = ? COLLATE NOCASE AND user_id != ?", {username, exceptUserId})
        .has_value();
}

// A JSON list keeps the parts distinct, where "ab" + "c" and "a" + "bc" would join to the same
// text. Digests of this text are stored, so changing its form breaks existing links.
std::string PlayerStore::SocialSecret(std::string_view network, const Json& playerId, std::string_view token)
{
    return Json::List({network, playerId, token}).ToText();
}

std::optional<Account> PlayerStore::FindBySocialLink(std::string_view secret)
{
    const auto link = _database.Run("SELECT user_id FROM social_links WHERE secret_digest = ?", {DigestOf(secret)});
    return link ? Find(link->at(0)) : std::nullopt;
}

// Gives the stored digest, from which the secret can't be read back.
std::optional<std::string> PlayerStore::SocialId(std::string_view userId, std::string_view network)
{
    return FirstColumn(
        _database.Run("SELECT secret_digest FROM social_links WHERE user_id = ? AND network = ?", {userId, network}));
}

// REPLACE removes each row that conflicts: the player's former link to this network, and also
// another player's link with the same secret, which thereby changes hands.
void PlayerStore::SetSocialLink(std::string_view userId, std::string_view network, std::string_view secret)
{
    _database.Run("INSERT OR REPLACE INTO social_links VALUES (?, ?, ?)", {userId, network, DigestOf(secret)});
}

void PlayerStore::RemoveSocialLink(std::string_view userId, std::string_view network)
{
    _database.Run("DELETE FROM social_links WHERE user_id = ? AND network = ?", {userId, network});
}

// Takes a digest, unlike `FindByDevice`, which takes the plain id. A later move replaces an
// earlier one.
void PlayerStore::MoveDevice(std::string_view deviceDigest, std::string_view toUserId)
{
    _database.Run("INSERT OR REPLACE INTO moved_devices VALUES (?, ?)", {deviceDigest, toUserId});
}

std::optional<std::string> PlayerStore::Read(std::string_view userId, std::string_view collection, std::string_view key)
{
    return FirstColumn(_database.Run("SELECT value FROM documents WHERE user_id = ? AND collection = ? AND key = ?",
                                     {userId, collection, key}));
}

// Replaces the whole text of an existing document; nothing is merged.
void PlayerStore::Write(std::string_view userId, std::string_view collection, std::string_view key,
                        std::string_view value)
{
    // A value that stays the same needs no disk, so a full one does not keep a player from signing in.
    _database.Run("INSERT INTO documents VALUES (?, ?, ?, ?) "
                  "ON CONFLICT DO UPDATE SET value = excluded.value WHERE value != excluded.value",
                  {userId, collection, key, value});
}

void PlayerStore::Erase(std::string_view userId, std::string_view collection, std::string_view key)
{
    _database.Run("DELETE FROM documents WHERE user_id = ? AND collection = ? AND key = ?", {userId, collection, key});
}

// Fetches one key per query, each the next above the last, so the sorting is essential: without it
// keys could be skipped. Two keys, "a" and "b", take three queries, the last finding none.
std::vector<std::string> PlayerStore::Keys(std::string_view userId, std::string_view collection)
{
    std::vector<std::string> keys;
    while (const auto next = _database.Run("SELECT key FROM documents WHERE user_id = ? AND collection = ? AND key > ? "
                                           "ORDER BY key LIMIT 1",
                                           {userId, collection, keys.empty() ? "" : keys.back()}))
        keys.push_back(next->at(0));
    return keys;
}

// Gives nothing once another call has taken the same place, so a repeat is recognised only until
// then.
std::optional<std::string> PlayerStore::FindCall(std::string_view userId, std::string_view fingerprint)
{
    return FirstColumn(
        _database.Run("SELECT outcome FROM recent_calls WHERE user_id = ? AND fingerprint = ?", {userId, fingerprint}));
}

// The number of rows for a player is bounded by the number of different places used.
void PlayerStore::RememberCall(std::string_view userId, std::string_view place, std::string_view fingerprint,
                               std::string_view outcome)
{
    _database.Run("INSERT OR REPLACE INTO recent_calls VALUES (?, ?, ?, ?)", {userId, place, fingerprint, outcome});
}
}
