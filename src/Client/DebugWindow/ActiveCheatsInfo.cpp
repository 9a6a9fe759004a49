/*
 * Shows on one label which debug switches are active. Once started, the component gathers the
 * toggle wrappers of the scene, while other switches can join through AddToggle. Each joined
 * switch triggers a rebuild of the whole line whenever it changes, so no partial text has to be
 * kept in step.
 */
#include "Client/DebugWindow/ActiveCheatsInfo.h"

#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Toggle.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
DESCRIBE_TYPE(ToggleWrapper, Component, FIELD(_toggle), FIELD(_inverted));
DESCRIBE_TYPE(ActiveCheatsInfo, Component, FIELD(_activeCheatsText));

std::string ToggleWrapper::Name() const
{
    return _toggle->GetSceneObject().Name();
}

bool ToggleWrapper::IsOn() const
{
    return _toggle->IsOn();
}

Observable<bool> ToggleWrapper::Toggled() const
{
    return _toggle->Changed();
}

void ActiveCheatsInfo::OnStarted()
{
    for (const Ref<ToggleWrapper>& wrapper : Scene::FindAllAnywhere<ToggleWrapper>())
        AddToggle({wrapper, wrapper->Inverted()});
}

void ActiveCheatsInfo::AddToggle(ActiveCheatData data)
{
    _cheatData.push_back(data);
    data.ToggleWrapper->Toggled().Subscribe([this] { Redraw(); }).AddTo(_subscriptions);
}

void ActiveCheatsInfo::Redraw() const
{
    constexpr std::string_view Prefix = "Active cheats:   ";
    std::string text(Prefix);
    for (const ActiveCheatData& cheat : _cheatData)
        if (cheat.ToggleWrapper && cheat.ToggleWrapper->IsOn() != cheat.Inverted)
            text += cheat.ToggleWrapper->Name() + (cheat.Inverted ? ":Off | " : " | ");
    constexpr size_t LastSeparator = 2;
    // With no cheat added the text is still as long as the prefix, and the label is emptied.
    // Otherwise the last two characters go: "A | B:Off | " ends as "A | B:Off ".
    _activeCheatsText->SetText(text.size() > Prefix.size() ? text.substr(0, text.size() - LastSeparator) : "");
}
}
