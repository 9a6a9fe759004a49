/*
 * Subscribes its label to the phrase when enabled, and again when the key changes.
 */
#include "Client/UI/Localization/LocalizedText.h"

#include "Client/UI/Localization/LocalizationSystem.h"

namespace Game
{
DESCRIBE_TYPE(LocalizedText, Component, FIELD(_key), FIELD(_label));

void LocalizedText::SetKey(std::string key)
{
    _key = std::move(key);
    // Ends the old key's subscription, which could otherwise overwrite the new text.
    Dispose();
    if (IsRunning())
        OnEnabled();
}

void LocalizedText::OnEnabled()
{
    if (_key.empty() || !Client().LocalizationSystem)
        return;
    if (!_label)
        _label = GetSceneObject().FindBelow<Label>();
    Client().LocalizationSystem->Localize(_label, _key).AddTo(Disposables());
}
}
