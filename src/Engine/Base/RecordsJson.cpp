/*
 * Reads JSON into described values and writes them back out. `Read` and `ReadField` make a
 * `Reader` for one call: `Value` chooses by kind, containers and records come back to it through
 * `Child`, and `Child` keeps the path that `Run` adds to an error. Writing needs no such state:
 * `Write` and its helpers call each other and hand the results upwards. Converted values pass
 * through their stored type in both directions, except that colours and rotations may also appear
 * as four raw numbers.
 */
#include "Engine/Base/Color.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"

#include <bit>
#include <charconv>
#include <cstring>

namespace Engine::Records
{
namespace
{
/// Rotations and colours are also read as the four numbers that they are in memory.
using FourNumbers = std::array<float, 4>;
// The raw form is moved with `memcpy` and `bit_cast`, which need the sizes to match exactly.
static_assert(sizeof(Color) == sizeof(FourNumbers) && sizeof(Quaternion) == sizeof(FourNumbers));

// Compares addresses, not contents: a type counts only if it is the very `TypeOf` object, so a
// copy of that description would not match.
bool IsFourNumbers(const ValueType& type)
{
    return &type == &TypeOf<Color> || &type == &TypeOf<Quaternion>;
}

/// Walks a JSON value and a described value side by side.
class Reader
{
public:
    // Keeps a reference to the rules, so they must outlive the reader.
    explicit Reader(const ReadRules& rules) : _rules(rules) {}

    /// Adds the path of the value at fault to an error.
    template <class Walk>
    void Run(Walk walk)
    {
        try
        {
            walk();
        }
        catch (const JsonError& error)
        {
            // An empty path means that the fault lies in the outermost value, and the error goes
            // on unchanged. Exceptions of other types are not caught here and carry no path.
            if (_path.empty())
                throw;
            throw JsonError(std::string(error.what()) + " (at " + PathText() + ")");
        }
    }

    void Value(const Json& json, const ValueType& type, void* value)
    {
        // For these three kinds null is a value in itself. For the others, lenient reading returns
        // and leaves the target as it was, while strict reading goes on to the switch.
        const bool takesNull =
            type.Kind == ValueKind::Optional || type.Kind == ValueKind::Reference || type.Kind == ValueKind::Any;
        if (json.IsNull() && !takesNull && !_rules.IsStrict)
            return;

        switch (type.Kind)
        {
        case ValueKind::Bool: *static_cast<bool*>(value) = json.AsBool(); break;
        case ValueKind::Integer: Integer(json, type, value); break;
        case ValueKind::Float: Float(json, type, value); break;
        case ValueKind::Text: *static_cast<std::string*>(value) = json.AsText(); break;
        case ValueKind::Optional: Optional(json, type, value); break;
        case ValueKind::List: List(json, type, value); break;
        case ValueKind::Map: Map(json, type, value); break;
        case ValueKind::Record: Record(json, *type.Record, value); break;
        case ValueKind::Reference: Reference(json, type, *static_cast<RefBase*>(value)); break;
        case ValueKind::Converted: Converted(json, type, value); break;
        case ValueKind::Any: *static_cast<Json*>(value) = json; break;
        }
    }

    /// `likely` is the index of the field to try first.
    void Field(const Json& member, const RecordDesc& desc, void* record, size_t likely = 0)
    {
        // Searches the record's own fields first and then each base, so a field hides one of the
        // same name further down.
        for (const RecordDesc* level = &desc; level; level = level->Base)
        {
            if (const FieldDesc* field = FindField(*level, member.Name(), likely))
                return Child(member, 0, *field->Type, field->In(record));
            // `record` must move in step with `level`, since `In` expects a pointer to the record
            // that declares the field.
            if (level->Base)
                record = level->ToBase(record);
        }
        // Thrown before `Child` adds a step, so the path names the record that holds the unknown
        // member, and the message names the member itself.
        if (_rules.IsStrict)
            throw member.Error("expected a field of " + std::string(desc.Name) + " (" + FieldNames(desc) +
                               "), found \"" + member.Name() + "\"");
    }

private:
    // Points into the JSON being read, which has to stay alive until the path has been turned into
    // text.
    struct Step
    {
        const Json* Value;
        size_t Index;
    };

    void Child(const Json& json, size_t index, const ValueType& type, void* value)
    {
        // There is deliberately no guard object: if `Value` throws, the pop is skipped, and the
        // steps still on the stack are the path that `Run` reports.
        _path.push_back({&json, index});
        Value(json, type, value);
        _path.pop_back();
    }

    void Integer(const Json& json, const ValueType& type, void* value) const
    {
        std::optional<int64_t> number;
        // Text is looked up by name only for an enumeration. A number is taken for one as well,
        // without a check that it has an entry.
        if (type.Enum && json.IsText())
            number = type.Enum().Find(json.AsText(), _rules.IgnoreCase);
        else
            number = json.AsInteger();
        if (!number)
            throw json.Unexpected("one of " + EnumTexts(type.Enum()));
        // `SetInteger` refuses what the width cannot hold: 300 for a one-byte field gives "a whole
        // number that fits 8 bits".
        if (!SetInteger(type, value, *number))
            throw json.Unexpected("a whole number that fits " + std::to_string(type.Size * 8) + " bits");
    }

    static void Float(const Json& json, const ValueType& type, void* value)
    {
        // A double is stored as read. For a float the check follows the narrowing, because a
        // number such as 1e39 is finite as a double but beyond the largest float, about 3.4e38.
        if (type.Size == sizeof(double))
            *static_cast<double*>(value) = json.AsNumber();
        else if (const auto number = static_cast<float>(json.AsNumber()); std::isfinite(number))
            *static_cast<float*>(value) = number;
        else
            throw json.Unexpected("a number of single precision");
    }

    void Optional(const Json& json, const ValueType& type, void* optional)
    {
        // Zero items empties the optional, and one makes the item that is then filled. It calls
        // `Value`, not `Child`, so an optional adds no step to the path.
        type.Refill(optional, json.IsNull() ? 0 : 1);
        if (!json.IsNull())
            Value(json, *type.Item, type.ItemAt(optional, 0));
    }

    void List(const Json& json, const ValueType& type, void* list)
    {
        const std::span<const Json> items = json.Items();
        // With `Refill` the list takes the length of the JSON. Without it the length is fixed and
        // must match: three numbers for an array of four are an error, raised before any item is
        // changed.
        if (type.Refill)
            type.Refill(list, items.size());
        else if (type.Count(list) != items.size())
            throw json.Unexpected("a list of " + std::to_string(type.Count(list)));
        for (size_t i = 0; i < items.size(); ++i)
            Child(items[i], i, *type.Item, type.ItemAt(list, i));
    }

    void Map(const Json& json, const ValueType& type, void* map)
    {
        const std::span<const Json> members = json.Members();
        // Empties the map first, so reading replaces the old entries instead of merging with them.
        type.Refill(map, 0);
        type.WithTemporary([&](void* key) {
            for (const Json& member : members)
            {
                // The one temporary key serves all members in turn. It is read before `Child` adds
                // its step, so an error in a key reports the path of the map.
                Value(KeyOf(member, *type.Key), *type.Key, key);
                Child(member, 0, *type.Item, type.Insert(map, key));
            }
        });
    }

    /// JSON writes the number keys of a map as texts.
    static Json KeyOf(const Json& member, const ValueType& keyType)
    {
        const std::string& name = member.Name();
        int64_t number = 0;
        const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
        // The whole name must be digits, with an optional minus: "12" becomes 12, but "12a" stays
        // text. The key type has to be an integer as well, so a text key "12" is left alone, and
        // an enumeration key given by name still reaches the lookup in `Integer`.
        const bool isNumber = error == std::errc() && end == name.data() + name.size();
        return isNumber && keyType.Kind == ValueKind::Integer ? Json(number) : Json(name);
    }

    void Record(const Json& json, const RecordDesc& desc, void* record)
    {
        // The position is a mere guess at the field's index, right when members follow the order
        // of the fields. A wrong guess costs a search and changes no result.
        size_t position = 0;
        for (const Json& member : json.Members())
            Field(member, desc, record, position++);
        // Runs once all members are in, so the hook sees the finished record; after an error it
        // does not run.
        if (desc.OnLoaded)
            desc.OnLoaded(record);
    }

    void Reference(const Json& json, const ValueType& type, RefBase& reference) const
    {
        // Cleared before anything can throw, so a failed lookup leaves an empty reference and not
        // the old target.
        reference = {};
        if (json.IsNull())
            return;
        if (!_rules.References)
            throw json.Unexpected("null, since only asset files can hold references");
        // The callback must return an object or throw, because the id is read from its result at
        // once.
        Object* target = _rules.References(json, type);
        reference = RefBase(type.Cast(target), target->GetObjectId());
    }

    void Converted(const Json& json, const ValueType& type, void* value)
    {
        // The length tells two list forms of a rotation apart: three numbers are Euler angles and
        // take the conversion below, four are its members in memory and are stored unconverted.
        if (IsFourNumbers(type) && json.IsList() && json.Items().size() == 4)
        {
            FourNumbers numbers;
            Value(json, TypeOf<FourNumbers>, &numbers);
            std::memcpy(value, &numbers, sizeof numbers);
            return;
        }
        type.WithTemporary([&](void* stored) {
            // The stored form is read first even if a colour name is looked up afterwards, so a
            // colour that is not text fails here with the usual error.
            Value(json, *type.Item, stored);
            try
            {
                if (&type == &TypeOf<Color> && _rules.ColorNames && !json.AsText().starts_with('#'))
                    *static_cast<Color*>(value) = _rules.ColorNames(json.AsText());
                else
                    type.FromStored(stored, value);
            }
            catch (const std::invalid_argument& expected)
            {
                // The conversions and `ColorNames` know nothing of JSON, so their message is taken
                // as the expected form and raised again as an error about this value.
                throw json.Unexpected(expected.what());
            }
        });
    }

    const FieldDesc* FindField(const RecordDesc& desc, std::string_view name, size_t likely) const
    {
        // The guess may lie past the end, for instance when a base record has fewer fields, so its
        // range is checked first.
        if (likely < desc.Fields.size() && desc.Fields.begin()[likely].Name() == name)
            return desc.Fields.begin() + likely;
        for (const FieldDesc& field : desc.Fields)
            if (field.Name() == name)
                return &field;
        // A second pass, so that within one record an exact name wins over one that differs only
        // in case.
        if (_rules.IgnoreCase)
            for (const FieldDesc& field : desc.Fields)
                if (Text::EqualsIgnoreCase(field.Name(), name))
                    return &field;
        return nullptr;
    }

    static void AppendListed(std::string& list, std::string_view item)
    {
        list.append(list.empty() ? "" : ", ").append(item);
    }

    static std::string FieldNames(const RecordDesc& desc)
    {
        // Base fields are listed first, the order in which `WriteFields` writes them.
        std::string names = desc.Base ? FieldNames(*desc.Base) : "";
        for (const FieldDesc& field : desc.Fields)
            AppendListed(names, field.Name());
        return names;
    }

    static std::string EnumTexts(const EnumDesc& desc)
    {
        std::string texts;
        for (const EnumDesc::Entry& entry : desc.Entries)
            AppendListed(texts, entry.Text);
        return texts;
    }

    std::string PathText() const
    {
        std::string text;
        for (const Step& step : _path)
        {
            // List items have no name and show their index. The steps "Items", third item, "Size"
            // give `Items[2].Size`; the dot is left out at the start.
            if (step.Value->Name().empty())
                text += "[" + std::to_string(step.Index) + "]";
            else
                text += (text.empty() ? "" : ".") + step.Value->Name();
        }
        return text;
    }

    const ReadRules& _rules;
    std::vector<Step> _path;
};

const void* ItemOf(const ValueType& type, const void* container, size_t index)
{
    return type.ItemAt(const_cast<void*>(container), index);
}

void WriteFields(const RecordDesc& desc, const void* record, const WriteRules& rules, Json& object)
{
    // Base fields go first into the same object, so the JSON is flat and does not show which
    // record declared a field.
    if (desc.Base)
        WriteFields(*desc.Base, desc.ToBase(const_cast<void*>(record)), rules, object);
    // The test is on the JSON and not on the kind, so with `SkipNone` an empty reference is left
    // out just like an empty optional.
    for (const FieldDesc& field : desc.Fields)
        if (Json value = Write(*field.Type, field.In(record), rules); !value.IsNull() || !rules.SkipNone)
            object.Add(field.Name(), std::move(value));
}

Json WriteMap(const ValueType& type, const void* map, const WriteRules& rules)
{
    Json object = Json::Object();
    for (size_t i = 0; i < type.Count(map); ++i)
    {
        const Json key = Write(*type.Key, type.KeyAt(map, i), rules);
        // Member names must be text, so a key of 12 is written as "12", which `KeyOf` turns back
        // into a number. Enumeration keys follow `EnumsAsText` like other values.
        object.Add(key.IsText() ? key.AsText() : key.ToText(), Write(*type.Item, ItemOf(type, map, i), rules));
    }
    return object;
}

Json WriteFloat(const ValueType& type, const void* value, const WriteRules& rules)
{
    const Json json =
        type.Size == sizeof(double) ? Json(*static_cast<const double*>(value)) : *static_cast<const float*>(value);
    if (rules.IsExact && !std::isfinite(json.AsNumber()))
        throw std::invalid_argument("a number is not finite");
    return json;
}

Json WriteReference(const ValueType& type, const RefBase& reference, const WriteRules& rules)
{
    // An empty reference is written as null and needs no callback, so records with unset
    // references can be written under any rules.
    if (!reference)
        return {};
    if (!rules.References)
        throw std::invalid_argument("Expected no reference with a target, since only asset files can hold one");
    return rules.References(*reference.GetObject(), type);
}

Json WriteConverted(const ValueType& type, const void* value, const WriteRules& rules)
{
    Json json;
    type.WithTemporary([&](void* stored) {
        type.ToStored(value, stored);
        json = Write(*type.Item, stored, rules);
    });
    // The four-number form is considered for exact writing of colours and rotations only; other
    // converted types have just their stored form.
    if (!rules.IsExact || !IsFourNumbers(type))
        return json;
    FourNumbers numbers;
    std::memcpy(&numbers, value, sizeof numbers);
    // Tests the short form by reading it back. A red of 0.5 lies between 127/255 and 128/255, so
    // two hex digits cannot hold it, and the colour is written as four numbers instead.
    // `Converted` accepts either form.
    const auto readBack = &type == &TypeOf<Color> ? std::bit_cast<FourNumbers>(FromJson<Color>(json))
                                                  : std::bit_cast<FourNumbers>(FromJson<Quaternion>(json));
    return readBack == numbers ? json : ToJson(numbers, rules);
}
}

void Read(const Json& json, const ValueType& type, void* value, const ReadRules& rules)
{
    Reader reader(rules);
    reader.Run([&] { reader.Value(json, type, value); });
}

// Starts at `Field`, not at `Record`, so the hook of `desc` does not run, though those of records
// inside the member do.
void ReadField(const Json& member, const RecordDesc& desc, void* record, const ReadRules& rules)
{
    Reader reader(rules);
    reader.Run([&] { reader.Field(member, desc, record); });
}

Json Write(const ValueType& type, const void* value, const WriteRules& rules)
{
    Json json;
    switch (type.Kind)
    {
    case ValueKind::Bool: return *static_cast<const bool*>(value);
    case ValueKind::Integer:
        // The text is used only if `Find` recognises it, since reading looks it up the same way.
        // Otherwise the number is written, which reading also takes.
        if (type.Enum && rules.EnumsAsText) // a sum of flags has no name
            if (std::string text = type.Enum().TextOf(GetInteger(type, value)); type.Enum().Find(text))
                return text;
        return GetInteger(type, value);
    case ValueKind::Float: return WriteFloat(type, value, rules);
    case ValueKind::Text: return *static_cast<const std::string*>(value);
    // The item is written bare, without a wrapper, to match `Reader::Optional`.
    case ValueKind::Optional: return type.Count(value) > 0 ? Write(*type.Item, ItemOf(type, value, 0), rules) : Json();
    case ValueKind::List:
        json = Json::List();
        for (size_t i = 0; i < type.Count(value); ++i)
            json.Add(Write(*type.Item, ItemOf(type, value, i), rules));
        break;
    case ValueKind::Map: return WriteMap(type, value, rules);
    case ValueKind::Record:
        json = Json::Object();
        WriteFields(*type.Record, value, rules, json);
        break;
    case ValueKind::Reference: return WriteReference(type, *static_cast<const RefBase*>(value), rules);
    case ValueKind::Converted: return WriteConverted(type, value, rules);
    case ValueKind::Any: return *static_cast<const Json*>(value);
    }
    return json;
}
}
