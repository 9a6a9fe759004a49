/*
 * Declares one component for each kind of fact, bound to its record by the template argument and
 * by GAME_COMPONENT, which must name the same type. The record arrives as InputParams, and Init
 * turns it into what the labels and images show. The references are filled from the template
 * through the field descriptions, so a renamed field must be renamed there too. Init uses them
 * without a check, so a template has to set each one.
 */
#pragma once

// The small views of the facts about a mission. Their templates are in "templates/missions/widgets".

#include "Client/ClientInitializableComponent.h"
#include "Client/Missions/Widgets/MissionWidgetParams.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class MoneyView;

// Shown only for a limit above 0; a limit of 90 is shown as a short time in the player's language.
class DurationWidget final : public ClientInitializableComponent<DurationWidgetParams>
{
    GAME_COMPONENT(DurationWidget, DurationWidgetParams)

private:
    void Init() override;

    Ref<Label> _durationSec;
};

// Shows how fragile the cargo is by an icon, a phrase and, if the record has one, a colour behind
// them.
class CargoDifficultyWidget final : public ClientInitializableComponent<CargoDifficultyWidgetParams>
{
    GAME_COMPONENT(CargoDifficultyWidget, CargoDifficultyWidgetParams)

private:
    void Init() override;

    // Switched off for cargo without a colour.
    Ref<Image> _backColorImage;
    Ref<Image> _damageModifierIconImage;
    Ref<Label> _damageModifierText;
};

// Shows the bare number, even when it is 0.
class EndPointsWidget final : public ClientInitializableComponent<EndPointsWidgetParams>
{
    GAME_COMPONENT(EndPointsWidget, EndPointsWidgetParams)

private:
    void Init() override;

    Ref<Label> _countPointsLabel;
};

/// All that it says is in its template.
class CarefulTargetWidget final : public ClientInitializableComponent<CarefulTargetWidgetParams>
{
    GAME_COMPONENT(CarefulTargetWidget, CarefulTargetWidgetParams)
};

// Its icon is given by address, and so is bound and not set directly.
class FollowTargetWidget final : public ClientInitializableComponent<FollowTargetWidgetParams>
{
    GAME_COMPONENT(FollowTargetWidget, FollowTargetWidgetParams)

private:
    void Init() override;

    Ref<Image> _icon;
};

// The same in build as BonusRewardSimpleWidget; their records differ in type, so that each kind
// can have a template and a place of its own.
class BonusRewardWidget final : public ClientInitializableComponent<BonusRewardWidgetParams>
{
    GAME_COMPONENT(BonusRewardWidget, BonusRewardWidgetParams)

private:
    void Init() override;

    Ref<Label> _caption;
    Ref<MoneyView> _rewardView;
};

// Differs from BonusRewardWidget by its record, whose default caption is another phrase.
class BonusRewardSimpleWidget final : public ClientInitializableComponent<BonusRewardSimpleWidgetParams>
{
    GAME_COMPONENT(BonusRewardSimpleWidget, BonusRewardSimpleWidgetParams)

private:
    void Init() override;

    Ref<Label> _caption;
    Ref<MoneyView> _rewardView;
};

// Hides itself when the record's function gives an empty text. That is decided once, in Init, and
// not again when the language changes.
class BikeTypeWidget final : public ClientInitializableComponent<BikeTypeWidgetParams>
{
    GAME_COMPONENT(BikeTypeWidget, BikeTypeWidgetParams)

    /// Colours the type's text.
    void SetColor(Color color) const;

private:
    void Init() override;

    // Follows the language by asking the record's function again.
    Ref<Label> _typeText;
    // Follows the language by its phrase key.
    Ref<Label> _descriptionText;
};

// Looks its category up in the game data by code; an unknown or empty-handed lookup hides it.
class StuntTypeWidget final : public ClientInitializableComponent<StuntTypeWidgetParams>
{
    GAME_COMPONENT(StuntTypeWidget, StuntTypeWidgetParams)

private:
    void Init() override;

    Ref<Image> _typeIconImage;
    Ref<Label> _typeText;
};

// Writes the points as an amount, through AmountText, where the plain counters use bare digits.
class StuntPointsWidget final : public ClientInitializableComponent<StuntPointsWidgetParams>
{
    GAME_COMPONENT(StuntPointsWidget, StuntPointsWidgetParams)

private:
    void Init() override;

    Ref<Label> _pointsText;
};

// Puts both numbers into one label, the best run first.
class FastTrackDepthWidget final : public ClientInitializableComponent<FastTrackDepthWidgetParams>
{
    GAME_COMPONENT(FastTrackDepthWidget, FastTrackDepthWidgetParams)

private:
    void Init() override;

    Ref<Label> _depthText;
};

// Shows the title from the record as it is, without a lookup in the game data.
class BikeTitleWidget final : public ClientInitializableComponent<BikeTitleWidgetParams>
{
    GAME_COMPONENT(BikeTitleWidget, BikeTitleWidgetParams)

private:
    void Init() override;

    Ref<Label> _titleText;
};

// Gets only an id, and takes the title and the picture from the game data; without such a bike it
// hides.
class BikeDeliveryMissionWidget final : public ClientInitializableComponent<BikeDeliveryMissionWidgetParams>
{
    GAME_COMPONENT(BikeDeliveryMissionWidget, BikeDeliveryMissionWidgetParams)

private:
    void Init() override;

    Ref<Image> _bikeIconImage;
    Ref<Label> _bikeTitleText;
};

// Counts checkpoints for a bike delivery; a record type of its own keeps it apart from
// EndPointsWidget.
class BikeDeliveryMissionCheckPointsWidget final
    : public ClientInitializableComponent<BikeDeliveryMissionCheckPointsWidgetParams>
{
    GAME_COMPONENT(BikeDeliveryMissionCheckPointsWidget, BikeDeliveryMissionCheckPointsWidgetParams)

private:
    void Init() override;

    Ref<Label> _checkPointsText;
};
}
