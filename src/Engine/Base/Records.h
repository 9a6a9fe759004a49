#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Base/RecordDesc.h"

/// Everything that can be done with a described value. Callable from any thread, unless the value holds references.
namespace Engine::Records
{
/// Finds the object that a reference in an asset file names, as the type the field holds; throws if it cannot.
using ReferenceReader = std::function<Object*(const Json& reference, const ValueType& field)>;

/// What reading lets pass. In every case a member that is absent keeps its default, and a value of the wrong kind is an
/// error.
struct ReadRules
{
    bool IgnoreCase = false;
    /// For our own files: an unknown member is an error, and so is null where no optional or reference stands.
    /// Otherwise both are skipped.
    bool IsStrict = false;
    ReferenceReader References;
    /// Gives the colour of a text that does not begin with "#", or throws `std::invalid_argument`.
    Color (*ColorNames)(std::string_view name) = nullptr;
};

struct WriteRules
{
    /// Writes enumerations by name instead of as numbers. Reading takes both.
    bool EnumsAsText = false;
    /// Leaves out fields that are empty optionals, instead of writing null.
    bool SkipNone = false;
    /// For files that a tool writes: a rotation or a colour that its short form would change is written as its four
    /// numbers, and a number that is not finite throws `std::invalid_argument`.
    bool IsExact = false;
    /// Names the target of a reference. Without it, a reference that has a target throws `std::invalid_argument`.
    std::function<Json(Object& target, const ValueType& field)> References;
};

/// Throws `JsonError` with the line and the path of the value; what was read before it stays.
void Read(const Json& json, const ValueType& type, void* value, const ReadRules& rules = {});
Json Write(const ValueType& type, const void* value, const WriteRules& rules = {});
void Copy(const ValueType& type, const void* from, void* to);
bool Equal(const ValueType& type, const void* a, const void* b);

// The fields of one record, without its `OnLoaded` hook: a tree of objects runs the hooks once all of it is filled.

/// Reads one member of a JSON object into the field of its name.
void ReadField(const Json& member, const RecordDesc& desc, void* record, const ReadRules& rules);
/// `replace` gives the target that the copy of a reference shall have.
void CopyFields(const RecordDesc& desc, const void* from, void* to, const std::function<Object*(Object*)>& replace);
void VisitReferences(const RecordDesc& desc, const void* record, const std::function<void(Object&)>& visit);

/// Reads a whole number or an enumeration of any width.
int64_t GetInteger(const ValueType& type, const void* value);
/// Writes a whole number or an enumeration; false if `number` does not fit.
[[nodiscard]] bool SetInteger(const ValueType& type, void* value, int64_t number);

template <class T>
void ReadInto(const Json& json, T& value, const ReadRules& rules = {})
{
    Read(json, TypeOf<T>, &value, rules);
}

template <class T>
T FromJson(const Json& json, const ReadRules& rules = {})
{
    T value{};
    ReadInto(json, value, rules);
    return value;
}

template <class T>
T FromText(std::string_view json, const ReadRules& rules = {})
{
    return FromJson<T>(Json::Parse(json), rules);
}

template <class T>
Json ToJson(const T& value, const WriteRules& rules = {})
{
    return Write(TypeOf<T>, &value, rules);
}

/// The value as JSON text, which also serves as the debug print of a record.
template <class T>
std::string ToText(const T& value, const WriteRules& rules = {})
{
    return ToJson(value, rules).ToText();
}

/// Copies the described fields only.
template <class T>
void Copy(const T& from, T& to)
{
    Copy(TypeOf<T>, &from, &to);
}

template <class T>
bool Equal(const T& a, const T& b)
{
    return Equal(TypeOf<T>, &a, &b);
}

template <class T>
void ResetToDefaults(T& value)
{
    Copy(T{}, value);
}
}
