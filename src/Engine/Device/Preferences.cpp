#include "Engine/Device/Preferences.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Json.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/DamagedFiles.h"
#include "Engine/Tasks/Waits.h"

#include <charconv>
#include <fcntl.h>
#include <map>
#include <mutex>
#include <sys/file.h>
#include <unistd.h>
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
    /// The keys that were set or removed here and that the disk has yet to learn of, each with its last change.
    std::map<std::string, int64_t, std::less<>> Unsaved;
    /// Of all changes since the process began, the last one here and the last one that the disk has.
    int64_t LastChange = 0;
    int64_t LastSaved = 0;
    bool HasLastSaveFailed = false;
    /// The latest save in the background, and the last change that it writes.
    Task<bool> Saving;
    int64_t LastChangeInSaving = 0;

    bool IsChanged() const { return LastChange > LastSaved; }
    void NoteChange()
    {
        static int64_t count = 0;
        LastChange = ++count;
    }
    void NoteChange(std::string_view key)
    {
        NoteChange();
        Unsaved.insert_or_assign(std::string(key), LastChange);
    }
};
constinit std::optional<Store> store;

/// As long as it lasts, no other game has one for this folder.
class FolderLock
{
public:
    explicit FolderLock(const std::string& folder) : _descriptor(open(folder.c_str(), O_RDONLY | O_CLOEXEC))
    {
        flock(_descriptor, LOCK_EX); // where that fails, only a second game could notice
    }
    ~FolderLock() { close(_descriptor); }
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int _descriptor;
};

/// What one save writes, on any thread.
class Snapshot
{
public:
    explicit Snapshot(const Store& changed)
        : _values(changed.Current), _unsaved(changed.Unsaved), _lastChange(changed.LastChange),
          _folder(Paths::UserData())
    {
    }

    int64_t LastChange() const { return _lastChange; }
    /// The reason if it fails.
    std::optional<std::string> TryWrite() const;

private:
    Values AmongThoseOfOtherGames() const;

    Values _values;
    std::map<std::string, int64_t, std::less<>> _unsaved;
    int64_t _lastChange;
    std::string _folder;
};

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
    Store loaded;
    if (std::optional<Values> spare = ReadFile(Paths::UserData() + FileNames[1]))
    {
        loaded.Current = std::move(*spare);
        loaded.NoteChange();
        return loaded;
    }
    for (const char* name : FileNames)
        if (const std::string path = Paths::UserData() + name; Files::Exists(path))
            LogSink::Guard([&] { DamagedFiles::SetAside(path); });
    return loaded;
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
    if (isNew || entry->second != value)
        store->NoteChange(key);
    entry->second = std::move(value);
}

/// A second game on this folder may have saved since, and what it has changed stays.
Values Snapshot::AmongThoseOfOtherGames() const
{
    std::optional<Values> stored = ReadFile(_folder + FileNames[0]);
    if (!stored)
        stored = ReadFile(_folder + FileNames[1]);
    if (!stored)
        return _values;
    for (const auto& [key, change] : _unsaved)
    {
        stored->erase(key);
        if (const auto entry = _values.find(key); entry != _values.end())
            stored->insert(*entry);
    }
    return std::move(*stored);
}

std::optional<std::string> Snapshot::TryWrite() const
{
    // One save may overtake another on its way here, and must not be undone by it.
    static std::mutex mutex;
    static int64_t newest = 0;
    const std::lock_guard lock(mutex);
    if (_lastChange <= newest)
        return std::nullopt;
    try
    {
        Files::MakeFolder(_folder);
        const FolderLock folder(_folder);
        Json json = Json::Object();
        for (const auto& [key, value] : AmongThoseOfOtherGames())
            json.Add(key, std::visit([](const auto& typed) { return ToJson(typed); }, value));
        for (const char* name : FileNames)
            Files::Write(_folder + name, json.ToIndentedText());
    }
    catch (const std::exception& error)
    {
        return error.what();
    }
    newest = _lastChange;
    return std::nullopt;
}

bool NoteSaved(int64_t lastChange, const std::optional<std::string>& failure)
{
    if (!failure)
    {
        store->LastSaved = std::max(store->LastSaved, lastChange);
        std::erase_if(store->Unsaved, [lastChange](const auto& entry) { return entry.second <= lastChange; });
    }
    else if (!store->HasLastSaveFailed)
        LogSink::Error(Format("The preferences could not be saved: {0}", *failure));
    store->HasLastSaveFailed = failure.has_value();
    return !failure;
}

Task<bool> WriteInBackground()
{
    const auto snapshot = std::make_shared<const Snapshot>(*store);
    store->LastChangeInSaving = snapshot->LastChange();
    const auto writing = RunInBackground([snapshot] { return snapshot->TryWrite(); });
    const std::optional<std::string> failure = co_await writing;
    co_return NoteSaved(snapshot->LastChange(), failure);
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
        store->NoteChange(key);
}

void Clear()
{
    for (const std::string& key : Keys())
        Remove(key);
}

bool Save()
{
    if (!store || !store->IsChanged())
        return true;
    const Snapshot snapshot(*store);
    return NoteSaved(snapshot.LastChange(), snapshot.TryWrite());
}

Task<bool> SaveInBackground()
{
    const int64_t wanted = store ? store->LastChange : 0;
    // On a slow disk changes come faster than it takes them. So there is one save at a time, and the next has them all.
    while (store && store->LastSaved < wanted)
    {
        if (store->Saving.IsDone())
            store->Saving = WriteInBackground();
        const bool isIncluded = store->LastChangeInSaving >= wanted;
        const Task<bool> saving = store->Saving;
        const bool isSaved = co_await saving;
        if (isIncluded && !isSaved)
            co_return false;
    }
    co_return true;
}
}
