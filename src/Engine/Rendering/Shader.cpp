/*
 * Turns the text of a ".glsl" file into a shader whose source is kept whole and whose properties
 * are read once, in the constructor. Each line that starts with "uniform " is split into words,
 * checked against the known types and given its default numbers. One unreadable line throws, so no
 * half-read shader comes into being.
 */
#include "Engine/Rendering/Shader.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
const Catalogue::FileFormat glsl(".glsl", [](std::string text) { return std::make_unique<Shader>(std::move(text)); });

/// By how many numbers they have.
constexpr std::array<std::string_view, 5> PropertyTypes{"sampler2D", "float", "vec2", "vec3", "vec4"};

// Makes "uniform vec2 Speed = vec2(1, 0)" into uniform, vec2, Speed, vec2, 1, 0. Neighbouring
// separators leave empty words, which are erased.
std::vector<std::string> WordsOf(std::string declaration)
{
    std::ranges::replace_if(declaration, [](char c) { return c == '=' || c == '(' || c == ')' || c == ','; }, ' ');
    std::vector<std::string> words = Text::Split(declaration, ' ');
    std::erase(words, "");
    return words;
}

Shader::Property ReadProperty(const std::string& line)
{
    const std::invalid_argument refusal(
        Format("expected a property like \"uniform vec2 Speed = vec2(1, 0);\", got \"{0}\"", line));
    const std::vector<std::string> words = WordsOf(line.substr(0, line.find(';')));
    // The place in the list doubles as the size: "vec3" is found at 3, "sampler2D" at 0.
    const auto type = words.size() < 3 ? PropertyTypes.end() : std::ranges::find(PropertyTypes, words[1]);
    if (type == PropertyTypes.end())
        throw refusal;

    Shader::Property property{words[2], words[2], static_cast<int>(type - PropertyTypes.begin())};
    std::vector<float> numbers;
    // After the name only numbers and the type's own word may follow, as in `vec2(1, 0)`.
    for (const std::string& word : std::span(words).subspan(3))
        if (const std::optional<float> number = Text::ParseFloat(word))
            numbers.push_back(*number);
        else if (word != *type)
            throw refusal;
    // As in the language, a single number fills all places.
    for (int i = 0; i < property.Size && !numbers.empty(); ++i)
        property.Default[i] = numbers[std::min<size_t>(i, numbers.size() - 1)];
    return property;
}
}

Shader::Shader(std::string source) : _source(std::move(source))
{
    for (const std::string& line : Text::Split(_source, '\n'))
        if (line.starts_with("uniform "))
            _properties.push_back(ReadProperty(line));
}

const Shader::Property* Shader::Find(PropertyId id) const
{
    const auto found = std::ranges::find(_properties, id, &Property::Id);
    return found == _properties.end() ? nullptr : &*found;
}
}
