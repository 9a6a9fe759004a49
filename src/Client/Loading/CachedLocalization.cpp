/*
 * Gives texts from a cached asset, for use before the game data is there, and rebuilds that cache
 * from game data. A lookup picks one language and then searches it for the key; whatever is
 * lacking, the caller still gets a text, at worst the key itself.
 */
#include "Client/Loading/CachedLocalization.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Scene/Catalogue.h"
#include "WebContent/Content.h"
#include "WebContent/LanguageProvider.h"

#include <algorithm>

namespace Game
{
DESCRIBE(CachedLocaleItem, FIELD(Key), FIELD(Locale));
DESCRIBE(CachedLocaleLanguage, FIELD(LanguageCode), FIELD(KeyPairs));
DESCRIBE_TYPE(CachedLocalization, Asset, FIELD(_cachedPhrases), FIELD(Languages));

namespace
{
/// None if the file is missing or damaged: what is told before there is game data must not end the start.
Ref<CachedLocalization> FindCache()
{
    // Remembered for the rest of the run, so a damaged file is read and logged once and not again
    // at each lookup. A missing file is not remembered but asked for each time.
    static bool isDamaged = false;
    if (isDamaged || !Catalogue::Contains(CachedLocalization::AssetPath))
        return nullptr;
    try
    {
        return Catalogue::Get<CachedLocalization>(CachedLocalization::AssetPath);
    }
    catch (const std::exception&)
    {
        isDamaged = true;
        LogSink::CurrentException();
        return nullptr;
    }
}
}

std::string CachedLocalization::Localize(std::string_view key)
{
    const Ref<CachedLocalization> cache = FindCache();
    if (!cache)
        return std::string(key);
    const CachedLocaleLanguage* language = cache->FindLanguage(LanguageProvider::LocalLanguageCode());
    // The fallback replaces a whole language, not single phrases: a key that is absent from a
    // language that was found comes back as the key.
    if (!language)
        language = cache->FindLanguage(LanguageProvider::FallbackCode);
    if (!language)
        return std::string(key);
    const auto item = std::ranges::find(language->KeyPairs, key, &CachedLocaleItem::Key);
    return item == language->KeyPairs.end() ? std::string(key) : item->Locale;
}

void CachedLocalization::UpdatePhrases(const Content& content)
{
    // Rebuilt from nothing, so phrases and languages that have gone from the game data do not
    // linger. The list of keys itself is left alone.
    Languages.clear();
    for (const WebContent::Language& language : content.Languages)
    {
        CachedLocaleLanguage& cached = Languages.emplace_back();
        cached.LanguageCode = std::string_view(language.Code);
        for (const std::string& key : _cachedPhrases)
        {
            const WebContent::Phrases* phrase = content.Phrases.Find(key);
            // Null both for an unknown key and for a phrase without a translation; either way no
            // pair is stored.
            if (const auto* translation = phrase ? phrase->TranslationsResolve.Translate(cached.LanguageCode) : nullptr)
                cached.KeyPairs.push_back({key, std::string(translation->Text)});
        }
    }
}

const CachedLocaleLanguage* CachedLocalization::FindLanguage(std::string_view code) const
{
    const auto found = std::ranges::find(Languages, code, &CachedLocaleLanguage::LanguageCode);
    // The pointer leads into Languages and holds only until that list is next changed, as
    // UpdatePhrases does.
    return found == Languages.end() ? nullptr : &*found;
}
}
