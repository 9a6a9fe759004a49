#pragma once

// Fields are described once. A stored or sent type says RECORD(Name) in its body, and one .cpp file lists its fields:
//
//     struct Price { RECORD(Price) int Amount = 0; std::string Currency; };
//     DESCRIBE(Price, FIELD(Amount), FIELD_AS(Currency, "money"));
//
// The functions of Records.h do everything else. Components and assets use the same table through ObjectType.h.

#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Ref.h"

#include <array>
#include <typeinfo>

namespace Engine
{
class Json;
struct Color;
struct Quaternion;
struct RecordDesc;
struct Vector2;
struct Vector3;
struct Vector4;
template <class Key, class Value>
class OrderedMap;

enum class ValueKind : uint8_t
{
    Bool,
    Integer,   ///< any whole number but uint64_t, and enumerations
    Float,     ///< float or double
    Text,      ///< std::string
    Optional,  ///< std::optional
    List,      ///< std::vector or std::array
    Map,       ///< OrderedMap with text, whole number or enumeration keys
    Record,    ///< a type with a RecordDesc
    Reference, ///< Ref<T>; only asset files can name its target
    Converted, ///< a type with a StoredAs
    Any,       ///< Json
};

/// How code that knows no C++ type reaches a value. Members that do not apply to the kind are null.
struct ValueType
{
    ValueKind Kind;
    bool IsSigned = false;
    /// Holds no reference and owns no memory, so its bytes can be copied.
    bool IsPlain = false;
    uint32_t Size = 0;

    const RecordDesc* Record = nullptr;
    const EnumDesc& (*Enum)() = nullptr;
    /// The item of an optional or a list, the value of a map, or the stored form of a converted type.
    const ValueType* Item = nullptr;
    const ValueType* Key = nullptr;

    // An optional is a list of at most one item.
    size_t (*Count)(const void* container) = nullptr;
    void* (*ItemAt)(void* container, size_t index) = nullptr;
    /// Replaces the items by `count` default ones; a map is only emptied. Null for an array.
    void (*Refill)(void* container, size_t count) = nullptr;
    const void* (*KeyAt)(const void* map, size_t index) = nullptr;
    void* (*Insert)(void* map, const void* key) = nullptr;

    /// Makes a default `Key` of a map, or a default `Item` of a converted type, and lends it to `use`.
    void (*WithTemporary)(const std::function<void(void*)>& use) = nullptr;
    void (*ToStored)(const void* value, void* stored) = nullptr;
    void (*FromStored)(const void* stored, void* value) = nullptr;

    /// The object as the type a reference holds, or null.
    void* (*Cast)(Object*) = nullptr;
    const std::type_info* Target = nullptr;
};

struct FieldDesc
{
    /// A private field `_maxSpeed` is stored as "MaxSpeed" unless `keepName` is set.
    consteval FieldDesc(std::string_view name, size_t offset, const ValueType* type, bool keepName)
        : Offset(offset), Type(type)
    {
        const bool isPrivate = !keepName && name[0] == '_';
        for (const char letter : name.substr(isPrivate ? 1 : 0))
            _letters[_length++] = letter;
        if (isPrivate && _letters[0] >= 'a')
            _letters[0] -= 'a' - 'A';
    }

    std::string_view Name() const { return {_letters, _length}; }
    void* In(void* record) const { return static_cast<char*>(record) + Offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + Offset; }

    size_t Offset;
    const ValueType* Type;

private:
    char _letters[63] = {};
    uint8_t _length = 0;
};

struct RecordDesc
{
    const char* Name;
    /// In the order they are written, after those of the base.
    std::initializer_list<FieldDesc> Fields;
    /// Calls the type's public `OnLoaded()`, if it has one: it derives values after the fields were read or copied.
    void (*OnLoaded)(void* record) = nullptr;
    const RecordDesc* Base = nullptr;
    void* (*ToBase)(void* record) = nullptr;
};

/// Lets a type be stored in the form of another: give it `using Stored`, `Stored ToStored() const` and
/// `static T FromStored(const Stored&)`, or specialise this. `FromStored` refuses a value by throwing
/// `std::invalid_argument` with what it expected, such as "a colour like #ff8800".
template <class T>
struct StoredAs
{
};

template <class T>
    requires requires { typename T::Stored; }
struct StoredAs<T>
{
    using Stored = typename T::Stored;
    static Stored ToStored(const T& value) { return value.ToStored(); }
    static T FromStored(const Stored& stored) { return T::FromStored(stored); }
};

template <class T, class Form>
struct StoredInForm
{
    using Stored = Form;
    static Stored ToStored(const T& value);
    static T FromStored(const Stored& stored);
};

// clang-format off
template <> struct StoredAs<Vector2> : StoredInForm<Vector2, std::array<float, 2>> {};
template <> struct StoredAs<Vector3> : StoredInForm<Vector3, std::array<float, 3>> {};
template <> struct StoredAs<Vector4> : StoredInForm<Vector4, std::array<float, 4>> {};
template <> struct StoredAs<Quaternion> : StoredInForm<Quaternion, std::array<float, 3>> {}; // Euler angles
template <> struct StoredAs<Color> : StoredInForm<Color, std::string> {}; // "#rrggbb" or "#rrggbbaa"
// clang-format on

template <class T>
struct ValueTypeFor;

template <class T>
inline constexpr ValueType TypeOf = ValueTypeFor<T>::Make();

namespace Describing
{
template <class T>
void WithTemporary(const std::function<void(void*)>& use)
{
    T temporary{};
    use(&temporary);
}

template <class T>
consteval auto LoadedHook() -> void (*)(void*)
{
    if constexpr (requires(T& record) { record.OnLoaded(); })
        return [](void* record) { static_cast<T*>(record)->OnLoaded(); };
    else
        return nullptr;
}

template <class T, class Base>
void* ToBase(void* record)
{
    return static_cast<typename Base::Self*>(static_cast<T*>(record));
}

template <class T>
consteval ValueType WholeNumber()
{
    static_assert(!std::is_same_v<T, uint64_t>, "Whole numbers are stored within the range of int64_t");
    return {.Kind = ValueKind::Integer, .IsSigned = std::is_signed_v<T>, .IsPlain = true, .Size = sizeof(T)};
}

template <class T>
consteval ValueType Sequence()
{
    return {.Kind = ValueKind::List,
            .Size = sizeof(T),
            .Item = &TypeOf<typename T::value_type>,
            .Count = [](const void* list) { return static_cast<const T*>(list)->size(); },
            .ItemAt = [](void* list, size_t index) -> void* { return &(*static_cast<T*>(list))[index]; }};
}

template <class T>
consteval ValueType Converted()
{
    using Form = StoredAs<T>;
    using Stored = typename Form::Stored;
    return {
        .Kind = ValueKind::Converted,
        .IsPlain = std::is_trivially_copyable_v<T>,
        .Size = sizeof(T),
        .Item = &TypeOf<Stored>,
        .WithTemporary = WithTemporary<Stored>,
        .ToStored = [](const void* value,
                       void* stored) { *static_cast<Stored*>(stored) = Form::ToStored(*static_cast<const T*>(value)); },
        .FromStored =
            [](const void* stored, void* value) {
                *static_cast<T*>(value) = Form::FromStored(*static_cast<const Stored*>(stored));
            }};
}
}

template <class T>
struct ValueTypeFor
{
    static consteval ValueType Make()
    {
        if constexpr (std::is_same_v<T, bool>)
            return {.Kind = ValueKind::Bool, .IsPlain = true, .Size = sizeof(T)};
        else if constexpr (std::is_integral_v<T>)
            return Describing::WholeNumber<T>();
        else if constexpr (std::is_floating_point_v<T>)
            return {.Kind = ValueKind::Float, .IsPlain = true, .Size = sizeof(T)};
        else if constexpr (std::is_same_v<T, std::string>)
            return {.Kind = ValueKind::Text, .Size = sizeof(T)};
        else if constexpr (std::is_same_v<T, Json>)
            return {.Kind = ValueKind::Any, .Size = sizeof(T)};
        else if constexpr (std::is_enum_v<T>)
        {
            ValueType type = Describing::WholeNumber<std::underlying_type_t<T>>();
            if constexpr (requires { DescOf(T{}); })
                type.Enum = []() -> const EnumDesc& { return DescOf(T{}); };
            return type;
        }
        else if constexpr (requires { typename StoredAs<T>::Stored; })
            return Describing::Converted<T>();
        else
            return {.Kind = ValueKind::Record, .Size = sizeof(T), .Record = &T::Desc};
    }
};

template <class T, size_t Length>
struct ValueTypeFor<std::array<T, Length>>
{
    static consteval ValueType Make() { return Describing::Sequence<std::array<T, Length>>(); }
};

template <class T>
struct ValueTypeFor<std::vector<T>>
{
    static consteval ValueType Make()
    {
        ValueType type = Describing::Sequence<std::vector<T>>();
        type.Refill = [](void* list, size_t count) { *static_cast<std::vector<T>*>(list) = std::vector<T>(count); };
        return type;
    }
};

template <class T>
struct ValueTypeFor<std::optional<T>>
{
    using Optional = std::optional<T>;

    static void Refill(void* optional, size_t count)
    {
        static_cast<Optional*>(optional)->reset();
        if (count > 0)
            static_cast<Optional*>(optional)->emplace(T());
    }

    static consteval ValueType Make()
    {
        return {
            .Kind = ValueKind::Optional,
            .Size = sizeof(Optional),
            .Item = &TypeOf<T>,
            .Count = [](const void* optional) -> size_t { return static_cast<const Optional*>(optional)->has_value(); },
            .ItemAt = [](void* optional, size_t) -> void* { return &**static_cast<Optional*>(optional); },
            .Refill = Refill};
    }
};

template <class K, class V>
struct ValueTypeFor<OrderedMap<K, V>>
{
    using Map = OrderedMap<K, V>;

    static consteval ValueType Make()
    {
        return {
            .Kind = ValueKind::Map,
            .Size = sizeof(Map),
            .Item = &TypeOf<V>,
            .Key = &TypeOf<K>,
            .Count = [](const void* map) -> size_t { return static_cast<const Map*>(map)->Count(); },
            .ItemAt = [](void* map, size_t index) -> void* { return &static_cast<Map*>(map)->EntryAt(index).Value; },
            .Refill = [](void* map, size_t) { static_cast<Map*>(map)->Clear(); },
            .KeyAt = [](const void* map, size_t index) -> const void* {
                return &static_cast<const Map*>(map)->EntryAt(index).Key;
            },
            .Insert = [](void* map, const void* key) -> void* {
                return &(*static_cast<Map*>(map))[*static_cast<const K*>(key)];
            },
            .WithTemporary = Describing::WithTemporary<K>};
    }
};

template <class T>
struct ValueTypeFor<Ref<T>>
{
    static consteval ValueType Make()
    {
        return {.Kind = ValueKind::Reference,
                .Size = sizeof(Ref<T>),
                .Cast = [](Object* object) -> void* { return dynamic_cast<std::remove_const_t<T>*>(object); },
                .Target = &typeid(T)};
    }
};
}

/// Stands in the body of a type whose fields are described. What follows it is public.
#define RECORD(Type)                                                                                                   \
public:                                                                                                                \
    using Self = Type;                                                                                                 \
    static const ::Engine::RecordDesc Desc;

/// Lists the described fields of a type with a `RECORD`. It stands in a .cpp file, in the type's namespace.
#define DESCRIBE(Type, ...)                                                                                            \
    constinit const ::Engine::RecordDesc Type::Desc = {#Type, {__VA_ARGS__}, ::Engine::Describing::LoadedHook<Type>()}

/// Like `DESCRIBE`, for a type that also has the described fields of `Base`, or of its nearest described ancestor.
#define DESCRIBE_DERIVED(Type, Base, ...)                                                                              \
    constinit const ::Engine::RecordDesc Type::Desc = {#Type,                                                          \
                                                       {__VA_ARGS__},                                                  \
                                                       ::Engine::Describing::LoadedHook<Type>(),                       \
                                                       &Base::Desc,                                                    \
                                                       ::Engine::Describing::ToBase<Type, Base>}

#define FIELD(member)                                                                                                  \
    ::Engine::FieldDesc(#member, offsetof(Self, member), &::Engine::TypeOf<decltype(Self::member)>, false)
#define FIELD_AS(member, name)                                                                                         \
    ::Engine::FieldDesc(name, offsetof(Self, member), &::Engine::TypeOf<decltype(Self::member)>, true)
