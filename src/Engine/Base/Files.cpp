#include "Engine/Base/Files.h"

#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <unistd.h>

namespace fs = std::filesystem;

namespace Engine::Files
{
namespace
{
using File = std::unique_ptr<FILE, int (*)(FILE*)>;

/// Writes a file beside `path`, which `rename` then gives its name.
void Publish(const std::string& path, std::string_view bytes, const std::function<bool(const std::string&)>& rename)
{
    MakeFolder(fs::absolute(path).parent_path());
    std::string beside = path + ".XXXXXX";
    const int descriptor = mkstemp(beside.data());
    if (descriptor < 0)
        throw std::system_error(errno, std::generic_category(), "Cannot write " + path);
    const File file(fdopen(descriptor, "wb"), std::fclose);
    const bool written = file && (bytes.empty() || std::fwrite(bytes.data(), bytes.size(), 1, file.get()) == 1) &&
                         std::fflush(file.get()) == 0 && fsync(descriptor) == 0 && rename(beside);
    if (written)
        return;
    const int reason = errno;
    unlink(beside.c_str());
    throw std::system_error(reason, std::generic_category(), "Cannot write " + path);
}
}

std::optional<std::string> Read(const std::string& path)
{
    const File file(std::fopen(path.c_str(), "rb"), std::fclose);
    if (!file)
        return std::nullopt;
    std::string bytes;
    char block[65536];
    while (const size_t count = std::fread(block, 1, sizeof block, file.get()))
        bytes.append(block, count);
    if (std::ferror(file.get()))
        return std::nullopt;
    return bytes;
}

void Write(const std::string& path, std::string_view bytes)
{
    Publish(path, bytes, [&](const std::string& beside) { return std::rename(beside.c_str(), path.c_str()) == 0; });
}

void WriteIfMissing(const std::string& path, std::string_view bytes)
{
    if (Exists(path))
        return;
    Publish(path, bytes, [&](const std::string& beside) {
        if (renameat2(AT_FDCWD, beside.c_str(), AT_FDCWD, path.c_str(), RENAME_NOREPLACE) == 0)
            return true;
        // Some file systems know only the other way to take a name that is free.
        const bool isThere = errno == EEXIST || link(beside.c_str(), path.c_str()) == 0 || errno == EEXIST;
        return isThere && unlink(beside.c_str()) == 0;
    });
}

bool Exists(const std::string& path)
{
    return access(path.c_str(), F_OK) == 0;
}

void Remove(const std::string& path)
{
    fs::remove_all(path);
}

void MakeFolder(const std::string& path)
{
    fs::create_directories(path);
}

std::vector<std::string> List(const std::string& folder)
{
    std::vector<std::string> files;
    std::error_code missing;
    for (const auto& entry : fs::recursive_directory_iterator(folder, missing))
        if (entry.is_regular_file())
            files.push_back(entry.path().lexically_relative(folder));
    std::sort(files.begin(), files.end());
    return files;
}
}
