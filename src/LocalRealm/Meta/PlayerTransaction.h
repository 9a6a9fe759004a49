#pragma once

#include "Engine/Base/Records.h"
#include "LocalRealm/Meta/PlayerStore.h"
#include "Shared/User/RefusalReason.h"

namespace LocalRealm
{
/// Thrown by a rule: the client gets the reason as the reply's error, and nothing the rule wrote is kept.
class Refusal : public std::runtime_error
{
public:
    /// A `detail` is for the developer of a client that sent nonsense.
    explicit Refusal(Game::RefusalReason reason, const std::string& detail = {})
        : runtime_error(Engine::EnumText(reason) + (detail.empty() ? "" : ": " + detail))
    {
    }
};

/// One player's documents while a rule runs. All of its changes are kept, or none.
class PlayerTransaction
{
public:
    PlayerTransaction(PlayerStore& store, Account account, int64_t now, std::string deviceDigest = {});

    const std::string& UserId() const { return _account.UserId; }
    /// The name that the player's next session carries.
    const std::string& Username() const { return _account.Username; }
    void SetUsername(std::string name);
    /// A digest of the id of the device whose call this is; empty if it is no device's.
    const std::string& DeviceDigest() const { return _deviceDigest; }
    /// Unix seconds; the same throughout the transaction.
    int64_t Now() const { return _now; }

    /// Used by rules that concern other accounts as well; they are in the same transaction.
    PlayerStore& Store() const { return _store; }

    /// A section of the player's state; a default record if there is no such document.
    template <class Section>
    Section Read(std::string_view key) const
    {
        return Engine::Records::FromJson<Section>(ReadJson(key));
    }

    /// Stores a whole section and sends it in the diff, under `diffKey` if that is given.
    template <class Section>
    void Write(std::string_view key, const Section& section, std::string_view diffKey = {})
    {
        WriteJson(key, Engine::Records::ToJson(section, {.SkipNone = true}), diffKey);
    }

    /// Null if there is no such document.
    Engine::Json ReadJson(std::string_view key) const;
    void WriteJson(std::string_view key, Engine::Json section, std::string_view diffKey = {});

    // What the server remembers about a player for itself; no client can read it.
    Engine::Json ReadPrivate(std::string_view key) const;
    /// One that the player can do without, as a list or an object. It is `first` if there is none yet, and empty if it
    /// is damaged.
    Engine::Json ReadNote(std::string_view key, Engine::Json first) const;
    void WritePrivate(std::string_view key, const Engine::Json& value);

    /// Sends a section without storing it.
    void AddToDiff(std::string_view diffKey, Engine::Json section);
    void SetCustomData(Engine::Json customData) { _customData = std::move(customData); }
    /// The diff of this call follows its reply as a notification, instead of standing in it.
    void DeliverByNotification() { _isDeliveredByNotification = true; }

    const Engine::Json& Diff() const { return _diff; }
    const Engine::Json& CustomData() const { return _customData; }
    bool IsDeliveredByNotification() const { return _isDeliveredByNotification; }

private:
    void WriteDocument(std::string_view collection, std::string_view key, const std::string& text);

    PlayerStore& _store;
    Account _account;
    int64_t _now;
    std::string _deviceDigest;
    Engine::Json _diff = Engine::Json::Object();
    Engine::Json _customData;
    bool _isDeliveredByNotification = false;
};
}
