#pragma once

#include <initializer_list>
#include <string>
#include <vector>

/// A file that cannot be read is renamed and never written over: someone may yet mend it.
namespace Engine::DamagedFiles
{
/// Renames what is there of `path` with each ending, and gives the new path. Throws `std::system_error`.
std::string SetAside(const std::string& path, std::initializer_list<const char*> endings = {""});
/// Those in the user's folder, sorted. Those below it count for nothing, as a player may choose a folder full of
/// others.
std::vector<std::string> Names();
}
