#include "WebContent/LanguageProvider.h"

#include "Engine/Base/Loop.h"
#include "Engine/Base/Preferences.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game::LanguageProvider
{
using namespace Engine;

namespace
{
constexpr const char* SavedLanguageKey = "Quenlore.Settings.CurrentLanguage";

struct State
{
    std::string Code{FallbackCode};
    ReactiveCommand<> Changed;
};

State& Current()
{
    static std::optional<State> state;
    static const LoopHook forget(Phase::EndSystems, [] { state.reset(); });
    return state ? *state : state.emplace();
}
}

const std::string& Code()
{
    return Current().Code;
}

std::string LocalLanguageCode()
{
    return Preferences::GetString(SavedLanguageKey, FallbackCode);
}

void ChangeLanguage(std::string code)
{
    Preferences::SetString(SavedLanguageKey, code);
    Current().Code = std::move(code);
    Current().Changed.Execute();
}

Observable<Unit> LanguageChanged()
{
    return Current().Changed;
}

Disposable NowAndOnChange(std::function<void()> action)
{
    return LanguageChanged().StartWith().Subscribe(std::move(action));
}
}
