/*
 * Reads a script's text into steps that are ready to act. Verbs enter themselves into one shared
 * table; Script cuts its text into lines and pieces, and ReadStep finds the verb by the first word
 * and lets its reader take the arguments from StepText. Readers run here and only the actions they
 * return run later, so mistakes in the wording show before play begins.
 */
#include "Workshop/Script/Script.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"

#include <map>
#include <stdexcept>
#include <utility>

namespace Game
{
namespace
{
// Built at the first call, so constants in other files can register during static initialization,
// whichever file comes first.
std::map<std::string, Verb::Reader>& Verbs()
{
    static std::map<std::string, Verb::Reader> verbs;
    return verbs;
}

std::string_view FirstWord(std::string_view text)
{
    return text.substr(0, text.find(' '));
}

Verb::Action ReadStep(StepText text)
{
    const std::string word = text.TakeWord();
    const auto verb = Verbs().find(word);
    if (verb == Verbs().end())
    {
        std::vector<std::string> names;
        for (const auto& [name, read] : Verbs())
            names.push_back(name);
        throw std::invalid_argument(Format("expected one of {0}, got \"{1}\"", Text::Join(names, ", "), word));
    }
    // The reader takes its arguments off this same text, so anything still there was not
    // understood.
    Verb::Action action = verb->second(text);
    if (!text.IsEmpty())
        throw std::invalid_argument(Format("\"{0}\" is left over", text.TakeRest()));
    return action;
}
}

StepText::StepText(std::string_view text) : _text(Text::Trim(text)) {}

bool StepText::StartsWithNumber() const
{
    return Text::ParseFloat(FirstWord(_text)).has_value();
}

std::string StepText::TakeWord()
{
    const std::string word(FirstWord(_text));
    _text = Text::Trim(_text.substr(word.size()));
    return word;
}

bool StepText::TakeIf(std::string_view word)
{
    if (FirstWord(_text) != word)
        return false;
    TakeWord();
    return true;
}

float StepText::TakeNumber()
{
    const std::string word = TakeWord();
    if (const std::optional<float> number = Text::ParseFloat(word))
        return *number;
    throw std::invalid_argument(Format("expected a number, got \"{0}\"", word));
}

// Looks for the last ` within `, and cuts it off only if a number follows: `Shop within 30` gives
// 30 and leaves `Shop`, while `Shop within reach` stays whole and gives `usual`.
float StepText::TakeTimeLimit(float usual)
{
    constexpr std::string_view Within = " within ";
    const size_t start = _text.rfind(Within);
    const std::optional<float> limit =
        start == _text.npos ? std::nullopt : Text::ParseFloat(_text.substr(start + Within.size()));
    if (limit)
        _text = Text::Trim(_text.substr(0, start));
    return limit.value_or(usual);
}

std::string StepText::TakeRest()
{
    if (IsEmpty())
        throw std::invalid_argument("expected more after that");
    return std::string(std::exchange(_text, {}));
}

Verb::Verb(std::string name, Reader read)
{
    // A name that is already in the table keeps its first reader.
    Verbs().emplace(std::move(name), read);
}

Script::Script(std::string_view text)
{
    for (const std::string& line : Text::Split(text, '\n'))
    {
        // Tested before the line is cut at semicolons, so a semicolon in a comment does not start
        // a step.
        if (Text::Trim(line).starts_with('#'))
            continue;
        for (const std::string& piece : Text::Split(line, ';'))
        {
            const std::string step(Text::Trim(piece));
            try
            {
                // Empty pieces are skipped, which allows blank lines and a closing semicolon.
                if (!step.empty())
                    _steps.push_back({step, ReadStep(StepText(step))});
            }
            catch (const std::invalid_argument& refusal)
            {
                throw std::invalid_argument(Format("In the step \"{0}\": {1}", step, refusal.what()));
            }
        }
    }
}
}
