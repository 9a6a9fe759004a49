/*
 * Fills the widget by two lookups: the id gives a game data record, and the record's type gives an
 * entry of the preset, which is loaded through a subscription.
 */
#include "Client/Missions/Widgets/MechanismInfoView.h"

#include "Client/Missions/Widgets/MechanismPreset.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Runtime/AssetLoadExtensions.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(MechanismInfoView, Component, FIELD(_icon), FIELD(_title));

void MechanismInfoView::Init()
{
    // Hidden until all is found; an unknown id or a type without an entry leaves it so.
    GetSceneObject().SetActive(false);
    const WebContent::Mechanisms* mechanism = Client().Content->Mechanisms.Find(InputParams().MechanismId);
    if (!mechanism)
        return;

    const auto show = [this, mechanism](Ref<MechanismPreset> preset) {
        const MechanismPreset::MechanismData* data = preset->GetMechanismData(mechanism->Type);
        if (!data)
            return;
        if (_icon)
            _icon->SetSprite(data->MechanismIcon);
        if (_title)
            Client().LocalizationSystem->Localize(_title, data->MechanismHint).AddTo(Disposables());
        GetSceneObject().SetActive(true);
    };
    // Tied to the widget's Disposables, because the callback uses the widget.
    AssetLoadExtensions::Subscribe<MechanismPreset>(MechanismPreset::MechanismPresetName, show).AddTo(Disposables());
}
}
