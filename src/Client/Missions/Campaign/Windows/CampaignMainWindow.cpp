/*
 * Shows a scrolling row of cards on two levels: first the campaigns, then the missions of the
 * chosen one. `_selectedCampaign` tells the level, and `_elements` owns the cards shown and their
 * subscriptions. Each change of level clears them, adds new cards and ends in ShowFrom, which lays
 * out the row and scrolls it. Leaving a campaign's missions, by closing or by starting one, first
 * saves how far the row was scrolled.
 */
#include "Client/Missions/Campaign/Windows/CampaignMainWindow.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/Campaign/Windows/CampaignCards.h"
#include "Engine/Canvas/ScrollView.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game
{
DESCRIBE_TYPE(CampaignMainWindow, Window, FIELD(_mainTitle), FIELD(_scroller), FIELD(_campaignView),
              FIELD(_campaignMissionView), FIELD(_bonusHint));

namespace
{
constexpr const char* CampaignsTitle = "campaign_chainselect_title";
}

void CampaignMainWindow::Init()
{
    // The cards are not in Disposables, since they change while the window is open, so they need
    // their own clearing at its end.
    AtDispose([this] { _elements.Clear(); });
    PopulateCampaigns();
    // The cards fill the width also once the game's window has another one.
    const auto width = [this] { return UiRect::Of(*_scroller).Width(); };
    const auto position = [this] { return _scroller->Content()->AnchoredPosition().X; };
    Streams::Watch(width).Subscribe([this, position](float) { ShowFrom(position); }).AddTo(Disposables());
}

template <class Card, class Record>
Card& CampaignMainWindow::AddCard(const Ref<Card>& card, Record record)
{
    Card& added = Client().TemplatePool->Get(card, std::move(record), &_scroller->Content()->GetSceneObject());
    added.AddTo(_elements);
    return added;
}

void CampaignMainWindow::PopulateCampaigns()
{
    // 0 stands for the list of campaigns, and the close button relies on it. A campaign with the
    // Id 0 would be taken for that list.
    _selectedCampaign = 0;
    Localize(_mainTitle, CampaignsTitle);
    _bonusHint->SetActive(false);
    _elements.Clear();
    for (const CampaignData& campaign : InputParams().Campaigns)
        AddCard(_campaignView, CampaignViewParams{campaign, InputParams().CompletedMissions})
            .OnStart()
            .Subscribe([this](const CampaignData& chosen) { PopulateMissions(chosen); })
            .AddTo(_elements);
    ShowFrom([] { return 0; });
}

void CampaignMainWindow::PopulateMissions(CampaignData campaign)
{
    _selectedCampaign = campaign.Chain->Id;
    Localize(_mainTitle, campaign.Chain->TitlePhrase);
    _bonusHint->SetActive(true);
    _elements.Clear();
    for (const CampaignMission& mission : campaign.MissionsData)
        AddCard(_campaignMissionView, mission)
            .OnStart()
            .Subscribe([this](const CampaignMission& chosen) { OnMissionStart(chosen); })
            .AddTo(_elements);

    // A saved position goes before the search for the first uncompleted mission.
    const auto& saved = Client().LocalDataStorage->Runtime.CampaignsPosition;
    if (const auto position = saved.find(_selectedCampaign); position != saved.end())
        return ShowFrom([left = position->second] { return left; });
    const auto isOpen = [](const CampaignMission& mission) { return !mission->AlreadyCompleted; };
    // With 10 missions of which the first 3 are done, the share is 0.3, and a row 2000 wide moves
    // to -600. If all are done, the share is 1 and ShowFrom stops at the right end.
    const auto firstOpen = std::ranges::find_if(campaign.MissionsData, isOpen) - campaign.MissionsData.begin();
    ShowFrom([this, share = static_cast<float>(firstOpen) / static_cast<float>(campaign.MissionsData.size())] {
        return -_scroller->Content()->Width() * share;
    });
}

/// `position` is the content's, and asked once the cards have their places.
void CampaignMainWindow::ShowFrom(std::function<float()> position)
{
    UiRect& content = *_scroller->Content();
    content.SetWidth(0);
    const float visible = UiRect::Of(*_scroller).Width();
    // Few cards still get the full visible width, which leaves 0 as the only position. With a row
    // of 2000 in a view of 800, positions run from -1200 to 0.
    content.SetWidth(std::max(content.WantedWidth(), visible));
    // Past its end the list would spring back.
    content.SetAnchoredPosition({Math::Clamp(position(), visible - content.Width(), 0.0f), 0});
    // Movement left from an earlier scroll would carry the row away from its new place.
    _scroller->StopMovement();
}

void CampaignMainWindow::SaveCurrentCampaignPosition() const
{
    Client().LocalDataStorage->Runtime.SaveCampaignPosition(_selectedCampaign,
                                                            _scroller->Content()->AnchoredPosition().X);
}

void CampaignMainWindow::OnMissionStart(CampaignMission mission)
{
    SaveCurrentCampaignPosition();
    // Copied before Close, because the window's parameters may not outlive it.
    const auto start = InputParams().StartMission;
    Close();
    start(mission);
}

void CampaignMainWindow::OnCloseButtonClicked()
{
    if (_selectedCampaign == 0)
        return (void)Close();
    // Must come before PopulateCampaigns, which resets both the selected campaign and the scroll
    // position.
    SaveCurrentCampaignPosition();
    PopulateCampaigns();
}
}
