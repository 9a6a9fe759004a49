#include "Client/UI/Settings/Notifications/NotificationCategoryView.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Settings/AnimatedToggleView.h"
#include "Engine/Canvas/Label.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ToggleInSettingsView, Component, FIELD(_toggleView), FIELD(_titleText));
DESCRIBE_TYPE(NotificationCategoryView, Component, FIELD(_titleText), FIELD(_templateView), FIELD(_columns));

void ToggleInSettingsView::Init()
{
    const int id = InputParams().Content->Id;
    NotificationAllowances& allowances = *InputParams().AllowanceMap;
    const bool* isAllowed = allowances.Find(id);
    Client().LocalizationSystem->Localize(_titleText, InputParams().Content->GameTitlePhrase).AddTo(Disposables());
    _toggleView->Init(!isAllowed || *isAllowed, [id, &allowances](bool isOn) { allowances.Set(id, isOn); })
        .AddTo(Disposables());
}

void NotificationCategoryView::Init()
{
    const auto& [category, allowances] = InputParams();
    Client().LocalizationSystem->Localize(_titleText, category->TitlePhrase).AddTo(Disposables());
    size_t count = 0;
    for (const WebContent::Notifications& reminder : Client().Content->Notifications)
        if (!reminder.Hidden && reminder.Category == category->Code)
            Client()
                .TemplatePool->Get(_templateView, {&reminder, allowances}, _columns[count++ % _columns.size()].Get())
                .AddTo(Disposables());
}
}
