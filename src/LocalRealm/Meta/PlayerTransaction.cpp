#include "LocalRealm/Meta/PlayerTransaction.h"

#include "Shared/User/Diff.h"

namespace LocalRealm
{
using namespace Engine;
using Game::StoredSection;

namespace
{
constexpr std::string_view PrivateCollection = "realm";
}

PlayerTransaction::PlayerTransaction(PlayerStore& store, Account account, int64_t now)
    : _store(store), _account(std::move(account)), _now(now)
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
    return value ? Json::Parse(Records::FromText<StoredSection>(*value).data) : Json();
}

void PlayerTransaction::WriteJson(std::string_view key, Json section, std::string_view diffKey)
{
    _store.Write(UserId(), Game::UserModelsCollection, key, Records::ToText(StoredSection{section.ToText()}));
    AddToDiff(diffKey.empty() ? key : diffKey, std::move(section));
}

Json PlayerTransaction::ReadPrivate(std::string_view key) const
{
    const std::optional<std::string> value = _store.Read(UserId(), PrivateCollection, key);
    return value ? Json::Parse(*value) : Json();
}

void PlayerTransaction::WritePrivate(std::string_view key, const Json& value)
{
    _store.Write(UserId(), PrivateCollection, key, value.ToText());
}

void PlayerTransaction::AddToDiff(std::string_view diffKey, Json section)
{
    _diff.Set(diffKey, std::move(section));
}
}
