/*
 * Picks the language at start and turns keys into text, once or as a subscription. `Init` must run
 * first: it lists the languages on offer and the fall-back, from which `ChooseLanguage` makes its
 * choice. The current code itself is kept by `LanguageProvider`, so the static calls work from
 * that and the content they are given. `FindPhrase` is the common lookup, which makes no content,
 * an empty key and an unknown key the same case.
 */
#include "Client/UI/Localization/LocalizationSystem.h"

#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(LocalizationSystem, Component);

namespace
{
// Shared by all instances; the last `Init` sets it.
Ref<const LocalizationHelper> currentHelper;

const WebContent::Phrases* FindPhrase(const Content* content, std::string_view key)
{
    // Spaces around a key don't matter for the lookup, but a key that stands for itself keeps
    // them.
    return content && !key.empty() ? content->Phrases.Find(Text::Trim(key)) : nullptr;
}
}

void LocalizationSystem::Init()
{
    currentHelper = &_helper.emplace(Content());
    // Emptying `_language` makes `LanguageIsSetTo` wait for the next `Init` again.
    AtDispose([this] {
        _helper.reset();
        _languages.clear();
        _language.clear();
    });

    _languages.clear();
    // The list points into the content, which must outlive it.
    for (const WebContent::Language& language : Content()->Languages)
        if (!language.Hidden)
            _languages.push_back(&language);
    const auto fallback = std::ranges::find_if(_languages, &WebContent::Language::Default);
    _fallbackLanguageCode = fallback != _languages.end() ? (*fallback)->Code : LanguageProvider::FallbackCode;

    ChooseLanguage();
}

void LocalizationSystem::ChooseLanguage()
{
    const std::string stored = Client().User ? Client().User->Settings().GetCurrentLanguage() : "";
    _language = stored;
    // Called for the code it writes, which is the fall-back if the device's language isn't on
    // offer.
    if (stored.empty())
        IsLanguageSupported(Device::SystemLanguage(), _language);

    _languageSet.Execute(_language);
    // Skipped when the stored choice is already current. With nothing stored it runs even then, so
    // that the choice gets stored.
    if (stored.empty() || Code() != _language)
        ChangeLanguage(_language);
}

bool LocalizationSystem::IsLanguageSupported(std::string_view cultureName, std::string& supportedCode) const
{
    const std::string name = Text::ToLower(cultureName);
    // The first match in list order wins: "en" is found in "en-US".
    const auto found = std::ranges::find_if(_languages, [&](const WebContent::Language* language) {
        return name.find(Text::ToLower(language->Code)) != name.npos;
    });
    const bool isSupported = found != _languages.end();
    supportedCode = isSupported ? std::string_view((*found)->Code) : _fallbackLanguageCode;
    return isSupported;
}

void LocalizationSystem::ChangeLanguage(const std::string& code)
{
    LanguageProvider::ChangeLanguage(code);
    // Stores the code that the provider reports after the change, not the argument.
    if (Client().User)
        Client().User->Settings().ChangeLanguage(Code());
}

Task<std::string> LocalizationSystem::LanguageIsSetTo() const
{
    return _language.empty() ? FirstValue<std::string>(_languageSet) : Task<std::string>::FromResult(_language);
}

Ref<const LocalizationHelper> LocalizationSystem::LocalizationHelper()
{
    return currentHelper;
}

bool LocalizationSystem::CheckKey(const Game::Content* content, std::string_view key)
{
    return FindPhrase(content, key) != nullptr;
}

Disposable LocalizationSystem::Localize(const Game::Content* content, std::string_view key, TextCallback callback,
                                        PhraseValues values)
{
    if (!callback)
        return {};
    const WebContent::Phrases* phrase = FindPhrase(content, key);
    // A bare key reads the same in every language, so one call is enough and there is nothing to
    // dispose.
    if (!phrase && values.empty())
    {
        callback(std::string(key));
        return {};
    }
    // The values may depend on the language even though the key doesn't, so they are filled in
    // again after a change.
    if (!phrase)
        return LanguageProvider::NowAndOnChange([key = std::string(key), callback = std::move(callback),
                                                 values = std::move(values)] { callback(values.Fill(key)); });
    return phrase->TranslationsResolve.Subscribe(
        [key = std::string(key), callback = std::move(callback),
         values = std::move(values)](const WebContent::PhrasesTranslations* translation) {
            // A missing translation and one without text both fall back to the key.
            const bool hasText = translation && translation->Text.HasValue();
            callback(values.Fill(hasText ? Text::Replace(translation->Text, "\\n", "\n") : key));
        });
}

Disposable LocalizationSystem::Localize(std::string_view key, TextCallback callback, PhraseValues values) const
{
    return Localize(Content(), key, std::move(callback), std::move(values));
}

Disposable LocalizationSystem::Localize(const Ref<Label>& label, std::string_view key, PhraseValues values) const
{
    return TextLabelExtensions::Localize(label, Content(), key, std::move(values));
}

std::optional<std::string> LocalizationSystem::Translate(std::string_view key, std::string_view languageCode) const
{
    const WebContent::Phrases* phrase = FindPhrase(Content(), key);
    // An unknown key gives itself, whereas a known phrase may give none.
    if (!phrase)
        return std::string(key);
    const WebContent::PhrasesTranslations* translation = phrase->TranslationsResolve.Translate(languageCode);
    return translation ? translation->Text.ToStored() : std::nullopt;
}

std::string LocalizationSystem::TextOf(std::string_view key) const
{
    return Translate(key).value_or(std::string(key));
}
}
