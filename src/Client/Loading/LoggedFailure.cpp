/*
 * Looks up the earliest error among the latest log lines and strips the bracketed tags before its
 * text.
 */
#include "Client/Loading/LoggedFailure.h"

#include "Engine/Base/LogHistory.h"

#include <algorithm>

namespace Game
{
using namespace Engine;

namespace
{
/// The game's own lines begin with the time and the class, each in brackets.
std::string WithoutOrigin(std::string line)
{
    while (line.starts_with('[') && line.find("] ") != line.npos)
        line.erase(0, line.find("] ") + 2);
    return line;
}
}

std::string FirstLoggedError(int linesBefore)
{
    std::vector<LogHistory::Line> lines = LogHistory::Latest();
    // The lines come newest first, so the cut drops those from before: of 53 with 50 before, three
    // stay.
    lines.resize(std::min<size_t>(lines.size(), LogHistory::LineCount() - linesBefore));
    std::ranges::reverse(lines);
    const auto first = std::ranges::find(lines, LogLevel::Error, &LogHistory::Line::Level);
    return first == lines.end() ? "" : WithoutOrigin(first->Text);
}
}
