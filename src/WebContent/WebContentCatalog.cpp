/*
 * Reads and writes the list of content files and checks stored files against it. Decode expands
 * the bytes and hands them to ReadEntries, which calls ReadEntry for each path; Encode writes the
 * same layout back. Entries keep the order in which they were read.
 */
#include "WebContent/WebContentCatalog.h"

#include "WebContent/Binary/Compression.h"
#include "WebContent/Binary/MessagePackReader.h"
#include "WebContent/Binary/MessagePackWriter.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"
#include "WebContent/WebContentStorage.h"

// Unlike records, a catalog and its entries are arrays whose items are known by position: [{path: [size, md5]}].

namespace Game
{
namespace
{
constexpr size_t EntryItems = 2;

WebContentCatalog::Entry ReadEntry(MessagePackReader& reader, std::string_view path)
{
    if (reader.TakeNil())
        throw ContentError("a catalog entry must not be nil");
    WebContentCatalog::Entry entry{std::string(path)};
    const size_t items = reader.ReadArrayCount();
    // Short entries are accepted: a missing size stays 0 and a missing hash stays empty, while
    // items past the second are skipped.
    if (items > 0)
        entry.Size = reader.ReadInt64();
    if (items > 1)
        entry.Md5 = reader.ReadText();
    if (items > EntryItems)
        reader.Skip(items - EntryItems);
    return entry;
}

WebContentCatalog ReadEntries(MessagePackReader& reader)
{
    WebContentCatalog catalog;
    KeyIndex paths;
    const size_t count = reader.ReadMapCount();
    for (size_t row = 0; row < count; ++row)
    {
        const std::string_view path = reader.ReadText();
        if (!path.data())
            throw ContentError("a catalog path must not be nil");
        // A new path gets the next index, which equals row; a repeated one gives its old index,
        // say 0 at row 2.
        if (paths.Add(path) != row)
            throw ContentError("the catalog path " + std::string(path) + " is repeated");
        catalog.Entries.push_back(ReadEntry(reader, path));
    }
    return catalog;
}
}

std::string WebContentCatalog::Entry::Key() const
{
    // Without a slash, npos + 1 wraps to 0 and the whole path is kept. "a/b.c.bin" has the key
    // "b.c".
    const std::string name = Path.substr(Path.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

std::string WebContentCatalog::Entry::FileName() const
{
    return Key().append(ContentFile::Extension);
}

bool WebContentCatalog::Entry::IsActual(const IWebContentStorage& storage) const
{
    const std::optional<std::string> bytes = storage.LoadBytes(FileName());
    // The hashes are compared as text, so Md5 must have the very form that CalcMd5 produces. A
    // file that is not there is not actual.
    return bytes && WebContentStorageUtils::CalcMd5(*bytes) == Md5;
}

std::optional<WebContentCatalog> WebContentCatalog::Decode(std::string_view bytes)
{
    // The reader works on a view of these bytes, so they must outlive it.
    const Compression::Expanded plain = Compression::Expand(bytes);
    MessagePackReader reader(plain.View());
    const size_t items = reader.TakeNil() ? 0 : reader.ReadArrayCount();
    if (items == 0)
        return std::nullopt;

    std::optional<WebContentCatalog> catalog;
    if (!reader.TakeNil())
        catalog = ReadEntries(reader);
    reader.Skip(items - 1);
    return catalog;
}

// Paths must differ, or ReadEntries will refuse the result.
std::string WebContentCatalog::Encode() const
{
    MessagePackWriter writer;
    writer.Array(1).Map(Entries.size());
    for (const Entry& entry : Entries)
        writer.Text(entry.Path).Array(EntryItems).Integer(entry.Size).Text(entry.Md5);
    return Compression::ToBlockArray(writer.Bytes());
}
}
