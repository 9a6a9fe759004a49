/*
 * Keeps a list of the program's options, sorted by name, which each option joins as it is
 * constructed. `Parse` looks arguments up in it and stores the values in the options themselves,
 * where `Forget` clears them again.
 */
#include "Engine/Host/CommandLine.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Loop.h"

#include <algorithm>

namespace Engine
{
namespace
{
// `constinit` makes the list ready before constructors of constants in other files run, whatever
// their order.
constinit std::vector<const CommandLineOption*> options;

const LoopHook reset(Phase::EndSystems, CommandLine::Forget);
}

CommandLineOption::CommandLineOption(std::string name, std::string valueName, std::string help)
    : _name(std::move(name)), _valueName(std::move(valueName)), _help(std::move(help))
{
    // The list keeps the address, so an option must stay where it was constructed.
    options.insert(std::ranges::upper_bound(options, _name, {}, &CommandLineOption::_name), this);
}

void CommandLine::Parse(std::span<const std::string> arguments)
{
    for (size_t i = 0; i < arguments.size(); ++i)
    {
        const auto found = std::ranges::find(options, arguments[i], &CommandLineOption::_name);
        if (found == options.end())
            throw std::invalid_argument(Format("There is no option \"{0}\"; --help lists them", arguments[i]));
        const CommandLineOption& option = **found;
        // A switch gets a value too, since `IsGiven` asks only whether there is one.
        if (option._valueName.empty())
            option._value = "";
        else if (i + 1 < arguments.size() && !arguments[i + 1].starts_with("--"))
            option._value = arguments[++i];
        else
            throw std::invalid_argument(Format("{0} must be followed by {1}", option._name, option._valueName));
    }
}

std::string CommandLine::Help()
{
    std::string lines;
    for (const CommandLineOption* option : options)
        lines += Format("  {0,-20} {1}\n", option->_name + " " + option->_valueName, option->_help);
    return lines;
}

void CommandLine::Forget()
{
    for (const CommandLineOption* option : options)
        option->_value.reset();
}
}
