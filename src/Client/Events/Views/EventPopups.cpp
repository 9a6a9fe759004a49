/*
 * Fills three windows from their parameters: a cancelled event, the earnings of a mass delivery,
 * and the bike types a race admits. Each `Init` writes the values once and binds the button to
 * `Close`. The last one also reads the player's bikes and the content, to show how many of each
 * listed type are owned.
 */
#include "Client/Events/Views/EventPopups.h"

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventCancelledPopup, Window, FIELD(_eventLabel), FIELD(_okButton));
DESCRIBE_TYPE(EventMassDeliveryResultPopup, Window, FIELD(_eventText), FIELD(_localPlayerScoresText),
              FIELD(_allPlayersScoresText), FIELD(_localPlayerReward), FIELD(_coopReward), FIELD(_resultReward),
              FIELD(_okButton));
DESCRIBE_TYPE(UnsuitableMotoForRaceItemBikeTypeInfoView, Component, FIELD(_typeText), FIELD(_countText),
              FIELD(_notAvailableCapture));
DESCRIBE_TYPE(UnsuitableMotoForRacePopup, Window, FIELD(_bikeTypeContainers), FIELD(_okButton));

namespace
{
int CountBikesOfType(const ClientServices& client, std::string_view type)
{
    int count = 0;
    // An owned bike that the content does not know is skipped. The comparison adds 1 or 0, so two
    // bikes of the type and one of another give 2.
    for (const UserBikes::Bike& owned : client.User->Bikes().AvailableBikes())
        if (const WebContent::Bikes* bike = client.Content->Bikes.Find(owned.Id))
            count += bike->Type == type;
    return count;
}
}

void EventCancelledPopup::Init()
{
    Localize(_eventLabel, InputParams().EventTitlePhrase);
    // With an empty phrase the label's whole object is switched off.
    _eventLabel->GetSceneObject().SetActive(!InputParams().EventTitlePhrase.empty());
    OnClick(_okButton, [this] { Close(); });
}

void EventMassDeliveryResultPopup::Init()
{
    const Params& result = InputParams();
    Localize(_eventText, result.EventTitlePhrase);
    _localPlayerScoresText->SetText(AmountText(result.LocalPlayerScores));
    _allPlayersScoresText->SetText(AmountText(result.AllPlayersScores));
    // The total is shown as passed in, not summed here, so the caller must keep it in step with
    // the other two. All three use the same currency.
    for (const auto& [view, amount] : {std::pair{_localPlayerReward, result.PlayerRewardAmount},
                                       {_coopReward, result.CoopRewardAmount},
                                       {_resultReward, result.ResultRewardAmount}})
        view->Init({result.MoneyCode, amount}).AddTo(Disposables());
    OnClick(_okButton, [this] { Close(); });
}

Disposable UnsuitableMotoForRaceItemBikeTypeInfoView::SetInfo(const std::string& type, int amount) const
{
    // For 0 the "not available" object replaces the number; from 1 up the number is shown.
    _notAvailableCapture->SetActive(amount == 0);
    _countText->GetSceneObject().SetActive(amount > 0);
    _countText->SetText(std::to_string(amount));
    // The type that is matched against the content also serves as the phrase key. The caller has
    // to keep the returned subscription.
    return TextLabelExtensions::Localize(_typeText, Window::Client().Content, type);
}

void UnsuitableMotoForRacePopup::Init()
{
    const std::vector<std::string>& types = InputParams().AvailableBikeTypes;
    // Runs over the rows of the template, not over the types: with 4 rows and 2 types the last two
    // rows are hidden, and the check keeps `types[row]` within range.
    for (size_t row = 0; row < _bikeTypeContainers.size(); ++row)
    {
        _bikeTypeContainers[row]->SetVisible(row < types.size());
        if (row < types.size())
            _bikeTypeContainers[row]->SetInfo(types[row], CountBikesOfType(Client(), types[row])).AddTo(Disposables());
    }
    OnClick(_okButton, [this] { Close(); });
}
}
