/*
 * Offers one way to fill a phrase with values and another to pass its text through a formatter
 * before the label shows it. The formatter overload wraps `Format` in a function and hands it to
 * `LocalizeThrough`.
 */
#pragma once

#include "Client/UI/Localization/PhraseValue.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
class Content;

// Formatters ask their function again at every change of language.

struct LocalizationPrefixFormatter
{
    std::function<std::string()> Prefix;

    // With a prefix of "> ", "Start" becomes "> Start"; without a function the text is unchanged.
    std::string Format(const std::string& localized) const { return Prefix ? Prefix() + localized : localized; }
};

struct LocalizationPostfixFormatter
{
    std::function<std::string()> Postfix;

    std::string Format(const std::string& localized) const { return Postfix ? localized + Postfix() : localized; }
};

// `Format` must be callable on a const object. `PhraseValues` has none, so it goes to the other
// overload.
template <class T>
concept ILocalizationFormatter =
    requires(const T& formatter, const std::string& text) { std::string(formatter.Format(text)); };

/// Keep a label in the current language until the handle is disposed.
namespace TextLabelExtensions
{
[[nodiscard]] Disposable LocalizeThrough(const Ref<Label>& label, const Content* content, std::string_view key,
                                         std::function<std::string(const std::string&)> format);

[[nodiscard]] Disposable Localize(const Ref<Label>& label, const Content* content, std::string_view key,
                                  PhraseValues values = {});

template <ILocalizationFormatter Formatter>
[[nodiscard]] Disposable Localize(const Ref<Label>& label, const Content* content, std::string_view key,
                                  Formatter formatter)
{
    // The formatter is copied, so the caller's may go; what its functions refer to must stay.
    return LocalizeThrough(label, content, key,
                           [formatter](const std::string& text) { return formatter.Format(text); });
}
}
}
