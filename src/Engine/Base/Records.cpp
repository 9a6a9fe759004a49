/*
 * Copies, compares and walks values whose C++ type is known here only through a `ValueType` or
 * `RecordDesc`. The walks choose by kind and call themselves for container items, record fields,
 * base records and the stored form of converted values, so a nested value needs no code of its
 * own. `Copy` and `CopyFields` share `CopyValue`, which also takes an optional function that swaps
 * the targets of references. The integer pair moves numbers of any width through `int64_t`, and
 * `StoredInForm` supplies conversions between engine types and their file forms.
 */
#include "Engine/Base/Records.h"

#include "Engine/Base/Color.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Base/Vector2.h"
#include "Engine/Base/Vector4.h"

#include <bit>
#include <cstring>
#include <utility>

namespace Engine
{
namespace Records
{
namespace
{
using Replace = std::function<Object*(Object*)>;
using Visit = std::function<void(Object&)>;

// `ItemAt` and `ToBase` take mutable pointers, so the walks that only read cast their constant
// input here. What comes back must not be written through when it belongs to a source.
void* Writable(const void* value)
{
    return const_cast<void*>(value);
}

/// Calls `action` with a zero of the C++ type of a whole number.
template <class Action>
auto WithIntegerType(const ValueType& type, Action action)
{
    // The zero carries nothing but its type, which picks the instantiation of `action`. Any size
    // other than 1, 2 or 4 uses `int64_t`, whatever the sign flag says.
    switch (type.Size)
    {
    case 1: return type.IsSigned ? action(int8_t{}) : action(uint8_t{});
    case 2: return type.IsSigned ? action(int16_t{}) : action(uint16_t{});
    case 4: return type.IsSigned ? action(int32_t{}) : action(uint32_t{});
    default: return action(int64_t{});
    }
}

/// Lends the stored form of a converted value to `use`.
void WithStored(const ValueType& type, const void* value, const std::function<void(void*)>& use)
{
    // The temporary belongs to `WithTemporary`, so `use` must take what it needs out through its
    // captures and keep no pointer to `stored`.
    type.WithTemporary([&](void* stored) {
        type.ToStored(value, stored);
        use(stored);
    });
}

void CopyValue(const ValueType& type, const void* from, void* to, const Replace& replace)
{
    // Plain values need no walk: their bytes are the whole value, and the kind is not looked at.
    if (type.IsPlain)
    {
        std::memcpy(to, from, type.Size);
        return;
    }
    switch (type.Kind)
    {
    case ValueKind::Text: *static_cast<std::string*>(to) = *static_cast<const std::string*>(from); break;
    case ValueKind::Any: *static_cast<Json*>(to) = *static_cast<const Json*>(from); break;
    case ValueKind::Record:
        // The hook comes after the fields, base fields included, since it may derive other state
        // from them. A record nested in a field or a list passes here too, so its hook runs even
        // when the outer call was `CopyFields`.
        CopyFields(*type.Record, from, to, replace);
        if (type.Record->OnLoaded)
            type.Record->OnLoaded(to);
        break;
    case ValueKind::Reference: {
        const auto& reference = *static_cast<const RefBase*>(from);
        // Without `replace`, or without a target, the reference is copied as it stands. If
        // `replace` gives another object, a new reference is built from the pointer cast to the
        // field's type and that object's own id, so the two agree.
        Object* original = reference.GetObject();
        Object* target = original && replace ? replace(original) : original;
        *static_cast<RefBase*>(to) = target == original ? reference : RefBase(type.Cast(target), target->GetObjectId());
        break;
    }
    case ValueKind::Converted:
        // Takes the long way round: convert the source to its stored form, copy that into a second
        // temporary, then convert back. The inner copy is what lets `replace` reach references
        // inside the stored form.
        WithStored(type, from, [&](void* stored) {
            type.WithTemporary([&](void* copy) {
                CopyValue(*type.Item, stored, copy, replace);
                type.FromStored(copy, to);
            });
        });
        break;
    default:
        // A container without `Refill` has a fixed size and is overwritten item by item.
        if (type.Refill)
            type.Refill(to, type.Count(from));
        for (size_t i = 0; i < type.Count(from); ++i)
        {
            // A map has no slot for a key until `Insert` makes one, while the other containers
            // already have their items and are addressed by index.
            void* item = type.Kind == ValueKind::Map ? type.Insert(to, type.KeyAt(from, i)) : type.ItemAt(to, i);
            CopyValue(*type.Item, type.ItemAt(Writable(from), i), item, replace);
        }
    }
}

void VisitValue(const ValueType& type, const void* value, const Visit& visit)
{
    if (type.Kind == ValueKind::Reference)
    {
        // A reference without a target is passed over, so `visit` always receives an object.
        if (Object* target = static_cast<const RefBase*>(value)->GetObject())
            visit(*target);
    }
    else if (type.Kind == ValueKind::Record)
        VisitReferences(*type.Record, value, visit);
    else if (type.Kind == ValueKind::Converted && !type.IsPlain)
        WithStored(type, value, [&](void* stored) { VisitValue(*type.Item, stored, visit); });
    else if (type.Count && !type.Item->IsPlain)
        for (size_t i = 0; i < type.Count(value); ++i)
            VisitValue(*type.Item, type.ItemAt(Writable(value), i), visit);
}

bool EqualFields(const RecordDesc& desc, const void* a, const void* b)
{
    // Own fields come first, then the base records one level at a time. The first difference ends
    // the comparison.
    for (const FieldDesc& field : desc.Fields)
        if (!Equal(*field.Type, field.In(a), field.In(b)))
            return false;
    return !desc.Base || EqualFields(*desc.Base, desc.ToBase(Writable(a)), desc.ToBase(Writable(b)));
}

bool EqualItems(const ValueType& type, const void* a, const void* b)
{
    // Equal counts are checked first, because the loop indexes both sides by the count of `a`.
    if (type.Count(a) != type.Count(b))
        return false;
    for (size_t i = 0; i < type.Count(a); ++i)
    {
        // Map entries are paired by position, so two maps are equal if their keys and items match
        // in the order in which `KeyAt` gives them.
        if (type.Key && !Equal(*type.Key, type.KeyAt(a, i), type.KeyAt(b, i)))
            return false;
        if (!Equal(*type.Item, type.ItemAt(Writable(a), i), type.ItemAt(Writable(b), i)))
            return false;
    }
    return true;
}

template <class T>
bool EqualAs(const void* a, const void* b)
{
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}
}

void Copy(const ValueType& type, const void* from, void* to)
{
    // Copying a value onto itself would hand `memcpy` overlapping memory and refill a container
    // that is still being read.
    if (from != to)
        CopyValue(type, from, to, nullptr);
}

void CopyFields(const RecordDesc& desc, const void* from, void* to, const Replace& replace)
{
    // Each level's fields are offsets into that level's own part, so both pointers move to the
    // base before its fields are used.
    if (desc.Base)
        CopyFields(*desc.Base, desc.ToBase(Writable(from)), desc.ToBase(to), replace);
    for (const FieldDesc& field : desc.Fields)
        CopyValue(*field.Type, field.In(from), field.In(to), replace);
}

void VisitReferences(const RecordDesc& desc, const void* record, const Visit& visit)
{
    if (desc.Base)
        VisitReferences(*desc.Base, desc.ToBase(Writable(record)), visit);
    for (const FieldDesc& field : desc.Fields)
        VisitValue(*field.Type, field.In(record), visit);
}

bool Equal(const ValueType& type, const void* a, const void* b)
{
    switch (type.Kind)
    {
    case ValueKind::Bool: return EqualAs<bool>(a, b);
    case ValueKind::Integer: return GetInteger(type, a) == GetInteger(type, b);
    // Compares as C++ does: a NaN differs from itself, and 0 equals -0.
    case ValueKind::Float: return type.Size == sizeof(double) ? EqualAs<double>(a, b) : EqualAs<float>(a, b);
    case ValueKind::Text: return EqualAs<std::string>(a, b);
    case ValueKind::Any: return EqualAs<Json>(a, b);
    case ValueKind::Record: return EqualFields(*type.Record, a, b);
    case ValueKind::Reference:
        // Two references are equal when they point at the same object; the contents of the targets
        // are not compared.
        return static_cast<const RefBase*>(a)->GetObject() == static_cast<const RefBase*>(b)->GetObject();
    case ValueKind::Converted: {
        bool isEqual = false;
        // Both temporaries must be alive at once, hence the nesting. Values that differ in memory
        // but share a stored form count as equal.
        WithStored(type, a, [&](void* storedA) {
            WithStored(type, b, [&](void* storedB) { isEqual = Equal(*type.Item, storedA, storedB); });
        });
        return isEqual;
    }
    default: return EqualItems(type, a, b);
    }
}

// Through memcpy, because the value may be an enumeration.

int64_t GetInteger(const ValueType& type, const void* value)
{
    return WithIntegerType(type, [value](auto narrow) -> int64_t {
        // The width and sign of `narrow` decide the result: a byte of 0xFF reads as -1 if signed
        // and as 255 if not.
        std::memcpy(&narrow, value, sizeof narrow);
        return narrow;
    });
}

bool SetInteger(const ValueType& type, void* value, int64_t number)
{
    return WithIntegerType(type, [=](auto narrow) {
        // The range is checked before anything is written, so a refused number leaves the value as
        // it was. For an unsigned byte, 255 passes, while 256 and -1 return false.
        if (!std::in_range<decltype(narrow)>(number))
            return false;
        narrow = static_cast<decltype(narrow)>(number);
        std::memcpy(value, &narrow, sizeof narrow);
        return true;
    });
}
}

template <class T, class Form>
Form StoredInForm<T, Form>::ToStored(const T& value)
{
    // Colours become hex text and rotations become Euler angles. The rest keep their bits, and
    // `bit_cast` refuses to compile unless both types have the same size.
    if constexpr (std::is_same_v<T, Color>)
        return value.ToHex();
    else if constexpr (std::is_same_v<T, Quaternion>)
        return std::bit_cast<Form>(value.ToEuler());
    else
        return std::bit_cast<Form>(value);
}

template <class T, class Form>
T StoredInForm<T, Form>::FromStored(const Form& stored)
{
    if constexpr (std::is_same_v<T, Color>)
    {
        if (const std::optional<Color> color = Color::Parse(stored))
            return *color;
        // The message is worded as what was expected, because the JSON reader catches this type
        // and puts the text into its own error.
        throw std::invalid_argument("a colour like \"#ff8800\" or \"#ff880080\"");
    }
    else if constexpr (std::is_same_v<T, Quaternion>)
        return Quaternion::FromEuler(std::bit_cast<Vector3>(stored));
    else
        return std::bit_cast<T>(stored);
}

// The member bodies live in this source file, so other files can link only against the pairs
// instantiated here. A new pair needs its own line.
template struct StoredInForm<Vector2, std::array<float, 2>>;
template struct StoredInForm<Vector3, std::array<float, 3>>;
template struct StoredInForm<Vector4, std::array<float, 4>>;
template struct StoredInForm<Quaternion, std::array<float, 3>>;
template struct StoredInForm<Color, std::string>;
}
