#pragma once

#include "Engine/Base/Json.h"
#include "WebContent/WebContentStorage.h"

#include <span>
#include <vector>

namespace Game
{
struct ChildRelation;
struct ContentFile;

/// Turns game data as it is written (docs/content.md) into content files. Everything throws `ContentError` with the
/// text file, the line and the record of the fault.
class ContentPacker
{
public:
    /// Adds every JSON file below a folder, in the order of their paths.
    void AddFolder(const std::string& folder);
    /// Adds records to the ends of their tables; `name` is for error texts.
    void AddText(const std::string& name, std::string_view json);

    /// Whether a text has given that file a record.
    bool Has(const ContentFile& file) const;
    /// One file as it stands, unchecked.
    std::string PackFile(const ContentFile& file) const;
    /// All files, their catalog and its hash, once the set as a whole has passed `CheckContent`.
    MemoryWebContentStorage Pack() const;
    /// Packs all files, their catalog and its hash into a folder.
    void PackInto(const FolderWebContentStorage& folder) const;

private:
    struct Row
    {
        std::string Origin;
        std::string PackedKey;
        std::string PackedRecord;
    };

    void AddTable(const Engine::Json& table);
    /// `fields` has what the record takes from its parent.
    void AddRecord(const ContentFile& file, const Engine::Json& record, Engine::Json fields);
    void AddTranslations(const ChildRelation& relation, const Engine::Json& record, const Engine::Json& parentKey);
    void AddRow(const ContentFile& file, const Engine::Json& fields, int line);
    void Claim(const std::string& unique, const std::string& origin);
    Engine::Json NextId(const ContentFile& file) const;
    std::span<const Row> RowsOf(const ContentFile& file) const;

    std::map<const ContentFile*, std::vector<Row>> _rows;
    /// Where each thing that may be given only once was given: a key, a translation, a settings record.
    std::map<std::string, std::string> _claims;
    std::string _textName;
};
}
