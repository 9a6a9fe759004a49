/*
 * Reads, holds and writes JSON. `Parse` runs the RapidJSON reader, whose events make `JsonBuilder`
 * stack up values and fold them into their containers; `ToText` goes the other way, with `Emit`
 * walking the value and driving a RapidJSON writer. Lists and objects share one vector of
 * children, and a member carries its own name, so objects are searched in order. The line noted
 * while parsing lets later errors say where a value of the wrong kind stood.
 */
#include "Engine/Base/Json.h"

#include <charconv>
#include <cmath>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>

namespace Engine
{
/// Builds values from the parser's events. Finished values wait on a stack until their list or object ends.
class JsonBuilder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, JsonBuilder>
{
public:
    explicit JsonBuilder(std::string_view text) : _text(text), _stream(text.data(), text.size()) {}

    template <unsigned SyntaxFlags>
    Json Build()
    {
        const rapidjson::ParseResult result = rapidjson::Reader().Parse<SyntaxFlags>(_stream, *this);
        // A handler stops the parser by returning false, and only `Open` does so, when the nesting
        // is too deep.
        if (result.Code() == rapidjson::kParseErrorTermination)
            Fail("Nested deeper than " + std::to_string(Json::MaxDepth) + " levels.");
        if (result.IsError())
            Fail(rapidjson::GetParseError_En(result.Code()));
        // The stream marks its end with a zero byte, so a real one in the text would pass for the
        // end and hide what follows.
        if (_stream.Tell() != _text.size())
            Fail("Expected the end of the text, found a zero byte.");
        return std::move(_values.back());
    }

    bool Null() { return Push({}); }
    bool Bool(bool value) { return Push(value); }
    bool Int(int value) { return Push(value); }
    bool Uint(unsigned value) { return Push(int64_t{value}); }
    bool Int64(int64_t value) { return Push(value); }
    bool Uint64(uint64_t value)
    {
        // From 9223372036854775808 on the number no longer fits and becomes a double, which may
        // lose its last digits.
        return std::in_range<int64_t>(value) ? Push(static_cast<int64_t>(value)) : Push(static_cast<double>(value));
    }
    /// The parser rounds badly, and in its precise mode it reads "0e40" as anything but zero. So the text is read anew.
    bool Double(double value)
    {
        const std::string_view read = _text.substr(0, _stream.Tell());
        // The stream stands just behind the number, so the start is found backwards; if the number
        // is the whole text, npos + 1 gives 0. For a number out of range `from_chars` leaves the
        // parser's value as it is.
        const size_t start = read.find_last_not_of("0123456789+-.eE") + 1;
        std::from_chars(read.data() + start, read.data() + read.size(), value);
        return Push(value);
    }
    bool String(const char* text, size_t length, bool) { return Push(std::string(text, length)); }
    bool Key(const char* text, size_t length, bool)
    {
        // Waits for the value that follows; `Push` takes it and leaves it empty, so list items
        // have no name.
        _nextName.assign(text, length);
        return true;
    }
    bool StartObject() { return Open(Json::Object()); }
    bool StartArray() { return Open(Json::List()); }
    bool EndObject(size_t count) { return Close(count); }
    bool EndArray(size_t count) { return Close(count); }

private:
    bool Push(Json&& value)
    {
        // No JSON text holds a raw line break, so the line reached here is also the one where the
        // value starts.
        value._line = CurrentLine();
        value._name = std::exchange(_nextName, {});
        _values.push_back(std::move(value));
        return true;
    }

    bool Open(Json&& container) { return ++_depth <= Json::MaxDepth && Push(std::move(container)); }

    bool Close(size_t count)
    {
        // Names are not on the stack, so the last `count` values are the children and the one
        // below them is their container. At the inner end of `[1, [2, 3]]` the stack is outer, 1,
        // inner, 2, 3: the last two move into inner, which stays.
        const auto first = _values.end() - static_cast<ptrdiff_t>(count);
        (first - 1)->_children.assign(std::make_move_iterator(first), std::make_move_iterator(_values.end()));
        _values.erase(first, _values.end());
        --_depth;
        return true;
    }

    int CurrentLine()
    {
        // Goes on from where the last call stopped, so each character is looked at once however
        // many values there are.
        for (const size_t end = _stream.Tell(); _counted < end; ++_counted)
            _line += _text[_counted] == '\n';
        return _line;
    }

    [[noreturn]] void Fail(const std::string& reason)
    {
        const bool isCutOff = _stream.Tell() >= _text.size();
        throw JsonError("line " + std::to_string(CurrentLine()) + ": " + (isCutOff ? "The text ends too early. " : "") +
                        reason);
    }

    std::string_view _text;
    rapidjson::MemoryStream _stream;
    std::vector<Json> _values;
    std::string _nextName;
    size_t _depth = 0;
    size_t _counted = 0;
    int _line = 1;
};

namespace
{
template <class Writer>
void Emit(const Json& value, Writer& writer)
{
    switch (value.GetKind())
    {
    case Json::Kind::Null: writer.Null(); break;
    case Json::Kind::Bool: writer.Bool(value.AsBool()); break;
    case Json::Kind::Integer: writer.Int64(value.AsInteger()); break;
    case Json::Kind::Number: std::isfinite(value.AsNumber()) ? writer.Double(value.AsNumber()) : writer.Null(); break;
    case Json::Kind::Text: writer.String(value.AsText().data(), value.AsText().size()); break;
    case Json::Kind::List:
        writer.StartArray();
        for (const Json& item : value.Items())
            Emit(item, writer);
        writer.EndArray();
        break;
    case Json::Kind::Object:
        writer.StartObject();
        for (const Json& member : value.Members())
        {
            writer.Key(member.Name().data(), member.Name().size());
            Emit(member, writer);
        }
        writer.EndObject();
        break;
    }
}

template <class Writer>
std::string TextOf(const Json& value)
{
    rapidjson::StringBuffer buffer;
    Writer writer(buffer);
    Emit(value, writer);
    return {buffer.GetString(), buffer.GetSize()};
}
}

Json Json::Parse(std::string_view text, Syntax syntax)
{
    JsonBuilder builder(text);
    if (syntax == Syntax::HandWritten)
        return builder.Build<rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag>();
    return builder.Build<rapidjson::kParseNoFlags>();
}

Json::Json(float value) : _kind(Kind::Number), _number(value)
{
    char digits[32];
    // Widening 0.1f directly gives 0.10000000149011612; going through its shortest text gives the
    // double 0.1.
    std::from_chars(digits, std::to_chars(digits, std::end(digits), value).ptr, _number);
}

Json Json::List(std::initializer_list<Json> items)
{
    Json list;
    list._kind = Kind::List;
    for (const Json& item : items)
        list.Add(item);
    return list;
}

Json Json::Object(std::initializer_list<std::pair<std::string_view, Json>> members)
{
    Json object;
    object._kind = Kind::Object;
    for (const auto& [name, value] : members)
        object.Add(name, value);
    return object;
}

bool Json::AsBool() const
{
    if (_kind != Kind::Bool)
        throw Unexpected("true or false");
    return _integer != 0;
}

int64_t Json::AsInteger() const
{
    if (_kind == Kind::Integer)
        return _integer;
    // Up to 2^53 a double tells all whole numbers apart; beyond it the value may already be a
    // neighbour. So 3.0 passes, while 3.5, NaN and infinity throw.
    constexpr double largestExact = 9007199254740992.0;
    if (_kind != Kind::Number || std::trunc(_number) != _number || std::abs(_number) > largestExact)
        throw Unexpected("a whole number");
    return static_cast<int64_t>(_number);
}

double Json::AsNumber() const
{
    if (_kind == Kind::Integer)
        return static_cast<double>(_integer);
    if (_kind != Kind::Number)
        throw Unexpected("a number");
    return _number;
}

const std::string& Json::AsText() const
{
    if (!IsText())
        throw Unexpected("a text");
    return _text;
}

std::span<const Json> Json::Items() const
{
    if (!IsList())
        throw Unexpected("a list");
    return _children;
}

std::span<const Json> Json::Members() const
{
    if (!IsObject())
        throw Unexpected("an object");
    return _children;
}

// Names may occur twice, as neither the parser nor `Add` checks; the first one wins.
const Json* Json::Find(std::string_view name) const
{
    if (IsObject())
        for (const Json& member : _children)
            if (member._name == name)
                return &member;
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const
{
    // Shared by all failed look-ups, so it outlives the call, and a chain of names ends in null
    // and not in an error.
    static const Json missing{};
    const Json* member = Find(name);
    return member ? *member : missing;
}

Json& Json::Add(Json item)
{
    if (!IsList())
        throw Unexpected("a list");
    // The item may have been a member elsewhere, and a leftover name would make equal lists differ
    // in `operator==`.
    item._name.clear();
    return _children.emplace_back(std::move(item));
}

Json& Json::Add(std::string_view name, Json value)
{
    if (!IsObject())
        throw Unexpected("an object");
    value._name = name;
    return _children.emplace_back(std::move(value));
}

Json& Json::Set(std::string_view name, Json value)
{
    Json* existing = const_cast<Json*>(Find(name));
    if (!existing)
        return Add(name, std::move(value));
    value._name = name;
    return *existing = std::move(value);
}

std::string Json::ToText() const
{
    return TextOf<rapidjson::Writer<rapidjson::StringBuffer>>(*this);
}

std::string Json::ToIndentedText() const
{
    return TextOf<rapidjson::PrettyWriter<rapidjson::StringBuffer>>(*this);
}

JsonError Json::Error(const std::string& reason) const
{
    return JsonError(_line > 0 ? "line " + std::to_string(_line) + ": " + reason : reason);
}

JsonError Json::Unexpected(std::string_view expected) const
{
    constexpr size_t longestQuote = 80;
    // Quotes only what stays short: containers are summed up, and a text over 80 bytes is not
    // shown.
    const std::string found = IsObject()                    ? "an object"
                              : IsList()                    ? "a list of " + std::to_string(_children.size())
                              : _text.size() > longestQuote ? "a long text"
                                                            : ToText();
    return Error("expected " + std::string(expected) + ", found " + found);
}

bool Json::operator==(const Json& other) const
{
    const auto isNumeric = [](Kind kind) { return kind == Kind::Integer || kind == Kind::Number; };
    // Integer 1 equals Number 1.0, so the kinds may differ here. Two Numbers also go this way,
    // since comparing `_integer` would compare their bits and tell 0.0 from -0.0.
    if (_kind != other._kind || _kind == Kind::Number)
        return isNumeric(_kind) && isNumeric(other._kind) && AsNumber() == other.AsNumber();
    // The fields a kind does not use keep their defaults, so all can be compared; lines are left
    // out.
    return _integer == other._integer && _text == other._text &&
           std::equal(_children.begin(), _children.end(), other._children.begin(), other._children.end(),
                      [](const Json& a, const Json& b) { return a._name == b._name && a == b; });
}
}
