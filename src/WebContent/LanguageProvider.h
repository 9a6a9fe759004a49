#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Reactive/Unit.h"

#include <string>
#include <string_view>

namespace Engine
{
template <class T>
class Observable;
}

/// The language in which content texts are shown. Main loop only.
namespace Game::LanguageProvider
{
constexpr std::string_view FallbackCode = "en-US";

/// English at every start, whatever is saved, until the first change.
const std::string& Code();
/// The language that is saved on this device.
std::string LocalLanguageCode();
/// Takes any code, also the current one: saves it, then tells the subscribers.
void ChangeLanguage(std::string code);

Engine::Observable<Engine::Unit> LanguageChanged();
/// Runs `action` at once and after every change.
[[nodiscard]] Engine::Disposable NowAndOnChange(std::function<void()> action);
}
