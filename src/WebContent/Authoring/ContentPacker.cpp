/*
 * Turns hand-written JSON tables into compressed MessagePack files with a catalog and a hash. A
 * text goes down through AddText, AddTable and AddRecord to AddRow, which packs the record at once
 * and appends it to `_rows`. Children and translations written inside a record become rows of
 * their own tables, tied to it by its key. `_claims` lives as long as the packer, so a key given
 * again in a later text is refused too. Ids may be drawn from row counts, so the order in which
 * texts are added matters. Pack reads `_rows` without changing it and checks the set as a whole.
 */
#include "WebContent/Authoring/ContentPacker.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "WebContent/Authoring/ContentCheck.h"
#include "WebContent/Binary/Compression.h"
#include "WebContent/Binary/MessagePackWriter.h"
#include "WebContent/Content.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"
#include "WebContent/WebContentCatalog.h"

#include <utility>

namespace Game
{
using namespace Engine;

namespace
{
void PackValue(MessagePackWriter& writer, const ValueType& type, const Json& value);

// Find yields a single value for a name, so of two members with the same name one would be lost
// without a word.
void RequireDistinctMembers(const Json& object)
{
    for (const Json& member : object.Members())
        if (std::ranges::count(object.Members(), member.Name(), &Json::Name) > 1)
            throw member.Error(Format("\"{0}\" is given twice", member.Name()));
}

void PackRecord(MessagePackWriter& writer, const RecordDesc& desc, const Json& record)
{
    RequireDistinctMembers(record);
    for (const Json& member : record.Members())
        if (!ContentSchema::FindField(desc, member.Name()))
            throw member.Error(Format("{0} has no field \"{1}\"", desc.Name, member.Name()));

    // The count is written before the fields. It is right only because the checks above leave
    // distinct members that are all fields of `desc`, so the loop below writes exactly that many
    // pairs.
    writer.Map(record.Members().size());
    // Fields go out in the order of the schema, so the order in which a record was written does
    // not change its bytes. A field that is not given is left out, not filled with a default.
    for (const FieldDesc& field : desc.Fields)
        if (const Json* value = record.Find(field.Name()))
            PackValue(writer.Text(field.Name()), *field.Type, *value);
}

void PackValue(MessagePackWriter& writer, const ValueType& type, const Json& value)
{
    switch (type.Kind)
    {
    case ValueKind::Bool: writer.Bool(value.AsBool()); break;
    case ValueKind::Float: writer.Float(static_cast<float>(value.AsNumber())); break;
    case ValueKind::Record: PackRecord(writer, *type.Record, value); break;
    case ValueKind::Integer:
        // Refused here, where the fault can still be tied to its place in the text: 2147483648 is
        // one too many.
        if (!std::in_range<int32_t>(value.AsInteger()))
            throw value.Unexpected("a whole number of 32 bits");
        writer.Integer(value.AsInteger());
        break;
    case ValueKind::List:
        writer.Array(value.Items().size());
        for (const Json& item : value.Items())
            PackValue(writer, *type.Item, item);
        break;
    default:
        // Dates have no kind of their own and are told by the address of their type, which works
        // as long as TypeOf gives the same object each time.
        if (&type == &TypeOf<ContentDate>)
            writer.Timestamp(value.AsInteger());
        else
            writer.Text(value.AsText());
    }
}

/// What a member of a written record is, if it is no field: a list of children, or a text by language.
const ChildRelation* RelationOf(const ContentFile& file, const Json& member)
{
    for (const ChildRelation& relation : ContentSchema::Relations())
    {
        // A translation is known by its value alone: where the parent has translations, a member
        // that is an object counts as text by language, whatever its name. A list of children is
        // known by its name.
        const bool isMeant = relation.IsTranslation ? member.IsObject() : member.Name() == relation.Member;
        if (relation.Parent == file.Type->Record && isMeant)
            return &relation;
    }
    // Null also covers misspelled names. They pass as fields until PackRecord refuses them.
    return nullptr;
}

/// Players' saved states hold these ids, so they must not move when a record is inserted before them.
bool IsIdSaved(const ContentFile& file)
{
    // A child in one of these tables that leaves out its id gets none from AddRecord, so AddRow
    // stops with an error instead of numbering it by position.
    return file.Name == "Goals" || file.Name == "DistrictGoalRewards" || file.Name == "GaragePriceSets";
}
}

void ContentPacker::AddFolder(const std::string& folder)
{
    for (const std::string& name : Files::List(folder))
    {
        if (!name.ends_with(".json"))
            continue;
        const std::string path = folder + "/" + name;
        const std::optional<std::string> text = Files::Read(path);
        if (!text)
            throw ContentError(path + " cannot be read");
        AddText(path, *text);
    }
}

void ContentPacker::AddText(const std::string& name, std::string_view json)
{
    // AddRow builds the origin of each row from this name, so it has to be set before the first
    // table is added.
    _textName = name;
    try
    {
        const Json tables = Json::Parse(json, Json::Syntax::HandWritten);
        for (const Json& table : tables.Members())
            AddTable(table);
    }
    catch (const JsonError& error)
    {
        throw ContentError(Format("{0}: {1}", name, error.what()));
    }
}

void ContentPacker::AddTable(const Json& table)
{
    const ContentFile* file = ContentSchema::FindFile(table.Name());
    if (!file)
        throw table.Error(Format("there is no table \"{0}\"", table.Name()));
    // A settings table is itself the one record, not a list of them. A second one fails in Claim,
    // as both claim the same bare name.
    if (file->Shape == TableShape::Settings)
        return AddRecord(*file, table, Json::Object());
    for (const Json& record : table.Items())
        AddRecord(*file, record, Json::Object());
}

void ContentPacker::AddRecord(const ContentFile& file, const Json& record, Json fields)
{
    RequireDistinctMembers(record);
    const std::string_view keyName = file.KeyField().Name();
    // Only the calls for children pass fields in, namely the link to the parent. Records at the
    // top of a table start empty and have to write their own key.
    const bool isChild = !fields.Members().empty();
    if (isChild && file.Shape == TableShape::ById && !IsIdSaved(file) && !record.Find(keyName))
        fields.Add(keyName, NextId(file));
    for (const Json& member : record.Members())
        if (!RelationOf(file, member))
            fields.Add(member.Name(), member);
    // The row goes in before the children are visited, so a fault in the parent is reported ahead
    // of any in its children.
    AddRow(file, fields, record.Line());

    // Only remembered here, because AddTranslations goes through all members of the record itself.
    // Calling it for each translated member would claim the same parent and language again.
    const ChildRelation* translations = nullptr;
    for (const Json& member : record.Members())
    {
        const ChildRelation* relation = RelationOf(file, member);
        if (relation && relation->IsTranslation)
            translations = relation;
        else if (relation)
            for (const Json& child : member.Items())
                AddRecord(ContentSchema::FileOf(*relation->Child), child,
                          Json::Object({{relation->ParentField, fields[keyName]}}));
    }
    if (translations)
        AddTranslations(*translations, record, fields[keyName]);
}

// Turns the nesting inside out. Title {en: A, de: B} and Text {en: C} become two rows: de with
// Title B, and en with Title A and Text C. The map sorts by language, so de is added first and
// gets the lower id.
void ContentPacker::AddTranslations(const ChildRelation& relation, const Json& record, const Json& parentKey)
{
    // Written by field and then by language; stored by language.
    std::map<std::string, Json> byLanguage;
    for (const Json& field : record.Members())
    {
        if (!field.IsObject())
            continue;
        RequireDistinctMembers(field);
        for (const Json& text : field.Members())
            byLanguage.try_emplace(text.Name(), Json::Object()).first->second.Add(field.Name(), text);
    }

    const ContentFile& file = ContentSchema::FileOf(*relation.Child);
    for (auto& [language, fields] : byLanguage)
    {
        // Drawn inside the loop, since each AddRow makes the table longer and so moves the next id
        // on.
        fields.Add(file.KeyField().Name(), NextId(file));
        fields.Add(relation.ParentField, parentKey);
        fields.Add(ContentSchema::LanguageField, language);
        AddRow(file, fields, record.Line());
    }
}

void ContentPacker::AddRow(const ContentFile& file, const Json& fields, int line)
{
    const FieldDesc& keyField = file.KeyField();
    const bool hasKey = file.Shape != TableShape::Settings;
    const Json& key = fields[keyField.Name()];
    // Names the row in error texts and is also its claim. Settings have no key, so the name of the
    // table stands alone.
    const std::string record = hasKey ? Format("{0} {1}", file.Key, key.ToText()) : std::string(file.Key);
    const std::string origin = Format("{0}: line {1}", _textName, line);
    if (hasKey && key.IsNull())
        throw ContentError(Format("{0}: a record of {1} needs its {2}", origin, file.Key, keyField.Name()));
    Claim(record, origin);
    // Translations made from a record get fresh ids, so their keys would not show that a language
    // is given twice for one parent. This second claim on parent and language does.
    for (const ChildRelation& relation : ContentSchema::Relations())
        if (relation.IsTranslation && relation.Child == file.Type->Record)
            Claim(Format("{0} of {1} in {2}", file.Key, fields[relation.ParentField].ToText(),
                         fields[ContentSchema::LanguageField].ToText()),
                  origin);

    try
    {
        MessagePackWriter packedKey;
        MessagePackWriter packedRecord;
        if (hasKey)
            PackValue(packedKey, *keyField.Type, key);
        PackRecord(packedRecord, *file.Type->Record, fields);
        // Reached only when key and record have both been packed, so a faulty record leaves no
        // half-made row behind.
        _rows[&file].push_back({origin + ": " + record, packedKey.Bytes(), packedRecord.Bytes()});
    }
    catch (const JsonError& error)
    {
        // Stays a JsonError so that AddText still catches it and puts the name of the text in
        // front.
        throw JsonError(Format("{0} (in {1})", error.what(), record));
    }
}

void ContentPacker::Claim(const std::string& unique, const std::string& origin)
{
    // A failed emplace keeps the old entry, so `first` still tells where the thing was given
    // before.
    if (const auto [first, isNew] = _claims.emplace(unique, origin); !isNew)
        throw ContentError(Format("{0}: {1} is given twice, first in {2}", origin, unique, first->second));
}

// With two rows in the table the next id is 3. Ids written by hand are not looked at, so if a row
// already holds 3, Claim refuses the new one.
Json ContentPacker::NextId(const ContentFile& file) const
{
    return static_cast<int64_t>(RowsOf(file).size() + 1);
}

// The span points into the stored vector and must not be kept while rows are added to that file.
std::span<const ContentPacker::Row> ContentPacker::RowsOf(const ContentFile& file) const
{
    const auto rows = _rows.find(&file);
    return rows == _rows.end() ? std::span<const Row>() : rows->second;
}

bool ContentPacker::Has(const ContentFile& file) const
{
    return !RowsOf(file).empty();
}

std::string ContentPacker::PackFile(const ContentFile& file) const
{
    MessagePackWriter writer;
    // Settings are stored as the bare record, and their packed key is empty, so the loop adds just
    // the record. Settings without a row become an empty map, which keeps the output a whole
    // value.
    if (file.Shape != TableShape::Settings || !Has(file))
        writer.Map(RowsOf(file).size());
    for (const Row& row : RowsOf(file))
        writer.Raw(row.PackedKey).Raw(row.PackedRecord);
    return Compression::ToBlockArray(writer.Bytes());
}

MemoryWebContentStorage ContentPacker::Pack() const
{
    MemoryWebContentStorage set;
    WebContentCatalog catalog;
    for (const ContentFile& file : ContentSchema::Files())
    {
        if (file.Shape == TableShape::Settings && !Has(file))
            throw ContentError(Format("No text gives the settings \"{0}\"", file.Key));
        std::string bytes = PackFile(file);
        // Size and hash are those of the compressed bytes, and are taken before the next line
        // moves them away.
        catalog.Entries.push_back({file.FileName(), std::ssize(bytes), WebContentStorageUtils::CalcMd5(bytes)});
        set.Write(file.FileName(), std::move(bytes));
    }

    // Loads the packed bytes back, so the checks see what a reader of the set would get. The
    // catalog is not in the set yet.
    Content content;
    content.Load(set);
    std::vector<std::string> faults;
    CheckContent(content, [&](const ContentFile& file, size_t row, const std::string& fault) {
        // `row` is used as an index into the rows as they were added, so loading has to keep their
        // order. Faults are gathered, not thrown one by one, so a single run shows them all.
        faults.push_back(Format("{0}: {1}", RowsOf(file)[row].Origin, fault));
    });
    content.Validate([&](bool isValid, const std::optional<std::string>& error) {
        if (!isValid)
            faults.push_back(*error);
    });
    if (!faults.empty())
        throw ContentError(Text::Join(faults, "\n"));

    // Encoded only now, when the entries of all files are in it. The hash covers these exact bytes
    // and is stored as a JSON string, quotes included.
    const std::string catalogBytes = catalog.Encode();
    set.Write(WebContentConsts::CatalogFile, catalogBytes);
    set.Write(WebContentConsts::HashFile, Json(WebContentStorageUtils::CalcMd5(catalogBytes)).ToText());
    return set;
}

void ContentPacker::PackInto(const FolderWebContentStorage& folder) const
{
    // Packs and checks everything before the first write, so a set with faults leaves the folder
    // as it was. The hash is copied last, after all that it covers.
    const MemoryWebContentStorage set = Pack();
    const auto copy = [&](std::string_view name) { folder.Write(name, set.LoadBytes(name).value()); };
    for (const ContentFile& file : ContentSchema::Files())
        copy(file.FileName());
    copy(WebContentConsts::CatalogFile);
    copy(WebContentConsts::HashFile);
}
}
