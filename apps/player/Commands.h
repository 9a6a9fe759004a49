#pragma once

#include <span>
#include <string>

namespace Game
{
class Session;

/// One line for each command.
std::string DescribeCommands();
/// Whether `words` are a command with the right number of arguments.
bool IsCommand(std::span<const std::string> words);
/// Throws `std::runtime_error` with the reason if it was not carried out.
void RunCommand(Session& session, std::span<const std::string> words);
std::string DescribePlayer(Session& session);
}
