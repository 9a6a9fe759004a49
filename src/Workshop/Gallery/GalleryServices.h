#pragma once

#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Windows/WindowManager.h"
#include "WebContent/Content.h"

namespace Game
{
class LocalizationSystem;
class TemplatePool;

/// Gives the gallery's pages the client's services that need no server: the shipped game data, phrases, the template
/// pool and windows. A page has them if its first child is "templates/gallery/Services", which also brings the button
/// that changes the language.
class GalleryServices final : public Component
{
    OBJECT_TYPE(GalleryServices)

private:
    void OnCreated() override;
    void OnDestroyed() override;
    void ChooseNextLanguage();

    Ref<LocalizationSystem> _localization;
    Ref<TemplatePool> _templatePool;
    Ref<WindowPool> _windowPool;
    Ref<Button> _languageButton;

    std::optional<WindowManager> _windowManager;
    TutorialGate _tutorial;
    DisposableGroup _disposables;
};
}
