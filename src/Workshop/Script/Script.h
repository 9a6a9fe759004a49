#pragma once

#include "Runtime/Game.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Game
{
class ScriptPlayer;

/// What follows the verb of a step. Each `Take` throws `std::invalid_argument` if the text does not begin so.
class StepText
{
public:
    explicit StepText(std::string_view text);

    bool IsEmpty() const { return _text.empty(); }
    bool StartsWithNumber() const;

    std::string TakeWord();
    /// Takes the next word only if it is that one.
    bool TakeIf(std::string_view word);
    float TakeNumber();
    /// The seconds of a closing "within 30", or else `usual`.
    float TakeTimeLimit(float usual);
    /// All that is left, which must be something.
    std::string TakeRest();

private:
    std::string_view _text;
};

/// A word of the scripts' vocabulary, as a constant in the .cpp file that carries it out:
///
///     const Verb pass("pass", [](StepText& text) -> Verb::Action {
///         return [seconds = text.TakeNumber()](ScriptPlayer& player) { player.Pass(seconds); };
///     });
struct Verb
{
    /// Runs frames until the step is done, or throws with what it waited for.
    using Action = std::function<void(ScriptPlayer&)>;
    using Reader = Action (*)(StepText&);

    Verb(std::string name, Reader read);
};

/// Steps that follow one another, set apart by semicolons or lines; docs/journeys.md lists the verbs.
///
///     ride out; hold Up 3; tap Map; wait MapWindow; shot map.png
class Script
{
public:
    struct Step
    {
        std::string Text;
        Verb::Action Act;
    };

    /// Throws `std::invalid_argument` with the step that it cannot read.
    explicit Script(std::string_view text);

    const std::vector<Step>& Steps() const { return _steps; }

private:
    std::vector<Step> _steps;
};
}
