#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/LanguageProvider.h"

namespace Game
{
/// The translations of one record, at most one per language.
template <class T>
class SmartTranslation : public ChildList<T>
{
public:
    /// The translation into that language, else the English one, else null. Callable from any thread.
    const T* Translate(std::string_view languageCode) const
    {
        const T* fallback = nullptr;
        for (const T& translation : *this)
        {
            if (translation.LanguagesCode == languageCode)
                return &translation;
            if (translation.LanguagesCode == LanguageProvider::FallbackCode)
                fallback = &translation;
        }
        return fallback;
    }

    const T* Translate() const { return Translate(LanguageProvider::Code()); }

    /// Calls back with the current translation at once, and again after every change of language.
    [[nodiscard]] Engine::Disposable Subscribe(std::function<void(const T*)> callback) const
    {
        return LanguageProvider::NowAndOnChange([translations = *this, callback = std::move(callback)] {
            if (callback)
                callback(translations.Translate());
        });
    }
};
}
