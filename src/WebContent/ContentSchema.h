#pragma once

// Which files the game data has and how their tables hang together. The fields are described beside the records.

#include "Engine/Base/RecordDesc.h"
#include "WebContent/ContentTable.h"
#include "WebContent/ContentValues.h"

namespace Game
{
struct ContentFile
{
    static constexpr std::string_view Extension = ".bytes";

    /// Names the file in catalogs and in the texts it is packed from: "phrases_translations".
    std::string_view Key;
    /// The member of `Content`: "PhrasesTranslations".
    std::string_view Name;
    TableShape Shape;
    const Engine::ValueType* Type;
    size_t Offset;

    std::string FileName() const;
    /// The field in which a record repeats its key: always its first.
    const Engine::FieldDesc& KeyField() const;
    ContentTable& In(Content& content) const;
    const ContentTable& In(const Content& content) const;
};

/// A member of a parent record that lists the records of another table whose `ParentField` holds the parent's key.
struct ChildRelation
{
    const Engine::RecordDesc* Parent;
    std::string_view Member;
    size_t Offset;
    const Engine::RecordDesc* Child;
    std::string_view ParentField;
    bool IsTranslation;
};

namespace ContentSchema
{
constexpr std::string_view LanguageField = "LanguagesCode";

/// In the order of loading.
std::span<const ContentFile> Files();
std::span<const ChildRelation> Relations();

/// Takes the key in any letter case, as files are stored in lower case. Null if there is no such file.
const ContentFile* FindFile(std::string_view key);
const ContentFile& FileOf(const Engine::RecordDesc& record);
/// Null if the record has no such field.
const Engine::FieldDesc* FindField(const Engine::RecordDesc& record, std::string_view name);

/// The value of a whole number or text field, as a key.
inline ContentKey KeyIn(const Engine::ValueType& type, const void* value)
{
    if (type.Kind == Engine::ValueKind::Integer)
        return *static_cast<const int32_t*>(value);
    return std::string_view(*static_cast<const ContentText*>(value));
}
}
}
