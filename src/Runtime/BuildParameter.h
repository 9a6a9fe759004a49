#pragma once

#include <functional>
#include <span>
#include <string>

namespace Game
{
/// A setting taken from the command line as the pair `-name value`.
struct BuildParameter
{
    std::string Name;
    /// Applies the value, or logs that it does not parse.
    std::function<void(const std::string& value)> Parse;
};

BuildParameter IntBuildParameter(std::string name, std::function<void(int)> apply);
BuildParameter StringBuildParameter(std::string name, std::function<void(const std::string&)> apply);

namespace BuildParametersParser
{
/// Applies the pairs in the order in which they stand. Every argument that begins with "-" is a name, so no value can.
/// Unknown names, names without a value and stray values are passed over.
void ParseArguments(std::span<const std::string> arguments, std::span<const BuildParameter> buildParameters);
/// Applies the arguments of this process.
void ParseCommandLineArguments(std::span<const BuildParameter> buildParameters);
}
}
