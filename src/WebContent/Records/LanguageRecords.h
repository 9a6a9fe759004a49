#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct PhrasesTranslations;
struct ServerErrorsTranslations;

/// A language of the interface.
struct Language : ContentRecord
{
    RECORD(Language)
    ContentText Code;
    ContentText Name; ///< in that language
    bool Hidden = false;
    bool Default = false; ///< the fall-back
};

/// A text of the interface, by its key.
struct Phrases : ContentRecord
{
    RECORD(Phrases)
    ContentText Code;
    ContentDate DateUpdated;

    SmartTranslation<PhrasesTranslations> TranslationsResolve;
};

/// A phrase in one language.
struct PhrasesTranslations : ContentRecord
{
    RECORD(PhrasesTranslations)
    int32_t Id = 0;
    ContentText PhrasesCode;
    ContentText LanguagesCode;
    ContentText Text; ///< may hold "{0}", and a backslash with n for a line break
};

/// A language by which the room list can be filtered.
struct RealmLanguages : ContentRecord
{
    RECORD(RealmLanguages)
    int32_t Id = 0;
    ContentText Title;
    ContentText Prefix;
    ContentText LanguageCode;
};

/// An error that a server can answer with, by its code.
struct ServerErrors : ContentRecord
{
    RECORD(ServerErrors)
    ContentText Code;

    SmartTranslation<ServerErrorsTranslations> TranslationsResolve;
};

struct ServerErrorsTranslations : ContentRecord
{
    RECORD(ServerErrorsTranslations)
    int32_t Id = 0;
    ContentText ServerErrorsCode;
    ContentText LanguagesCode;
    ContentText Description;
};
}
