#include "LocalRealm/Meta/CallTable.h"

namespace LocalRealm
{
using namespace Engine;

const CallTable::Rule* CallTable::Find(const std::string& name) const
{
    const auto found = _rules.find(name);
    return found == _rules.end() ? nullptr : &found->second;
}

void CallTable::SetUpNewPlayer(PlayerTransaction& player) const
{
    for (const Change& change : _newPlayerChanges)
        change(player);
}

void CallTable::SignIn(PlayerTransaction& player) const
{
    for (const Change& change : _signInChanges)
        change(player);
}

void CallTable::ReadParameters(std::string_view json, const ValueType& type, void* parameters)
{
    try
    {
        Records::Read(Json::Parse(json), type, parameters);
    }
    catch (const JsonError& error)
    {
        throw Refusal(Game::RefusalReason::ERR_INVALID_VALUE, error.what());
    }
}
}
