#pragma once

#include <optional>
#include <span>
#include <string>

namespace Engine
{
/// An option of the program, as a constant in the .cpp file that acts on it:
///
///     const CommandLineOption page("--page", "NAME", "the page of the gallery to begin with");
class CommandLineOption
{
public:
    /// An empty `valueName` makes it a switch.
    CommandLineOption(std::string name, std::string valueName, std::string help);

    bool IsGiven() const { return _value.has_value(); }
    const std::optional<std::string>& Value() const { return _value; }

private:
    friend class CommandLine;

    std::string _name;
    std::string _valueName;
    std::string _help;
    mutable std::optional<std::string> _value;
};

/// Gives all options their values, which they keep until `Loop::Reset`.
class CommandLine
{
public:
    /// Takes the arguments without the program's name. Throws `std::invalid_argument` for an unknown option or a
    /// missing value.
    static void Parse(std::span<const std::string> arguments);
    /// One line for each option.
    static std::string Help();
    static void Forget();
};
}
