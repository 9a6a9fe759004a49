/*
 * Writes a text into a string property letter by letter, over the old text, behind it, or in front
 * of random characters. Both texts are first cut into seen characters that carry the tags before
 * them, so progress counts only what is seen and a tag is never split. `Begin` decides whether the
 * old text is kept or replaced, and `Show` builds the whole string anew each time.
 */
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Tween/Timeline.h"
#include "Engine/Tween/Tweens.h"

namespace Engine
{
namespace
{
// An empty result means no scrambling: `PartlyWritten` then shows what is left of the old text
// instead.
std::u32string ScrambleCharacters(const TextTweenOptions& options)
{
    const std::u32string uppercase = U"ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    const std::u32string lowercase = U"abcdefghijklmnopqrstuvwxyz";
    const std::u32string numerals = U"0123456789";
    switch (options.Scramble)
    {
    case ScrambleMode::All: return uppercase + lowercase + numerals;
    case ScrambleMode::Uppercase: return uppercase;
    case ScrambleMode::Lowercase: return lowercase;
    case ScrambleMode::Numerals: return numerals;
    case ScrambleMode::Custom: return Text::Decode(options.CustomCharacters);
    default: return {};
    }
}

/// A character that is seen, with the tags before it.
struct Letter
{
    std::string Tags;
    char32_t Character;
};

// With markup, "<b>Hi</b>" becomes 'H' with "<b>" and 'i' without tags. Tags after the last
// character are dropped here and appear only once `Show` sets the whole goal. A '<' that is never
// closed counts as a character.
std::vector<Letter> LettersOf(std::string_view text, bool hasMarkup)
{
    std::vector<Letter> letters;
    std::string tags;
    while (!text.empty())
    {
        const size_t tagEnd = hasMarkup && text.front() == '<' ? text.find('>') : text.npos;
        if (tagEnd == text.npos)
            letters.push_back({std::exchange(tags, {}), Text::TakeCharacter(text)});
        else
        {
            tags += text.substr(0, tagEnd + 1);
            text.remove_prefix(tagEnd + 1);
        }
    }
    return letters;
}

class TextTrack final : public TweenTrack
{
public:
    TextTrack(TweenProperty<std::string> property, std::string goal, const TextTweenOptions& options)
        : _property(std::move(property)), _goal(std::move(goal)), _scramble(ScrambleCharacters(options)),
          _hasMarkup(options.HasMarkup), _newLetters(LettersOf(_goal, _hasMarkup))
    {
    }

    void Begin(bool isRelative) override
    {
        _start = _property.Get();
        if (isRelative)
            _kept = _start;
        else
            _oldLetters = LettersOf(_start, _hasMarkup);
    }

    void Show(float progress) override
    {
        // Both ends use the stored strings rather than the letters, which lack trailing tags.
        // `_kept` is empty unless the tween is relative.
        if (progress <= 0)
            _property.Set(_start);
        else
            _property.Set(_kept + (progress >= 1 ? _goal : PartlyWritten(progress)));
    }

private:
    std::string PartlyWritten(float progress)
    {
        // Lies within the letters because `Show` calls this only for progress between 0 and 1. At
        // 0.5, going from "abcdef" to "wxyz" gives "wx" and then "def".
        const size_t written = Math::RoundToInt(progress * _newLetters.size());
        std::string text;
        for (size_t index = 0; index < written; ++index)
            Text::AppendCharacter(text += _newLetters[index].Tags, _newLetters[index].Character);

        // Old letters go without their tags, which could clash with the new markup. Scrambled ones
        // keep theirs, since they hold the places of the new text.
        if (_scramble.empty())
            for (size_t index = Math::RoundToInt(progress * _oldLetters.size()); index < _oldLetters.size(); ++index)
                Text::AppendCharacter(text, _oldLetters[index].Character);
        else
            for (size_t index = written; index < _newLetters.size(); ++index)
                Text::AppendCharacter(text += _newLetters[index].Tags, _random.Pick(_scramble));
        return text;
    }

    TweenProperty<std::string> _property;
    std::string _start;
    std::string _kept;
    // `_goal` and `_hasMarkup` must stay declared before `_newLetters`, which is initialized from
    // them.
    std::string _goal;
    std::u32string _scramble;
    bool _hasMarkup;
    std::vector<Letter> _oldLetters;
    std::vector<Letter> _newLetters;
    Random _random;
};
}

Tween Tweens::To(TweenProperty<std::string> property, std::string goal, float seconds, TextTweenOptions options)
{
    return StartTrack<TextTrack>(seconds, std::move(property), std::move(goal), std::move(options));
}
}
