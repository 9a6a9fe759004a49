#pragma once

#include "Engine/Canvas/Label.h"
#include "Runtime/Game.h"

namespace Game::KoreanTextCorrector
{
/// The label's text; if the language is "ko" and it takes several lines, with every word marked as unbreakable.
std::string CorrectorText(const Ref<Label>& label, std::string_view languageCode);
}
