/*
 * Fills the cards of campaigns and missions and reports when the player starts one. CampaignView
 * and CampaignMissionView share a face and a start button, which they initialize with their own
 * texts and hints. A mission's card also asks ModifiersOf what is special about it, and takes one
 * pooled view for each modifier and reward. Bindings, subscriptions and pooled views go into the
 * Disposables of their card, so they end with its use.
 */
#include "Client/Missions/Campaign/Windows/CampaignCards.h"

#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/TemplatePool.h"
#include "Shared/Missions/DeliveryRewards.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(CampaignStartButton, Component, FIELD(_activeButton), FIELD(_deactiveButton), FIELD(_hint),
              FIELD(_hintText));
DESCRIBE_TYPE(CampaignCardFace, Component, FIELD(_typeIcon), FIELD(_typeIcons), FIELD(_picture), FIELD(_pictures),
              FIELD(_title), FIELD(_description));
DESCRIBE_TYPE(CampaignView, Component, FIELD(_face), FIELD(_progress), FIELD(_start));
DESCRIBE_TYPE(CampaignMissionModificatorView, Component, FIELD(_icon), FIELD(_text), FIELD(_icons));
DESCRIBE_TYPE(CampaignMissionRewardView, Component, FIELD(_money), FIELD(_bonusLabel));
DESCRIBE_TYPE(CampaignMissionView, Component, FIELD(_face), FIELD(_completedMark), FIELD(_start), FIELD(_modificators),
              FIELD(_modificatorView), FIELD(_rewards), FIELD(_rewardView));

namespace
{
constexpr const char* ChainHintCode = "campaign_chainselect_err_needmoremission";
constexpr const char* MissionHintCode = "campaign_levelselect_err_needmoremissions";
/// Real seconds.
constexpr float ErrorHintShowingTime = 3;
}

// Shows exactly one of the two buttons. The locked one stays pressable, because its press is what
// opens the hint.
void CampaignStartButton::Init()
{
    const auto& [isUnlocked, hintCode, hintValues] = InputParams();
    _activeButton->GetSceneObject().SetActive(isUnlocked);
    _deactiveButton->GetSceneObject().SetActive(!isUnlocked);
    _hint->SetActive(false);
    TextLabelExtensions::Localize(_hintText, Client().Content, hintCode, hintValues).AddTo(Disposables());
    _deactiveButton->Clicked().Subscribe([this] { ToggleHint(); }).AddTo(Disposables());
    // The timer sits in its own slot, outside Disposables, so it is stopped here; otherwise it
    // could touch the hint after this use has ended.
    AtDispose([this] { _hintHideDelayedCall.Clear(); });
}

Observable<> CampaignStartButton::OnStart() const
{
    return _activeButton->Clicked();
}

// A press opens the hint or closes an open one, and replaces the timer each time. Opened at 0 s,
// closed at 1 s and opened again at 2 s, the hint hides at 5 s and not at 3 s.
void CampaignStartButton::ToggleHint()
{
    _hint->SetActive(!_hint->IsActive());
    _hintHideDelayedCall =
        Streams::Timer(ErrorHintShowingTime, Clock::Real).Subscribe([this] { _hint->SetActive(false); });
}

void CampaignCardFace::Init()
{
    const CampaignMission& mission = InputParams();
    // A type without an icon leaves the image as it is, unlike the picture below.
    if (const Ref<Sprite>* icon = _typeIcons.Find(mission->MissionType))
        IconBinding::Set(*_typeIcon, *icon);
    // A mission without a picture sets null, so that no picture of another mission remains.
    const Ref<Sprite>* picture = _pictures.Find(mission->Id);
    IconBinding::Set(*_picture, picture ? *picture : nullptr);
}

// Both kinds of card call this after Init: a campaign gives the phrases of its chain, a mission
// those of its terms.
void CampaignCardFace::SetTexts(std::string_view titleKey, std::string_view descriptionKey)
{
    TextLabelExtensions::Localize(_title, Client().Content, titleKey).AddTo(Disposables());
    TextLabelExtensions::Localize(_description, Client().Content, descriptionKey).AddTo(Disposables());
}

void CampaignView::Init()
{
    const auto& [campaign, completedMissions] = InputParams();
    GetSceneObject().SetName(campaign.Chain->TitlePhrase);
    // Needs at least one mission in the campaign, since front() of an empty list is undefined.
    _face->Init(campaign.MissionsData.front()).AddTo(Disposables());
    _face->SetTexts(campaign.Chain->TitlePhrase, campaign.Chain->DescriptionPhrase);
    const auto completed = std::ranges::count_if(
        campaign.MissionsData, [](const CampaignMission& mission) { return mission->AlreadyCompleted; });
    _progress->SetText(Format("{0}/{1}", completed, campaign.MissionsData.size()));
    // The hint tells how many missions are still missing: with an AccessNum of 10 and 7 done, it
    // says 3. For an unlocked campaign the number may be 0 or less, but there the button that
    // opens the hint is hidden.
    _start->Init({campaign.IsUnlocked, ChainHintCode, {campaign.Chain->AccessNum - completedMissions}})
        .AddTo(Disposables());
}

// The stream carries its own copy of the campaign, so a listener may remove this card while it
// handles the start.
Observable<CampaignData> CampaignView::OnStart() const
{
    return _start->OnStart().Map([campaign = InputParams().Data] { return campaign; });
}

// The order of the list is the order on the card: timer, cargo or target, then categories. A
// follow mission with a Timer of 90, a cautious target and no place gives Timer, CarTarget and
// CarefulTarget.
std::vector<CampaignModifier> ModifiersOf(const CampaignMissionData& mission, const Content& content)
{
    using enum CampaignModifierType;
    const WebContent::CampaignMissions& terms = *mission.Terms;
    std::vector<CampaignModifier> modifiers;
    if (terms.Timer > 0)
        modifiers.push_back({.Type = Timer, .Text = "{0}", .Seconds = terms.Timer});
    if (mission.MissionType == MissionType::CampaignDelivery && terms.Fragile > 0)
        modifiers.push_back({FragileCargo});
    if (mission.MissionType == MissionType::CampaignFollow)
    {
        const Ref<FollowCampaignMissionSceneData> place = mission.Place.As<FollowCampaignMissionSceneData>();
        // Indexed by the number of the TargetType, so the order here must match that enum. A
        // number past the end makes at() throw.
        constexpr std::array Targets{CarTarget, PedestrianTarget, BikeTarget};
        modifiers.push_back({Targets.at(place ? static_cast<size_t>(place->TargetType) : 0)});
        if (terms.CautiousTarget)
            modifiers.push_back({CarefulTarget});
    }
    if (mission.MissionType == MissionType::CampaignStunt)
    {
        for (const ContentText& type : terms.BikeCategories)
            modifiers.push_back({BikeCategory, type});
        for (const ContentText& code : terms.StuntCategories)
        {
            // An unknown category gets an empty address, and the view then falls back to the icon
            // of the modifier's type.
            const WebContent::StuntCategories* category = content.StuntCategories.Find(code);
            modifiers.push_back({StuntCategory, "", category ? std::string(category->Preset) : ""});
        }
    }
    return modifiers;
}

// A picture's own address goes before the icon of the type. With neither, the image is left as it
// is.
void CampaignMissionModificatorView::Init()
{
    const auto& [type, text, iconAddress, seconds] = InputParams();
    if (!iconAddress.empty())
        IconBinding::Show(*_icon, iconAddress).AddTo(Disposables());
    else if (const Ref<Sprite>* icon = _icons.Find(type))
        IconBinding::Set(*_icon, *icon);
    // Modifiers without a text, such as a target, show the icon alone.
    _text->GetSceneObject().SetActive(!text.empty());
    // Copies the seconds, because the function may be called after this method has returned.
    const auto tellTime = [seconds = seconds] { return TimeSpanExtensions::LocalizedShortTimeFormat(seconds); };
    Client().LocalizationSystem->Localize(_text, text, {PhraseValue::Told(tellTime)}).AddTo(Disposables());
}

void CampaignMissionRewardView::Init()
{
    _money->Init(InputParams().Money).AddTo(Disposables());
    _bonusLabel->SetActive(InputParams().IsBonus);
}

void CampaignMissionView::Init()
{
    const CampaignMissionData& mission = *InputParams();
    GetSceneObject().SetName(mission.Id);
    _face->Init(InputParams()).AddTo(Disposables());
    _face->SetTexts(mission.Terms->Title, mission.Terms->DescriptionPhrase);
    _completedMark->SetActive(mission.AlreadyCompleted);
    _start->Init({mission.IsUnlocked, MissionHintCode}).AddTo(Disposables());

    TemplatePool& pool = *Client().TemplatePool;
    for (const CampaignModifier& modifier : ModifiersOf(mission, *Client().Content))
        pool.Get(_modificatorView, modifier, _modificators.Get()).AddTo(Disposables());
    // A copy, so that scaling it by the reward rate leaves the mission's own data unchanged.
    RewardMoney base = mission.BaseReward;
    base.Amount = DeliveryRewards::GetOfferedReward(base.Amount, mission.RewardRate);
    // A base reward of 0 gets no view. Bonus rewards follow without such a check.
    if (base.Amount > 0)
        pool.Get(_rewardView, {base}, _rewards.Get()).AddTo(Disposables());
    for (const RewardMoney& bonus : mission.BonusRewards)
        pool.Get(_rewardView, {bonus, true}, _rewards.Get()).AddTo(Disposables());
}

Observable<CampaignMission> CampaignMissionView::OnStart() const
{
    return _start->OnStart().Map([mission = InputParams()] { return mission; });
}
}
