/*
 * Fills the shared client services when its object is created and empties them when it is
 * destroyed, so the parts of a page can use them in between. The language button steps through the
 * languages of the same localization system.
 */
#include "Workshop/Gallery/GalleryServices.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(GalleryServices, Component, FIELD(_localization), FIELD(_templatePool), FIELD(_windowPool),
              FIELD(_languageButton));

void GalleryServices::OnCreated()
{
    // It outlasts the page, whose other parts may still read it while they are destroyed.
    static const std::unique_ptr<const Content> content = Content::LoadShipped();

    ClientDependenciesAsset& client = ClientDependenciesAsset::Instance();
    // Fields left out of this initializer take their defaults, so the sound system already set is
    // passed back in.
    client.Set({.Content = content.get(),
                .WindowManager = &_windowManager.emplace(*_windowPool),
                .TemplatePool = _templatePool,
                .LocalizationSystem = _localization,
                .AudioSystem = client.AudioSystem,
                .Tutorial = &_tutorial});
    // The code is copied before `Init`, so the language chosen earlier is the one restored after
    // it.
    const std::string language = LanguageProvider::Code();
    _localization->Init({}).AddTo(_disposables);
    _localization->ChangeLanguage(language);
    _languageButton->Clicked().Subscribe([this] { ChooseNextLanguage(); }).AddTo(_disposables);
}

// The services are emptied only while they still hold this object's localization; those set by
// another object are left alone.
void GalleryServices::OnDestroyed()
{
    _windowManager.reset();
    _disposables.Clear();
    // The sound system is the scene's, and stays.
    if (ClientDependenciesAsset& client = ClientDependenciesAsset::Instance();
        client.LocalizationSystem == _localization)
        client.Set({.AudioSystem = client.AudioSystem});
}

void GalleryServices::ChooseNextLanguage()
{
    const auto& languages = _localization->Languages();
    const auto current = std::ranges::find(languages, std::string_view(LanguageProvider::Code()),
                                           [](const auto* language) { return std::string_view(language->Code); });
    // The remainder leads from the last language to the first: with 3, (2 + 1) % 3 = 0. The list
    // must not be empty.
    _localization->ChangeLanguage(languages[(current - languages.begin() + 1) % languages.size()]->Code);
}
}
