/*
 * Turns a debug action into a control on the page. The callback's input type picks a template from
 * the catalogue, an instance of it goes under `_actions`, and the title, callback, options, cheat
 * display and hot key are then attached. Hot key and click end in the same `OnClick`.
 */
#include "Client/DebugWindow/DebugPage.h"

#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

namespace Game
{
DESCRIBE_DERIVED(DebugPage, Component, FIELD(_actions), FIELD(_cheatsInfo));

namespace
{
std::string TemplateFor(const DebugCallback& action, bool hasOptions)
{
    // The order must follow the alternatives of `DebugCallback`, as its index picks the name:
    // index 1 gives "DebugButtonInputInt". The assertion below compares only the counts, so
    // swapped entries would still compile.
    constexpr const char* ByInput[] = {"DebugButton",
                                       "DebugButtonInputInt",
                                       "DebugButtonInputString",
                                       "DebugButtonInputToggle",
                                       "DebugButtonInputToggleInt",
                                       "DebugButtonInputDoubleInt"};
    static_assert(std::size(ByInput) == std::variant_size_v<DebugCallback>);
    return std::string("DebugInfoButtons/") + (hasOptions ? "DebugButtonInputSelectableInt" : ByInput[action.index()]);
}
}

DebugActionAbstract& DebugPage::AddDebugActionUi(std::string_view title, const DebugCallback& action, Key code,
                                                 const std::vector<std::string>& options)
{
    const Ref<DebugActionAbstract> original =
        Catalogue::Get<DebugActionAbstract>(TemplateFor(action, !options.empty()));
    DebugActionAbstract& control = Instantiate(*original, {.Parent = _actions.Get()});
    control.GetSceneObject().SetName(std::string(title));
    control.SetTitle(title);
    control.SetAction(action);
    if (auto* choice = dynamic_cast<DebugActionSelectableInt*>(&control))
        choice->SetDrop(options);
    if (auto* toggle = dynamic_cast<IToggle*>(&control); toggle && _cheatsInfo)
        _cheatsInfo->AddToggle({toggle});
    // The hot key holds a reference to the control, which must therefore last as long as the key
    // can fire.
    if (code != Key::None)
        _debugHotKeyService.AddHotKey(code, {std::string(title), [&control] { control.OnClick(); }});
    return control;
}
}
