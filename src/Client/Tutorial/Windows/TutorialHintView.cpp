#include "Client/Tutorial/Windows/TutorialHintView.h"

#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(TutorialHintView, Component, FIELD(_message), FIELD(_anchor));

void TutorialHintView::Init()
{
    AtDispose([this] { HideHint(); });
}

void TutorialHintView::ShowHint(std::string_view message)
{
    _text = TextLabelExtensions::Localize(_message, Client().Content, message);
    _anchor->SetActive(true);
}

void TutorialHintView::HideHint()
{
    _text.Clear();
    _anchor->SetActive(false);
}

bool TutorialHintView::IsShown() const
{
    return _anchor->IsActive();
}
}
