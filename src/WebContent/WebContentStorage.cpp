/*
 * Keeps content files by name, in a folder or in memory, and computes the hashes that they are
 * compared by. The folder storage turns each name into a path with GetPath before it touches the
 * disk; the embedded and downloaded storages differ only in the folder that they pass to it.
 * ReadHash reaches its storage through the interface alone.
 */
#include "WebContent/WebContentStorage.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Json.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/Digest.h"

#include <filesystem>

namespace Game
{
using namespace Engine;

bool FolderWebContentStorage::FileExists(std::string_view name) const
{
    return Files::Exists(GetPath(name));
}

std::optional<std::string> FolderWebContentStorage::LoadBytes(std::string_view name) const
{
    return Files::Read(GetPath(name));
}

void FolderWebContentStorage::Write(std::string_view name, std::string_view bytes) const
{
    // None never equals the bytes, so even an empty file is written where LoadBytes finds nothing.
    if (LoadBytes(name) == bytes)
        return;
    // It is only a cache, so a folder that is in the way may go; but never the cache itself or what lies above it.
    const std::filesystem::path path = GetPath(name);
    if (path.has_filename() && path.filename() != "." && path.filename() != ".." && std::filesystem::is_directory(path))
        Files::Remove(path);
    Files::Write(path, bytes);
}

std::string FolderWebContentStorage::GetPath(std::string_view name) const
{
    // Names come from servers and from their clients; none may lead out of the folder.
    const std::string_view withoutFolders = name.substr(name.rfind('/') + 1);
    // "a/B.Bin" becomes "b.bin" in the folder; a name without a slash is kept whole.
    return _folder + (_folder.ends_with('/') ? "" : "/") + Text::ToLower(withoutFolders);
}

EmbeddedWebContentStorage::EmbeddedWebContentStorage()
    : FolderWebContentStorage(WebContentConsts::EmbeddedContentFolderPath())
{
}

DownloadedWebContentStorage::DownloadedWebContentStorage()
    : FolderWebContentStorage(WebContentConsts::DownloadedContentFolderPath())
{
}

bool MemoryWebContentStorage::FileExists(std::string_view name) const
{
    return _files.contains(Text::ToLower(name));
}

std::optional<std::string> MemoryWebContentStorage::LoadBytes(std::string_view name) const
{
    const auto file = _files.find(Text::ToLower(name));
    return file == _files.end() ? std::nullopt : std::optional(file->second);
}

void MemoryWebContentStorage::Write(std::string_view name, std::string bytes)
{
    // Lower case makes names match in any letter case, as in the folder storage, but here folders
    // in a name stay part of the key.
    _files[Text::ToLower(name)] = std::move(bytes);
}

std::string WebContentConsts::EmbeddedContentFolderPath()
{
    return Paths::Program() + "/EmbeddedWebContent/";
}

std::string WebContentConsts::DownloadedContentFolderPath()
{
    return Paths::UserData() + "/DownloadedWebContent/";
}

std::string WebContentStorageUtils::CalcMd5(std::string_view bytes)
{
    std::vector<std::string> pairs;
    // The cast keeps a negative char from being widened with its sign: -1 gives FF. Bytes 0A and
    // FF become "0A-FF".
    for (const char byte : Digest::Md5(bytes))
        pairs.push_back(Format("{0:X2}", static_cast<uint8_t>(byte)));
    return Text::Join(pairs, "-");
}

std::optional<std::string> WebContentStorageUtils::ReadHash(const IWebContentStorage& storage)
{
    try
    {
        // A file that cannot be loaded is parsed as empty text; a JsonError from parsing or from
        // AsText ends as none, so callers need not catch it.
        return Json::Parse(storage.LoadBytes(WebContentConsts::HashFile).value_or("")).AsText();
    }
    catch (const JsonError&)
    {
        return std::nullopt;
    }
}
}
