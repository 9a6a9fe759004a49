#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Whole files. Bytes travel as `std::string`. Callable from any thread.
namespace Engine::Files
{
/// None if the file is missing or unreadable.
std::optional<std::string> Read(const std::string& path);

/// Writes beside the file, flushes to the disk and renames: whenever the process dies, the file is the old or the new
/// one. Makes missing folders; only the user may read the result. Throws `std::system_error`.
void Write(const std::string& path, std::string_view bytes);
/// Like `Write`, but a file that is there stays, also one that another process makes at the same moment.
void WriteIfMissing(const std::string& path, std::string_view bytes);

bool Exists(const std::string& path);
/// Removes a file, or a folder with everything in it. A missing one is no error.
void Remove(const std::string& path);
void MakeFolder(const std::string& path);
/// All files below `folder`, relative to it and sorted; empty if there is no such folder.
std::vector<std::string> List(const std::string& folder);
}
