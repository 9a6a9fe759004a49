/*
 * Holds the current language, its saved copy and the change signal in one state that is made on
 * first use.
 */
#include "WebContent/LanguageProvider.h"

#include "Engine/Base/Loop.h"
#include "Engine/Device/Device.h"
#include "Runtime/SavableValue.h"

namespace Game::LanguageProvider
{
namespace
{
constexpr const char* SavedLanguageKey = "Quenlore.Settings.CurrentLanguage";

struct State
{
    std::string Code{FallbackCode};
    /// Before the first choice, the device's own.
    SavableValue<std::string> Saved{SavedLanguageKey, Device::SystemLanguage()};
    ReactiveCommand<> Changed;
};

State& Current()
{
    static std::optional<State> state;
    // Registered once, on the first call. A call after the reset builds a new state, with `Code`
    // back at the fallback.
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
    return Current().Saved.Value();
}

void ChangeLanguage(std::string code)
{
    // Saving comes first because the next line moves `code` away. Subscribers run last, so they
    // already read the new language.
    Current().Saved.SetValue(code);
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
