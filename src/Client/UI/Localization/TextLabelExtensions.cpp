/*
 * Wraps a label in a callback and leaves lookup and language changes to `LocalizationSystem`. The
 * returned handle is that subscription.
 */
#include "Client/UI/Localization/TextLabelExtensions.h"

#include "Client/UI/Localization/LocalizationSystem.h"

namespace Game::TextLabelExtensions
{
Disposable LocalizeThrough(const Ref<Label>& label, const Content* content, std::string_view key,
                           std::function<std::string(const std::string&)> format)
{
    // The label is checked at every call, because it may be gone by the time the language changes.
    return LocalizationSystem::Localize(content, key, [label, format = std::move(format)](const std::string& text) {
        if (label)
            label->SetText(format(text));
    });
}

Disposable Localize(const Ref<Label>& label, const Content* content, std::string_view key, PhraseValues values)
{
    const auto show = [label](const std::string& text) {
        if (label)
            label->SetText(text);
    };
    return LocalizationSystem::Localize(content, key, show, std::move(values));
}
}
