/*
 * Reads, lists and replaces whole files. Write and WriteIfMissing both go through Publish, which
 * fills a new file in the target's folder and moves it to its final name only once the bytes are
 * on disk. Readers of the path thus see the old content or the complete new one. The two differ
 * only in the last step: one replaces, the other leaves an existing file alone.
 */
#include "Engine/Base/Files.h"

#include <atomic>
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

/// A new file in the folder of `path`. As long as it has no name, a process that dies leaves nothing of it.
class NewFile
{
public:
    explicit NewFile(const std::string& path) : _path(path)
    {
        // Made absolute because a bare file name has no parent path. The new file must be in the
        // same folder, since a rename cannot cross file systems.
        const std::string folder = fs::absolute(path).parent_path();
        MakeFolder(folder);
        _descriptor = open(folder.c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
        if (_descriptor >= 0)
            return;
        // Some file systems know no file without a name.
        _name = path + ".XXXXXX";
        _descriptor = mkstemp(_name.data());
    }

    int Descriptor() const { return _descriptor; }
    const std::string& Name() const { return _name; }
    // Does nothing if mkstemp has already given a name. Otherwise process id and counter make a
    // candidate, and one that is taken leads to the next number.
    bool TakeName()
    {
        static std::atomic<int> count;
        const std::string file = "/proc/self/fd/" + std::to_string(_descriptor);
        while (_name.empty())
        {
            const std::string free = _path + "." + std::to_string(getpid()) + "-" + std::to_string(++count);
            // Following the link in /proc reaches the open file itself, which has no path of its
            // own.
            if (linkat(AT_FDCWD, file.c_str(), AT_FDCWD, free.c_str(), AT_SYMLINK_FOLLOW) == 0)
                _name = free;
            else if (errno != EEXIST)
                return false;
        }
        return true;
    }

private:
    std::string _path;
    std::string _name;
    int _descriptor = -1;
};

/// Writes a file beside `path`, which `rename` then gives its name.
void Publish(const std::string& path, std::string_view bytes, const std::function<bool(const std::string&)>& rename)
{
    NewFile beside(path);
    if (beside.Descriptor() < 0)
        throw std::system_error(errno, std::generic_category(), "Cannot write " + path);
    const File file(fdopen(beside.Descriptor(), "wb"), std::fclose);
    // The order matters: fflush hands the buffer to the system, fsync puts it on disk, and only
    // then does the file get a name and replace the target. The first failure stops the chain and
    // leaves its errno.
    const bool written = file && (bytes.empty() || std::fwrite(bytes.data(), bytes.size(), 1, file.get()) == 1) &&
                         std::fflush(file.get()) == 0 && fsync(beside.Descriptor()) == 0 && beside.TakeName() &&
                         rename(beside.Name());
    if (written)
        return;
    // Saved first, as unlink may change errno.
    const int reason = errno;
    unlink(beside.Name().c_str());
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
    // fread returns 0 both at the end and on an error; a partial read must not pass for the whole
    // file.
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
    // Only saves work. If another process creates the file after this check, the rename below
    // still refuses to replace it.
    if (Exists(path))
        return;
    Publish(path, bytes, [&](const std::string& beside) {
        if (renameat2(AT_FDCWD, beside.c_str(), AT_FDCWD, path.c_str(), RENAME_NOREPLACE) == 0)
            return true;
        // Some file systems know only the other way to take a name that is free.
        const bool isThere = errno == EEXIST || link(beside.c_str(), path.c_str()) == 0 || errno == EEXIST;
        // Losing the race counts as success, since the file is there. The name beside it goes in
        // either case: after link it is a second name of the same file.
        return isThere && unlink(beside.c_str()) == 0;
    });
}

bool Exists(const std::string& path)
{
    return access(path.c_str(), F_OK) == 0;
}

void Remove(const std::string& path)
{
    // Takes a folder with all its contents, and a missing path is no error.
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
    // With the error code, a missing folder gives an empty list instead of an exception.
    for (const auto& entry : fs::recursive_directory_iterator(folder, missing))
        if (entry.is_regular_file())
            files.push_back(entry.path().lexically_relative(folder));
    // Directories are read in no particular order.
    std::sort(files.begin(), files.end());
    return files;
}
}
