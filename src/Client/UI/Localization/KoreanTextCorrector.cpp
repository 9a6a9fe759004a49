/*
 * Wraps the words between spaces one by one, so that a line can't break inside them.
 */
#include "Client/UI/Localization/KoreanTextCorrector.h"

#include "Engine/Base/Text.h"

namespace Game::KoreanTextCorrector
{
std::string CorrectorText(const Ref<Label>& label, std::string_view languageCode)
{
    if (!label)
        return {};
    // The hyphen keeps out longer codes such as "kok".
    const bool isKorean = languageCode == "ko" || languageCode.starts_with("ko-");
    if (!isKorean || label->LineCount() < 2)
        return label->GetText();

    std::string corrected;
    // The result ends with a space.
    for (const std::string& word : Text::Split(label->GetText(), ' '))
        corrected += "<nobr>" + word + "</nobr> ";
    return corrected;
}
}
