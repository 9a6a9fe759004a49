#pragma once

// The cards of the `CampaignMainWindow`.

#include "Client/ClientInitializableComponent.h"
#include "Client/Missions/Campaign/CampaignData.h"
#include "Client/UI/Localization/PhraseValue.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Button;
class Image;
class Label;
class Sprite;
}

namespace Game
{
class MoneyView;

struct CampaignStartButtonParams
{
    bool IsUnlocked = false;
    /// What a locked one says when it is pressed: a phrase key.
    std::string HintCode;
    PhraseValues HintValues;
};

/// Opens a campaign or starts a mission, or tells what is missing.
class CampaignStartButton final : public ClientInitializableComponent<CampaignStartButtonParams>
{
    GAME_COMPONENT(CampaignStartButton, CampaignStartButtonParams)

    /// Fires only while it is unlocked.
    Observable<> OnStart() const;

private:
    void Init() override;
    void ToggleHint();

    Ref<Button> _activeButton;
    Ref<Button> _deactiveButton;
    Ref<SceneObject> _hint;
    Ref<Label> _hintText;
    DisposableSlot _hintHideDelayedCall;
};

/// What both kinds of card show: the kind of a mission, a picture of it, a title and a text.
class CampaignCardFace final : public ClientInitializableComponent<CampaignMission>
{
    GAME_COMPONENT(CampaignCardFace, CampaignMission)

    void SetTexts(std::string_view titleKey, std::string_view descriptionKey);

private:
    void Init() override;

    Ref<Image> _typeIcon;
    OrderedMap<MissionType, Ref<Sprite>> _typeIcons;
    Ref<Image> _picture;
    /// Keyed by the mission's id.
    OrderedMap<std::string, Ref<Sprite>> _pictures;
    Ref<Label> _title;
    Ref<Label> _description;
};

struct CampaignViewParams
{
    CampaignData Data;
    /// Missions that are done in all campaigns together.
    int CompletedMissions = 0;
};

/// A campaign. It shows the picture of its first mission.
class CampaignView final : public ClientInitializableComponent<CampaignViewParams>
{
    GAME_COMPONENT(CampaignView, CampaignViewParams)

    Observable<CampaignData> OnStart() const;

private:
    void Init() override;

    Ref<CampaignCardFace> _face;
    Ref<Label> _progress;
    Ref<CampaignStartButton> _start;
};

/// What makes a mission special.
enum class CampaignModifierType
{
    Timer,
    FragileCargo,
    CarefulTarget,
    CarTarget,
    BikeTarget,
    PedestrianTarget,
    BikeCategory,
    StuntCategory,
};
DESCRIBE_ENUM(CampaignModifierType, Timer, FragileCargo, CarefulTarget, CarTarget, BikeTarget, PedestrianTarget,
              BikeCategory, StuntCategory)

struct CampaignModifier
{
    CampaignModifierType Type = CampaignModifierType::Timer;
    /// A phrase key; may be empty. In its place "{0}" stand the seconds.
    std::string Text;
    /// The address of a picture of its own, in place of its type's.
    std::string IconAddress;
    int Seconds = 0;

    bool operator==(const CampaignModifier&) const = default;
};

/// Where the mission has no place, its target is taken for a car.
std::vector<CampaignModifier> ModifiersOf(const CampaignMissionData& mission, const Content& content);

class CampaignMissionModificatorView final : public ClientInitializableComponent<CampaignModifier>
{
    GAME_COMPONENT(CampaignMissionModificatorView, CampaignModifier)

private:
    void Init() override;

    Ref<Image> _icon;
    Ref<Label> _text;
    OrderedMap<CampaignModifierType, Ref<Sprite>> _icons;
};

struct CampaignMissionReward
{
    RewardMoney Money;
    /// Paid for the first time only.
    bool IsBonus = false;
};

class CampaignMissionRewardView final : public ClientInitializableComponent<CampaignMissionReward>
{
    GAME_COMPONENT(CampaignMissionRewardView, CampaignMissionReward)

private:
    void Init() override;

    Ref<MoneyView> _money;
    Ref<SceneObject> _bonusLabel;
};

class CampaignMissionView final : public ClientInitializableComponent<CampaignMission>
{
    GAME_COMPONENT(CampaignMissionView, CampaignMission)

    Observable<CampaignMission> OnStart() const;

private:
    void Init() override;

    Ref<CampaignCardFace> _face;
    Ref<SceneObject> _completedMark;
    Ref<CampaignStartButton> _start;
    Ref<SceneObject> _modificators;
    Ref<CampaignMissionModificatorView> _modificatorView;
    Ref<SceneObject> _rewards;
    Ref<CampaignMissionRewardView> _rewardView;
};
}
