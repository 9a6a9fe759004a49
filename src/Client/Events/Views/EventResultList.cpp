/*
 * Fills one row of a result list from its parameters when the cell is initialized. The same code
 * serves points and race times, told apart by a described field and not by the data. Icon bindings
 * are tied to the cell's disposables.
 */
#include "Client/Events/Views/EventResultList.h"

#include "Client/Player/BikePreset.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventCompletePlayersInfoItem, ListCell, FIELD(_placeText), FIELD(_nicknameText), FIELD(_scoresText),
              FIELD(_rewardAmountText), FIELD(_rewardIcon), FIELD(_bikeTitleText), FIELD(_bikeImage),
              FIELD(_currentPlayerTween), FIELD(_otherPlayerTween), FIELD(_isScoreATime));

void EventCompletePlayersInfoItem::Init()
{
    const EventResultRow& row = InputParams();
    const Content& content = *Client().Content;
    RestartEither(row.IsOwn, _currentPlayerTween, _otherPlayerTween);
    _placeText->SetText(std::to_string(row.Place));
    _nicknameText->SetPlainText(row.Nickname);
    _scoresText->SetText(_isScoreATime ? TimeSpanExtensions::ClockFormat(row.Score) : AmountText(row.Score));
    _rewardAmountText->SetText(row.Reward > 0 ? AmountText(row.Reward) : "–");
    const std::string money = row.MoneyCode.empty() ? std::string(content.UiSettings->LikeMoneyCode) : row.MoneyCode;
    // Both branches set the icon, so without a reward no earlier picture stays beside the dash.
    if (row.Reward > 0)
        IconBinding::Show(*_rewardIcon, content.Money, money).AddTo(Disposables());
    else
        IconBinding::Set(*_rewardIcon, nullptr);
    ShowBike();
}

void EventCompletePlayersInfoItem::ShowBike()
{
    const WebContent::Bikes* bike = Client().Content->Bikes.Find(InputParams().BikeId);
    _bikeTitleText->GetSceneObject().SetActive(bike);
    // The title depends on the bike being found, the image only on an id being given. An id that
    // is not in the content therefore hides the title but leaves the image object active, with an
    // empty preset name passed on.
    _bikeImage->GetSceneObject().SetActive(InputParams().BikeId != 0);
    _bikeTitleText->SetPlainText(bike ? std::string(bike->Title) : "");
    IconBinding::ShowOf(*_bikeImage, bike ? std::string(bike->Preset) : "", &BikePreset::TournamentBikeSprite)
        .AddTo(Disposables());
}
}
