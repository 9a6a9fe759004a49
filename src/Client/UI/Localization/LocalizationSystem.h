#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Localization/LocalizationHelper.h"
#include "Client/UI/Localization/PhraseValue.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Task.h"
#include "WebContent/LanguageProvider.h"

namespace Engine
{
class Label;
}

namespace Game
{
namespace WebContent
{
struct Language;
}

/// Turns phrase keys into the text of the current language; an unknown key stands for itself. `Init` chooses the
/// language: the player's, else the device's, else the content's default. It needs the client's content, and the player
/// state if there is one.
class LocalizationSystem final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(LocalizationSystem, Unit)

    using TextCallback = std::function<void(const std::string& text)>;

    /// Calls back at once and after every change of language, for an unknown key only if it has values. A backslash
    /// with n becomes a line break.
    [[nodiscard]] static Disposable Localize(const Game::Content* content, std::string_view key, TextCallback callback,
                                             PhraseValues values = {});
    [[nodiscard]] Disposable Localize(std::string_view key, TextCallback callback, PhraseValues values = {}) const;
    [[nodiscard]] Disposable Localize(const Ref<Label>& label, std::string_view key, PhraseValues values = {}) const;

    /// The text as it is stored; none for a phrase that has neither that language nor English.
    std::optional<std::string> Translate(std::string_view key, std::string_view languageCode = Code()) const;
    /// The same, but a phrase without a text stands for itself.
    std::string TextOf(std::string_view key) const;
    static bool CheckKey(const Game::Content* content, std::string_view key);

    static const std::string& Code() { return LanguageProvider::Code(); }
    static Observable<Unit> LanguageChanged() { return LanguageProvider::LanguageChanged(); }
    /// Also stores the choice, on the device and on the server.
    void ChangeLanguage(const std::string& code);
    /// The language that `Init` chose, once it has.
    Task<std::string> LanguageIsSetTo() const;

    /// Those that are not hidden.
    const std::vector<const WebContent::Language*>& Languages() const { return _languages; }
    const std::string& FallbackLanguageCode() const { return _fallbackLanguageCode; }
    /// Whether a language's code occurs in `cultureName`; `supportedCode` becomes that code, or else the fall-back.
    bool IsLanguageSupported(std::string_view cultureName, std::string& supportedCode) const;

    static const Game::Content* Content() { return Client().Content; }
    /// None while no system is initialised.
    static Ref<const Game::LocalizationHelper> LocalizationHelper();

private:
    void Init() override;
    void ChooseLanguage();

    std::vector<const WebContent::Language*> _languages;
    std::string _fallbackLanguageCode{LanguageProvider::FallbackCode};
    std::string _language;
    ReactiveCommand<std::string> _languageSet;
    std::optional<Game::LocalizationHelper> _helper;
};
}
