/*
 * Mirrors the latest log lines into a label, coloured by level. Enabling the console sets the
 * remembered count to -1, so the next late frame fills the label; after that it is rewritten only
 * when the count of lines has changed.
 */
#include "Client/DebugWindow/LogConsole.h"

#include "Engine/Base/LogHistory.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Markup.h"
#include "Runtime/Extensions/StringExtensions.h"

namespace Game
{
DESCRIBE_TYPE(LogConsole, Component, FIELD(_lines), FIELD(_closeButton));

namespace
{
std::string Painted(const LogHistory::Line& line)
{
    // Escaped before the colour is added, so that markup inside a message shows as plain text
    // while the colour still works.
    const std::string text = Markup::Escape(line.Text);
    switch (line.Level)
    {
    case LogLevel::Info: return text;
    case LogLevel::Warning: return Colorize(text, "#ffbb45");
    case LogLevel::Error: return Colorize(text, "#ff6b75");
    }
    return text;
}
}

void LogConsole::OnCreated()
{
    _close = _closeButton->Clicked().Subscribe([this] { GetSceneObject().SetActive(false); });
}

void LogConsole::OnLateFrame()
{
    const int lineCount = LogHistory::LineCount();
    if (std::exchange(_shownLineCount, lineCount) == lineCount)
        return;
    std::vector<std::string> lines;
    for (const LogHistory::Line& line : LogHistory::Latest())
        lines.push_back(Painted(line));
    _lines->SetText(Text::Join(lines, "\n"));
}
}
