/*
 * Each Init reads the record that its widget was given and writes it into the labels and images of
 * the template. Texts that depend on the language, and icons bound by address or preset, are kept
 * up through subscriptions in Disposables, so they end with the widget's use. Some widgets hide
 * themselves when their record has nothing to tell.
 */
#include "Client/Missions/Widgets/MissionWidgets.h"

#include "Client/Player/BikePreset.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Icons/IconPreset.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DurationWidget, Component, FIELD(_durationSec));
DESCRIBE_TYPE(CargoDifficultyWidget, Component, FIELD(_backColorImage), FIELD(_damageModifierIconImage),
              FIELD(_damageModifierText));
DESCRIBE_TYPE(EndPointsWidget, Component, FIELD(_countPointsLabel));
DESCRIBE_TYPE(CarefulTargetWidget, Component);
DESCRIBE_TYPE(FollowTargetWidget, Component, FIELD(_icon));
DESCRIBE_TYPE(BonusRewardWidget, Component, FIELD(_caption), FIELD(_rewardView));
DESCRIBE_TYPE(BonusRewardSimpleWidget, Component, FIELD(_caption), FIELD(_rewardView));
DESCRIBE_TYPE(BikeTypeWidget, Component, FIELD(_typeText), FIELD(_descriptionText));
DESCRIBE_TYPE(StuntTypeWidget, Component, FIELD(_typeIconImage), FIELD(_typeText));
DESCRIBE_TYPE(StuntPointsWidget, Component, FIELD(_pointsText));
DESCRIBE_TYPE(FastTrackDepthWidget, Component, FIELD(_depthText));
DESCRIBE_TYPE(BikeTitleWidget, Component, FIELD(_titleText));
DESCRIBE_TYPE(BikeDeliveryMissionWidget, Component, FIELD(_bikeIconImage), FIELD(_bikeTitleText));
DESCRIBE_TYPE(BikeDeliveryMissionCheckPointsWidget, Component, FIELD(_checkPointsText));

void DurationWidget::Init()
{
    // Set both ways and not just switched off, since a widget from the pool may have been hidden
    // by its last record.
    GetSceneObject().SetActive(InputParams().Duration > 0);
    // StartWith fires once at subscribing, so the text is there at once and is written again at
    // each change of language.
    LocalizationSystem::LanguageChanged()
        .StartWith()
        .Subscribe(
            [this] { _durationSec->SetText(TimeSpanExtensions::LocalizedShortTimeFormat(InputParams().Duration)); })
        .AddTo(Disposables());
}

void CargoDifficultyWidget::Init()
{
    // Unpacks by position, so the order of the fields in CargoDifficultyWidgetParams matters here.
    const auto& [icon, backColor, fragility] = InputParams();
    _damageModifierIconImage->SetSprite(icon);
    // Only the image goes when there is no colour; the icon and the text stay.
    _backColorImage->SetEnabled(backColor.has_value());
    if (backColor)
        _backColorImage->SetColor(*backColor);
    Client().LocalizationSystem->Localize(_damageModifierText, fragility).AddTo(Disposables());
}

void EndPointsWidget::Init()
{
    _countPointsLabel->SetText(std::to_string(InputParams().CountEndPoints));
}

void FollowTargetWidget::Init()
{
    // The record holds an address and not a sprite, so the binding must live as long as the widget
    // shows it.
    IconBinding::Show(*_icon, InputParams().Icon).AddTo(Disposables());
}

void BonusRewardWidget::Init()
{
    Client().LocalizationSystem->Localize(_caption, InputParams().CaptionCode).AddTo(Disposables());
    // The money view is started by hand with its own record, and its handle ends along with the
    // caption's.
    _rewardView->Init(InputParams().Money).AddTo(Disposables());
}

void BonusRewardSimpleWidget::Init()
{
    Client().LocalizationSystem->Localize(_caption, InputParams().CaptionCode).AddTo(Disposables());
    _rewardView->Init(InputParams().Money).AddTo(Disposables());
}

void BikeTypeWidget::Init()
{
    // Without a type any bike will do, which needs no telling.
    GetSceneObject().SetActive(!InputParams().BikeType().empty());
    // Localized by key, unlike the type below, which comes as finished text.
    Client().LocalizationSystem->Localize(_descriptionText, InputParams().DescriptionCode).AddTo(Disposables());
    // Calls the function again at each change of language, as its text is already translated and
    // has no key to follow.
    LanguageProvider::NowAndOnChange([this] {
        _typeText->SetPlainText(InputParams().BikeType());
    }).AddTo(Disposables());
}

void BikeTypeWidget::SetColor(Color color) const
{
    _typeText->SetColor(color);
}

void StuntTypeWidget::Init()
{
    // Without a category any stunt counts, which needs no telling.
    const auto* category = Client().Content->StuntCategories.Find(InputParams().StuntType);
    // Decided before the return, so that a reused widget shows again once its category is known.
    GetSceneObject().SetActive(category != nullptr);
    if (!category)
        return;
    // The icon comes from the category's preset, in the variant with an outline.
    IconBinding::ShowOf(*_typeIconImage, std::string(category->Preset), &StuntCategoryPreset::IconWithOutline)
        .AddTo(Disposables());
    Client().LocalizationSystem->Localize(_typeText, category->TitlePhrase).AddTo(Disposables());
}

void StuntPointsWidget::Init()
{
    _pointsText->SetText(AmountText(InputParams().Points));
}

void FastTrackDepthWidget::Init()
{
    // With Reached 3 and Depth 10 it reads "3/10".
    _depthText->SetText(Format("{0}/{1}", InputParams().Reached, InputParams().Depth));
}

void BikeTitleWidget::Init()
{
    // Plain text: the title is shown as given and is not looked up as a phrase.
    _titleText->SetPlainText(InputParams().BikeTitle);
}

void BikeDeliveryMissionWidget::Init()
{
    const auto* bike = Client().Content->Bikes.Find(InputParams().BikeId);
    // An id that the game data lacks hides the widget and leaves its old title and icon untouched.
    GetSceneObject().SetActive(bike != nullptr);
    if (!bike)
        return;
    _bikeTitleText->SetPlainText(bike->Title);
    // Takes the sprite meant for deliveries from the bike's preset.
    IconBinding::ShowOf(*_bikeIconImage, std::string(bike->Preset), &BikePreset::DeliveryBikeSprite)
        .AddTo(Disposables());
}

void BikeDeliveryMissionCheckPointsWidget::Init()
{
    _checkPointsText->SetText(std::to_string(InputParams().CheckPoints));
}
}
