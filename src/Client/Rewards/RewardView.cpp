/*
 * Turns a reward into what a tile shows. `Init` asks the variant for its kind, switches the parts
 * of the tile on or off to match, and then finds the icon: money and stunts by code, a whole bike
 * by its preset, the rest through `LookOf`. The icon bindings go to the view's disposables, so
 * they end with it.
 */
#include "Client/Rewards/RewardView.h"

#include "Client/Player/BikePreset.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(RewardView, Component, FIELD(_button), FIELD(_icon), FIELD(_moneyAmountText), FIELD(_bikeIconImage),
              FIELD(_greenState), FIELD(_blueState));

std::optional<CustomizationItem> LookOf(const RewardModelBase& reward, Ref<User> user, const Content& content)
{
    // Flags and nitro carry no bike id, so they go on the bike that is equipped at the time of the
    // call; a colour or a bike brings its own.
    const int equippedId = user->Bikes().EquippedBikeId().Value();
    if (const auto* color = std::get_if<BikeColorRewardModel>(&reward))
        return CustomizationItem(user, content, color->BikeId, CustomizationSlotType::MiddleBike, color->ColorId);
    if (const auto* flag = std::get_if<BikeFlagRewardModel>(&reward))
        return CustomizationItem(user, content, equippedId, CustomizationSlotType::Flag, flag->FlagId);
    if (const auto* nitro = std::get_if<BikeNitroRewardModel>(&reward))
        return CustomizationItem(user, content, equippedId, nitro->NitroSlotType, nitro->NitroId);
    if (const auto* bike = std::get_if<BikeRewardModel>(&reward))
        return CustomizationItem(user, content, bike->BikeId, CustomizationSlotType::MiddleBike,
                                 content.Bikes.At(bike->BikeId).DefaultColorId);
    return std::nullopt;
}

void RewardView::Init()
{
    const Content& content = *Client().Content;
    const RewardModelBase& model = InputParams().Model;
    const auto* money = std::get_if<MoneyRewardModel>(&model);
    const auto* color = std::get_if<BikeColorRewardModel>(&model);
    // Money has no preview, so its tile cannot be pressed even if the caller asks for that. The
    // parts are set both ways, on and off, so the earlier state of the tile does not matter.
    _button->GetSceneObject().SetActive(InputParams().IsClickable && !money);
    _moneyAmountText->GetSceneObject().SetActive(money != nullptr);
    _bikeIconImage->GetSceneObject().SetActive(color != nullptr);
    RestartEither(money && money->IsGreenState, _greenState, _blueState);

    const auto* bike = std::get_if<BikeRewardModel>(&model);
    // A bike's picture is wide, and has the tile for itself.
    UiRect::Of(*_icon).SetSize(bike ? Vector2(108, 72) : Vector2(64, 64));
    _icon->SetColor(Color::White);
    // Money, stunts and bikes are taken out first, which leaves colour, flag and nitro for the
    // last branch. `LookOf` has a value for these three; a new kind without a look needs its own
    // branch, or an empty optional would be dereferenced.
    if (money)
    {
        _moneyAmountText->SetText(AmountText(money->MoneyAmount));
        IconBinding::Show(*_icon, content.Money, money->MoneyCode).AddTo(Disposables());
    }
    else if (const auto* stunt = std::get_if<BikeStuntRewardModel>(&model))
        IconBinding::Show(*_icon, content.Stunts, stunt->StuntCode).AddTo(Disposables());
    else if (bike)
        IconBinding::ShowOf(*_icon, content.Bikes.At(bike->BikeId).Preset, &BikePreset::AvailableBikeSprite)
            .AddTo(Disposables());
    else
        LookOf(model, Client().User, content)->ShowIcon(*_icon).AddTo(Disposables());

    // A colour fills two pictures: its own icon above, and here the bike that it belongs to.
    if (color)
        IconBinding::ShowOf(*_bikeIconImage, content.Bikes.At(color->BikeId).Preset, &BikePreset::AvailableBikeSprite)
            .AddTo(Disposables());
}

Observable<> RewardView::Clicked() const
{
    return _button->Clicked();
}
}
