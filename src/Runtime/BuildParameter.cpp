/*
 * Turns a command line into settings. A parameter pairs a name, without its dash, with a function
 * that takes the raw text; the factories build such pairs, and the parser walks over neighbouring
 * arguments, finds the pair by name and calls its function.
 */
#include "Runtime/BuildParameter.h"

#include "Engine/Base/Text.h"
#include "Runtime/Log.h"

#include <algorithm>
#include <fstream>

namespace Game
{
BuildParameter IntBuildParameter(std::string name, std::function<void(int)> apply)
{
    return {std::move(name), [apply = std::move(apply)](const std::string& value) {
                if (const std::optional<int> number = Text::ParseInt(value))
                    apply(*number);
                else
                    Log::Error("Failed to parse 'Int32' from '" + value + "'");
            }};
}

BuildParameter StringBuildParameter(std::string name, std::function<void(const std::string&)> apply)
{
    return {std::move(name), std::move(apply)};
}

void BuildParametersParser::ParseArguments(std::span<const std::string> arguments,
                                           std::span<const BuildParameter> buildParameters)
{
    // The bound is written as i + 1 because size() - 1 would wrap round for an empty list.
    for (size_t i = 0; i + 1 < arguments.size(); ++i)
    {
        const std::string& value = arguments[i + 1];
        // The walk moves on by one argument, so in "-a -b 3" the first pair is skipped and "-b 3"
        // is still applied.
        if (!arguments[i].starts_with('-') || value.starts_with('-'))
            continue;
        const auto parameter = std::ranges::find(buildParameters, arguments[i].substr(1), &BuildParameter::Name);
        if (parameter != buildParameters.end())
            parameter->Parse(value);
    }
}

void BuildParametersParser::ParseCommandLineArguments(std::span<const BuildParameter> buildParameters)
{
    std::ifstream commandLine("/proc/self/cmdline");
    std::vector<std::string> arguments;
    // Linux ends each argument in this file with a null character, so spaces within an argument
    // survive.
    for (std::string argument; std::getline(commandLine, argument, '\0');)
        arguments.push_back(argument);
    ParseArguments(arguments, buildParameters);
}
}
