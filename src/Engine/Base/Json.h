#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
/// JSON that cannot be read, or is not of the shape expected. The text says what was expected, what came, and where.
class JsonError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// A JSON value of any shape, with members in their order. For a known shape, describe a record (RecordDesc.h).
class Json
{
public:
    enum class Kind : uint8_t
    {
        Null,
        Bool,
        Integer,
        Number,
        Text,
        List,
        Object,
    };

    enum class Syntax
    {
        Standard,
        HandWritten, ///< comments and trailing commas are allowed
    };

    /// Deeper nesting is refused, so that nothing which walks a value can run out of stack.
    static constexpr size_t MaxDepth = 128;

    /// Throws `JsonError`.
    static Json Parse(std::string_view text, Syntax syntax = Syntax::Standard);

    Json() = default;
    Json(bool value) : _kind(Kind::Bool), _integer(value) {}
    Json(int value) : _kind(Kind::Integer), _integer(value) {}
    Json(int64_t value) : _kind(Kind::Integer), _integer(value) {}
    /// The number is written with the fewest digits that give the same float back.
    Json(float value);
    Json(double value) : _kind(Kind::Number), _number(value) {}
    Json(std::string value) : _kind(Kind::Text), _text(std::move(value)) {}
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    static Json List(std::initializer_list<Json> items = {});
    static Json Object(std::initializer_list<std::pair<std::string_view, Json>> members = {});

    Kind GetKind() const { return _kind; }
    bool IsNull() const { return _kind == Kind::Null; }
    bool IsText() const { return _kind == Kind::Text; }
    bool IsList() const { return _kind == Kind::List; }
    bool IsObject() const { return _kind == Kind::Object; }

    // Each throws `JsonError` if the value is of another kind.
    bool AsBool() const;
    int64_t AsInteger() const;
    double AsNumber() const;
    const std::string& AsText() const;
    std::span<const Json> Items() const;
    /// The members of an object; each knows its `Name`.
    std::span<const Json> Members() const;

    /// The member of that name; null if there is none, or if this is no object.
    const Json* Find(std::string_view name) const;
    /// The member of that name, or a null value if there is none: `reply["error"]["code"]`.
    const Json& operator[](std::string_view name) const;

    /// Appends to a list.
    Json& Add(Json item);
    /// Replaces or appends a member of an object.
    Json& Set(std::string_view name, Json value);
    /// Appends a member whose name is known to be new.
    Json& Add(std::string_view name, Json value);

    const std::string& Name() const { return _name; }
    /// The line of the parsed text on which the value starts; 0 for a value made by code.
    int Line() const { return _line; }

    /// Numbers that are not finite are written as null.
    std::string ToText() const;
    std::string ToIndentedText() const;

    /// An error that names this value's line.
    JsonError Error(const std::string& reason) const;
    /// The error for finding this value where `expected` should stand.
    JsonError Unexpected(std::string_view expected) const;

    /// Members are compared in their order.
    bool operator==(const Json& other) const;

private:
    friend class JsonBuilder;

    Kind _kind = Kind::Null;
    int _line = 0;
    union {
        int64_t _integer = 0;
        double _number;
    };
    std::string _name;
    std::string _text;
    std::vector<Json> _children;
};
}
