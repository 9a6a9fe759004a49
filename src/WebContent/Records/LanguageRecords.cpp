/*
 * Lists the data fields of languages, phrases and server errors, whose translations name both
 * their owner and their language by text code instead of by number.
 */
#include "WebContent/Records/LanguageRecords.h"

namespace Game::WebContent
{
DESCRIBE(Language, FIELD(Code), FIELD(Name), FIELD(Hidden), FIELD(Default));
DESCRIBE(Phrases, FIELD(Code), FIELD(DateUpdated));
DESCRIBE(PhrasesTranslations, FIELD(Id), FIELD(PhrasesCode), FIELD(LanguagesCode), FIELD(Text));
DESCRIBE(RealmLanguages, FIELD(Id), FIELD(Title), FIELD(Prefix), FIELD(LanguageCode));
DESCRIBE(ServerErrors, FIELD(Code));
DESCRIBE(ServerErrorsTranslations, FIELD(Id), FIELD(ServerErrorsCode), FIELD(LanguagesCode), FIELD(Description));
}
