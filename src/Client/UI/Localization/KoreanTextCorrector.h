#pragma once

#include "Engine/Canvas/Label.h"
#include "Runtime/Game.h"

namespace Game::KoreanTextCorrector
{
/// The label's text; in Korean ("ko", "ko-KR") and on several lines, with every word marked as unbreakable.
std::string CorrectorText(const Ref<Label>& label, std::string_view languageCode);
}
