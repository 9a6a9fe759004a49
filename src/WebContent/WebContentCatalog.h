#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game
{
class IWebContentStorage;

/// The list of the files of one content set.
struct WebContentCatalog
{
    struct Entry
    {
        /// Follows the content address on the server.
        std::string Path;
        int64_t Size = 0;
        std::string Md5;

        /// The path without folders and extension.
        std::string Key() const;
        /// The name under which storages hold the file.
        std::string FileName() const;
        /// Whether the storage holds this very version. It looks at the bytes: a name says nothing about damage.
        bool IsActual(const IWebContentStorage& storage) const;

        bool operator==(const Entry&) const = default;
    };

    /// In the order of the file.
    std::vector<Entry> Entries;

    /// None if the file is well formed but holds no map of entries. Throws `ContentError`.
    static std::optional<WebContentCatalog> Decode(std::string_view bytes);
    std::string Encode() const;
};
}
