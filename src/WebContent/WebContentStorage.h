#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Game
{
/// A place that holds content files. Names are taken in any letter case. Callable from any thread.
class IWebContentStorage
{
public:
    virtual ~IWebContentStorage() = default;

    virtual bool FileExists(std::string_view name) const = 0;
    /// None if the file is missing or unreadable.
    virtual std::optional<std::string> LoadBytes(std::string_view name) const = 0;
};

/// For each content key, the storage that holds the current copy of its file.
using ContentSources = std::map<std::string, std::shared_ptr<const IWebContentStorage>, std::less<>>;

class FolderWebContentStorage : public IWebContentStorage
{
public:
    explicit FolderWebContentStorage(std::string folder) : _folder(std::move(folder)) {}

    bool FileExists(std::string_view name) const override;
    std::optional<std::string> LoadBytes(std::string_view name) const override;
    /// Whenever the process dies, the file is the old or the new one. One that holds these bytes already is left
    /// alone, so a start without news neither waits for the disk nor needs room on it. Throws `std::system_error`.
    void Write(std::string_view name, std::string_view bytes) const;

private:
    std::string GetPath(std::string_view name) const;

    std::string _folder;
};

/// The set that the build packs beside the programs.
class EmbeddedWebContentStorage : public FolderWebContentStorage
{
public:
    EmbeddedWebContentStorage();
};

/// The download cache among the user's files.
class DownloadedWebContentStorage : public FolderWebContentStorage
{
public:
    DownloadedWebContentStorage();
};

class MemoryWebContentStorage : public IWebContentStorage
{
public:
    bool FileExists(std::string_view name) const override;
    std::optional<std::string> LoadBytes(std::string_view name) const override;
    void Write(std::string_view name, std::string bytes);

private:
    std::map<std::string, std::string> _files;
};

namespace WebContentConsts
{
constexpr std::string_view CatalogFile = "catalog.bytes";
/// Holds the hash of a whole set as one JSON string. It is written last.
constexpr std::string_view HashFile = "catalogHash.bytes";

std::string EmbeddedContentFolderPath();
/// Ends with a slash.
std::string DownloadedContentFolderPath();
}

namespace WebContentStorageUtils
{
/// The digest as catalogs hold it: "90-01-50-...".
std::string CalcMd5(std::string_view bytes);
/// The hash of the set in a storage; none if its file is missing or unreadable.
std::optional<std::string> ReadHash(const IWebContentStorage& storage);
}
}
