#include "Runtime/ObjectStream.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Records.h"

#include <bit>
#include <map>

namespace Game::ObjectStream
{
namespace
{
static_assert(std::endian::native == std::endian::little, "Numbers are copied as they lie in memory");

enum class Tag : uint8_t
{
    Header = 0,
    ClassWithId = 1, ///< another object of a class described earlier
    SystemClass = 4,
    Class = 5,
    String = 6,
    Null = 10,
    End = 11,
    Library = 12,
};

enum class MemberKind : uint8_t
{
    Primitive = 0,
    String = 1,
    Class = 4,
};

enum class Primitive : uint8_t
{
    None = 0,
    Boolean = 1,
    Double = 6,
    Int32 = 8,
    Int64 = 9,
    Single = 11,
};

constexpr int32_t RootId = 1;
constexpr int32_t LibraryId = 2;
constexpr int32_t NoHeadersId = -1;
constexpr int32_t MajorVersion = 1;
constexpr std::string_view LibraryName = "Varnholt";
/// Readers take the number of any enumeration, so all are written under one name.
constexpr std::string_view EnumName = "Enumeration";
/// The one member of a boxed number, and of an enumeration.
constexpr std::string_view BoxMember = "m_value";
constexpr std::string_view EnumMember = "value__";
/// A record's members may be enumerations, which are objects too, and nothing deeper.
constexpr int DeepestObject = 2;
// A text's length comes in groups of seven bits, the lowest first.
constexpr int LengthGroupBits = 7;
constexpr uint8_t MoreLengthGroups = 0x80;
constexpr int LongestLengthBits = 35;

struct PrimitiveForm
{
    Primitive Code;
    std::string_view BoxName;
    ValueKind Kind;
    uint32_t Size;
};

constexpr PrimitiveForm PrimitiveForms[] = {
    {Primitive::Boolean, "System.Boolean", ValueKind::Bool, 1},
    {Primitive::Int32, "System.Int32", ValueKind::Integer, 4},
    {Primitive::Int64, "System.Int64", ValueKind::Integer, 8},
    {Primitive::Single, "System.Single", ValueKind::Float, 4},
    {Primitive::Double, "System.Double", ValueKind::Float, 8},
};

const PrimitiveForm& FormOf(const ValueType& type)
{
    for (const PrimitiveForm& form : PrimitiveForms)
    {
        if (form.Kind == type.Kind && form.Size == type.Size)
            return form;
    }
    throw std::logic_error("A saved value must be a bool, a 32- or 64-bit number, a text, or a flat record of those");
}

class Writer
{
public:
    std::string Write(const ValueType& type, const void* value)
    {
        Put(Tag::Header, RootId, NoHeadersId, MajorVersion, int32_t{0});
        if (type.Enum || type.Record)
            Put(Tag::Library, LibraryId, LibraryName);

        if (type.Record)
            PutRecord(*type.Record, value);
        else if (type.Enum || type.Kind == ValueKind::Text)
            PutMemberValue(type, value, RootId);
        else
            PutBox(type, value);
        Put(Tag::End);
        return std::move(_bytes);
    }

private:
    void PutBox(const ValueType& type, const void* value)
    {
        const PrimitiveForm& form = FormOf(type);
        Put(Tag::SystemClass, RootId, form.BoxName, int32_t{1}, BoxMember, MemberKind::Primitive, form.Code);
        PutBytes(value, type.Size);
    }

    void PutRecord(const RecordDesc& desc, const void* record)
    {
        if (desc.Base)
            throw std::logic_error("A saved record must list all of its fields itself");
        Put(Tag::Class, RootId, std::string_view(desc.Name), static_cast<int32_t>(desc.Fields.size()));
        for (const FieldDesc& field : desc.Fields)
            Put(field.Name());
        for (const FieldDesc& field : desc.Fields)
            Put(KindOf(*field.Type));
        for (const FieldDesc& field : desc.Fields)
        {
            if (field.Type->Enum)
                Put(EnumName, LibraryId);
            else if (field.Type->Kind != ValueKind::Text)
                Put(FormOf(*field.Type).Code);
        }
        Put(LibraryId);

        int32_t id = LibraryId;
        for (const FieldDesc& field : desc.Fields)
        {
            ++id;
            PutMemberValue(*field.Type, field.In(record), field.Type->Enum ? -id : id); // negative: held by value
        }
    }

    void PutMemberValue(const ValueType& type, const void* value, int32_t id)
    {
        if (type.Kind == ValueKind::Text)
            return Put(Tag::String, id, std::string_view(*static_cast<const std::string*>(value)));
        if (type.Enum)
            Put(Tag::Class, id, EnumName, int32_t{1}, EnumMember, MemberKind::Primitive, FormOf(type).Code, LibraryId);
        PutBytes(value, type.Size);
    }

    static MemberKind KindOf(const ValueType& type)
    {
        if (type.Enum)
            return MemberKind::Class;
        return type.Kind == ValueKind::Text ? MemberKind::String : MemberKind::Primitive;
    }

    template <class... Parts>
    void Put(Parts... parts)
    {
        (PutOne(parts), ...);
    }

    template <class Number>
    void PutOne(Number number)
    {
        PutBytes(&number, sizeof number);
    }

    void PutOne(std::string_view text)
    {
        size_t length = text.size();
        for (; length >= MoreLengthGroups; length >>= LengthGroupBits)
            _bytes += static_cast<char>(length | MoreLengthGroups);
        _bytes += static_cast<char>(length);
        _bytes += text;
    }

    void PutBytes(const void* bytes, size_t count) { _bytes.append(static_cast<const char*>(bytes), count); }

    std::string _bytes;
};

/// Reads a stream into JSON values: boxed numbers and enumerations as their numbers, other classes as objects.
class Reader
{
public:
    explicit Reader(std::string_view bytes) : _rest(bytes) {}

    Json ReadRoot()
    {
        Require(Take<Tag>() == Tag::Header, "a stream header");
        TakeBytes(2 * sizeof(int32_t)); // the ids of the root and of the headers
        Require(Take<int32_t>() == MajorVersion && Take<int32_t>() == 0, "version 1.0");
        Json root = TakeObject(1);
        Require(Take<Tag>() == Tag::End, "the end of the stream");
        return root;
    }

    /// Without its namespace and outer classes.
    std::string_view RootClassName() const { return _rootClass.substr(_rootClass.find_last_of(".+") + 1); }

private:
    struct Member
    {
        std::string_view Name;
        MemberKind Kind = MemberKind::Primitive;
        Primitive Code = Primitive::None;
    };

    Json TakeObject(int depth)
    {
        Tag tag = Take<Tag>();
        for (; tag == Tag::Library; tag = Take<Tag>())
        {
            Take<int32_t>();
            TakeText();
        }
        if (tag == Tag::Null)
            return {};
        const auto id = Take<int32_t>();
        if (tag == Tag::String)
            return TakeText();

        Require(depth <= DeepestObject, "a flat record");
        if (tag == Tag::ClassWithId)
        {
            const auto described = _classes.find(Take<int32_t>());
            Require(described != _classes.end(), "a class that was described before");
            return TakeMembers(described->second, depth);
        }
        Require(tag == Tag::Class || tag == Tag::SystemClass, "a text or an object");
        const std::string_view className = TakeText();
        if (depth == 1)
            _rootClass = className;
        const auto [described, isNew] = _classes.emplace(id, TakeMemberTypes());
        Require(isNew, "an id that is not in use");
        if (tag == Tag::Class)
            Take<int32_t>(); // its library
        return TakeMembers(described->second, depth);
    }

    std::vector<Member> TakeMemberTypes()
    {
        std::vector<Member> members;
        for (auto count = Take<int32_t>(); count > 0; --count)
            members.push_back({TakeText()});
        for (Member& member : members)
            member.Kind = Take<MemberKind>();
        for (Member& member : members)
        {
            if (member.Kind == MemberKind::Primitive)
                member.Code = Take<Primitive>();
            else if (member.Kind == MemberKind::Class)
            {
                TakeText();
                Take<int32_t>();
            }
            else
                Require(member.Kind == MemberKind::String, "a number, text or enumeration as a member");
        }
        return members;
    }

    Json TakeMembers(const std::vector<Member>& members, int depth)
    {
        if (members.size() == 1 && (members[0].Name == BoxMember || members[0].Name == EnumMember))
            return TakePrimitive(members[0].Code);
        Json object = Json::Object();
        for (const Member& member : members)
            object.Add(member.Name,
                       member.Kind == MemberKind::Primitive ? TakePrimitive(member.Code) : TakeObject(depth + 1));
        return object;
    }

    Json TakePrimitive(Primitive code)
    {
        switch (code)
        {
        case Primitive::Boolean: return Take<uint8_t>() != 0;
        case Primitive::Int32: return Take<int32_t>();
        case Primitive::Int64: return Take<int64_t>();
        case Primitive::Single: return static_cast<double>(Take<float>());
        case Primitive::Double: return Take<double>();
        default: throw Unexpected("a bool or a 32- or 64-bit number");
        }
    }

    std::string_view TakeText()
    {
        size_t length = 0;
        for (int shift = 0; shift < LongestLengthBits; shift += LengthGroupBits)
        {
            const auto group = Take<uint8_t>();
            length |= static_cast<size_t>(group & ~MoreLengthGroups) << shift;
            if (group < MoreLengthGroups)
                return TakeBytes(length);
        }
        throw Unexpected("the length of a text");
    }

    template <class Number>
    Number Take()
    {
        Number number;
        TakeBytes(sizeof number).copy(reinterpret_cast<char*>(&number), sizeof number);
        return number;
    }

    std::string_view TakeBytes(size_t count)
    {
        Require(count <= _rest.size(), "more bytes");
        const std::string_view taken = _rest.substr(0, count);
        _rest.remove_prefix(count);
        return taken;
    }

    void Require(bool holds, std::string_view expected) const
    {
        if (!holds)
            throw Unexpected(expected);
    }

    std::runtime_error Unexpected(std::string_view expected) const
    {
        return std::runtime_error(Format("expected {0}, {1} bytes before the end", expected, _rest.size()));
    }

    std::string_view _rest;
    std::string_view _rootClass;
    std::map<int32_t, std::vector<Member>> _classes;
};
}

std::string Write(const ValueType& type, const void* value)
{
    return Writer().Write(type, value);
}

void Read(std::string_view bytes, const ValueType& type, void* value)
{
    Reader reader(bytes);
    const Json root = reader.ReadRoot();
    if (root.IsNull() && (type.Record || type.Kind == ValueKind::Text))
        return;
    if (root.IsNull() || (root.IsText() && type.Kind != ValueKind::Text))
        throw std::runtime_error("expected a value of the saved type, found a text or nothing");
    if (type.Record && reader.RootClassName() != type.Record->Name)
        throw std::runtime_error(Format("expected a {0}, found another type", type.Record->Name));

    const Json before = Records::Write(type, value);
    try
    {
        Records::Read(root, type, value);
    }
    catch (const JsonError&)
    {
        Records::Read(before, type, value);
        throw;
    }
}
}
