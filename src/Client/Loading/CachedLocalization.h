#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;

struct CachedLocaleItem
{
    RECORD(CachedLocaleItem)

    std::string Key;
    std::string Locale;
};

struct CachedLocaleLanguage
{
    RECORD(CachedLocaleLanguage)

    std::string LanguageCode;
    std::vector<CachedLocaleItem> KeyPairs;
};

/// Copies of the phrases that are needed before there is game data. The program `phrasecache` renews them.
class CachedLocalization final : public Asset
{
    OBJECT_TYPE(CachedLocalization)

    static constexpr const char* AssetPath = "settings/CachedLocalization";

    /// The phrase in this device's language or, if the cache lacks that, in English. An unknown key is its own text.
    static std::string Localize(std::string_view key);

    /// Keys that the game data lacks are left out.
    void UpdatePhrases(const Content& content);

    std::vector<CachedLocaleLanguage> Languages;

private:
    const CachedLocaleLanguage* FindLanguage(std::string_view code) const;

    std::vector<std::string> _cachedPhrases;
};
}
