#include "Engine/Base/Preferences.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Json.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"

#include <charconv>
#include <map>
#include <utility>
#include <variant>

namespace Engine::Preferences
{
namespace
{
/// The second holds the same values, for when something other than this program has damaged the first.
constexpr const char* FileNames[] = {"/preferences.json", "/preferences.spare.json"};

using Value = std::variant<int, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

struct Store
{
    Values Current;
    bool IsChanged = false;
    bool HasLastSaveFailed = false;
};
constinit std::optional<Store> store;

// JSON cannot tell 1.0 from 1, nor hold infinities or text that is not UTF-8, so each value names its type.

Json ToJson(int number)
{
    return Json::Object({{"Int", number}});
}
Json ToJson(float number)
{
    return Json::Object({{"Float", Format("{0}", number)}});
}

Json ToJson(const std::string& text)
{
    if (Text::Encode(Text::Decode(text)) == text)
        return Json::Object({{"Text", text}});
    Json bytes = Json::List();
    for (const char byte : text)
        bytes.Add(static_cast<uint8_t>(byte));
    return Json::Object({{"Bytes", bytes}});
}

Value FromJson(const Json& entry)
{
    if (const Json* number = entry.Find("Int"))
        return static_cast<int>(number->AsInteger());
    if (const Json* text = entry.Find("Text"))
        return text->AsText();
    if (const Json* text = entry.Find("Float"))
    {
        float number = 0;
        std::from_chars(text->AsText().data(), text->AsText().data() + text->AsText().size(), number);
        return number;
    }
    std::string bytes;
    for (const Json& byte : entry["Bytes"].Items())
        bytes += static_cast<char>(byte.AsInteger());
    return bytes;
}

std::optional<Values> ReadFile(const std::string& path)
{
    const std::optional<std::string> text = Files::Read(path);
    if (!text)
        return std::nullopt;
    try
    {
        const Json json = Json::Parse(*text);
        Values values;
        for (const Json& entry : json.Members())
            values[entry.Name()] = FromJson(entry);
        return values;
    }
    catch (const JsonError& error)
    {
        LogSink::Warning(Format("{0} is damaged: {1}", path, error.what()));
        return std::nullopt;
    }
}

Store Load()
{
    if (std::optional<Values> values = ReadFile(Paths::UserData() + FileNames[0]))
        return {std::move(*values)};
    if (std::optional<Values> spare = ReadFile(Paths::UserData() + FileNames[1]))
        return {std::move(*spare), true};
    return {};
}

Store& Loaded()
{
    static const LoopHook forget(Phase::EndSystems, [] { store.reset(); });
    if (!store)
        store = Load();
    return *store;
}

template <class T>
T Get(std::string_view key, T fallback)
{
    const Values& values = Loaded().Current;
    const auto entry = values.find(key);
    const T* value = entry == values.end() ? nullptr : std::get_if<T>(&entry->second);
    return value ? *value : fallback;
}

void Set(std::string_view key, Value value)
{
    const auto [entry, isNew] = Loaded().Current.try_emplace(std::string(key));
    store->IsChanged |= isNew || entry->second != value;
    entry->second = std::move(value);
}
}

int GetInt(std::string_view key, int fallback)
{
    return Get(key, fallback);
}
float GetFloat(std::string_view key, float fallback)
{
    return Get(key, fallback);
}
std::string GetString(std::string_view key, std::string_view fallback)
{
    return Get(key, std::string(fallback));
}
void SetInt(std::string_view key, int value)
{
    Set(key, value);
}
void SetFloat(std::string_view key, float value)
{
    Set(key, value);
}
void SetString(std::string_view key, std::string_view value)
{
    Set(key, std::string(value));
}
bool Has(std::string_view key)
{
    return Loaded().Current.contains(key);
}

std::vector<std::string> Keys()
{
    std::vector<std::string> keys;
    for (const auto& [key, value] : Loaded().Current)
        keys.push_back(key);
    return keys;
}

void Remove(std::string_view key)
{
    if (Loaded().Current.erase(std::string(key)) > 0)
        store->IsChanged = true;
}

void Clear()
{
    Loaded() = {.IsChanged = true};
}

bool Save()
{
    if (!store || !store->IsChanged)
        return true;

    Json json = Json::Object();
    for (const auto& [key, value] : store->Current)
        json.Add(key, std::visit([](const auto& typed) { return ToJson(typed); }, value));
    const std::string text = json.ToIndentedText();
    try
    {
        for (const char* name : FileNames)
            Files::Write(Paths::UserData() + name, text);
    }
    catch (const std::exception& error)
    {
        if (!std::exchange(store->HasLastSaveFailed, true))
            LogSink::Error(Format("The preferences could not be saved: {0}", error.what()));
        return false;
    }
    store->IsChanged = false;
    store->HasLastSaveFailed = false;
    return true;
}
}
