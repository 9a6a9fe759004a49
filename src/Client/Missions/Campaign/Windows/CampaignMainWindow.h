#pragma once

#include "Client/Missions/Campaign/CampaignData.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class ScrollView;
}

namespace Game
{
class CampaignMissionView;
class CampaignView;

struct CampaignMainWindowParams
{
    std::vector<CampaignData> Campaigns;
    /// Missions that are done in all campaigns together, which is what opens the next one.
    int CompletedMissions = 0;
    std::function<void(const CampaignMission&)> StartMission;
};

/// The player picks a campaign, and then a mission of it.
class CampaignMainWindow final : public TypedWindow<CampaignMainWindow, CampaignMainWindowParams>
{
    OBJECT_TYPE(CampaignMainWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;
    /// Back to the campaigns, and from there out of the window.
    void OnCloseButtonClicked() override;
    void PopulateCampaigns();
    // Takes it by value, as the card that gives it goes.
    void PopulateMissions(CampaignData campaign);
    void OnMissionStart(CampaignMission mission);
    void SaveCurrentCampaignPosition() const;
    /// Puts the cards beside each other, over the whole width at least.
    template <class Card, class Record>
    Card& AddCard(const Ref<Card>& card, Record record);
    void ShowFrom(std::function<float()> position);

    Ref<Label> _mainTitle;
    Ref<ScrollView> _scroller;
    Ref<CampaignView> _campaignView;
    Ref<CampaignMissionView> _campaignMissionView;
    /// About the missions' bonus.
    Ref<SceneObject> _bonusHint;

    /// The campaign whose missions are shown; else 0.
    int _selectedCampaign = 0;
    DisposableGroup _elements;
};
}
