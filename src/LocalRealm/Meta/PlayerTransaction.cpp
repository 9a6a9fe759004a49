/*
 * Reads and writes one player's documents while a rule runs, and gathers what the client must be
 * told. Sections of the player's state pass through ReadJson and WriteJson, wrapped in a
 * StoredSection, and each such write also enters the diff. WritePrivate stores bare JSON and
 * leaves the diff alone. Both kinds of write go through WriteDocument, which refuses a document
 * that is too large.
 */
#include "LocalRealm/Meta/PlayerTransaction.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Shared/User/Diff.h"

namespace LocalRealm
{
using namespace Engine;
using Game::StoredSection;

namespace
{
constexpr std::string_view PrivateCollection = "realm";
/// In bytes; several times what the most diligent player's largest document holds.
constexpr size_t MaxDocumentSize = 512 << 10;
}

PlayerTransaction::PlayerTransaction(PlayerStore& store, Account account, int64_t now, std::string deviceDigest)
    : _store(store), _account(std::move(account)), _now(now), _deviceDigest(std::move(deviceDigest))
{
}

void PlayerTransaction::SetUsername(std::string name)
{
    _account.Username = std::move(name);
    _store.Save(_account);
}

Json PlayerTransaction::ReadJson(std::string_view key) const
{
    const std::optional<std::string> value = _store.Read(UserId(), Game::UserModelsCollection, key);
    // The wrapper's `data` is itself JSON text, so the section is parsed in a second step.
    return value ? Json::Parse(Records::FromText<StoredSection>(*value).data) : Json();
}

void PlayerTransaction::WriteJson(std::string_view key, Json section, std::string_view diffKey)
{
    if (diffKey.empty())
        diffKey = key;
    // Turned into text before the section is moved into the diff, as a moved-from value could not
    // be stored.
    WriteDocument(Game::UserModelsCollection, key, Records::ToText(StoredSection{section.ToText()}));
    AddToDiff(diffKey, std::move(section));
}

Json PlayerTransaction::ReadPrivate(std::string_view key) const
{
    const std::optional<std::string> value = _store.Read(UserId(), PrivateCollection, key);
    return value ? Json::Parse(*value) : Json();
}

Json PlayerTransaction::ReadNote(std::string_view key, Json first) const
{
    try
    {
        Json note = ReadPrivate(key);
        if (note.IsNull())
            return first;
        if (note.GetKind() == first.GetKind())
            return note;
        // Caught below, so a note of the wrong kind is logged and replaced just like one that does
        // not parse.
        throw note.Unexpected(first.IsList() ? "a list" : "an object");
    }
    catch (const JsonError& error)
    {
        LogSink::Error(Format("The note \"{0}\" of {1} is damaged, and begins anew: {2}", key, UserId(), error.what()));
        return first.IsList() ? Json::List() : Json::Object();
    }
}

void PlayerTransaction::WritePrivate(std::string_view key, const Json& value)
{
    WriteDocument(PrivateCollection, key, value.ToText());
}

/// One that is too large already may stay so, or its player could not sign in.
void PlayerTransaction::WriteDocument(std::string_view collection, std::string_view key, const std::string& text)
{
    // The limit is 524288 bytes. A stored document of 600000 may be replaced by one of 600000, but
    // not of 600001; a missing one counts as 0.
    if (text.size() > MaxDocumentSize && text.size() > _store.Read(UserId(), collection, key).value_or("").size())
        throw Refusal(Game::RefusalReason::ERR_LIMIT_REACHED);
    _store.Write(UserId(), collection, key, text);
}

void PlayerTransaction::AddToDiff(std::string_view diffKey, Json section)
{
    _diff.Set(diffKey, std::move(section));
}
}
