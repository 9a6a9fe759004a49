#include "Runtime/SavableValue.h"

#include "Engine/Base/Format.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Encoding.h"
#include "Runtime/Log.h"
#include "Runtime/ObjectStream.h"

namespace Game
{
SavedEntry::SavedEntry(std::string preferenceKey, const ValueType& type)
    : _preferenceKey(std::move(preferenceKey)), _type(type)
{
    if (_preferenceKey.empty())
        throw std::invalid_argument("A saved value was given an empty key");
}

void SavedEntry::LoadFromPrefs(void* value) const
{
    if (!Preferences::Has(_preferenceKey))
        return SaveToPrefs(value);
    try
    {
        const std::optional<std::string> bytes = Encoding::FromBase64(Preferences::GetString(_preferenceKey));
        if (!bytes)
            throw std::runtime_error("expected Base64 text");
        ObjectStream::Read(*bytes, _type, value);
    }
    catch (const std::runtime_error& error)
    {
        Log::Error(
            Format("The saved value '{0}' cannot be read, so its default is used: {1}", _preferenceKey, error.what()));
    }
}

void SavedEntry::SaveToPrefs(const void* value) const
{
    Preferences::SetString(_preferenceKey, Encoding::ToBase64(ObjectStream::Write(_type, value)));
}
}
