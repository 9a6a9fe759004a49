/*
 * Turns a mission's server record and its zone into what the shared mission screens and analytics
 * ask for. Terms and time left are read from the record at each call, so they stay current, while
 * the start point and centre are fixed at construction. Only a running mission has a model, and
 * only the active time depends on it.
 */
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"

#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Base/Math.h"
#include "WebContent/Records/SettingsRecords.h"

namespace Game
{
// The zone is referred to and not owned, and AsOffer still reads its marker, so unlike the
// positions that needs the zone to be there.
StuntMissionWrapper::StuntMissionWrapper(std::shared_ptr<UserStuntMissions::StuntMission> metaModel,
                                         const SceneStuntMissionData& zone,
                                         std::shared_ptr<const StuntMissionModel> model)
    : _metaModel(std::move(metaModel)), _sceneData(&zone), _model(std::move(model)), _startPoint(zone.StartPoint()),
      _center(zone.Center())
{
}

BikeTypeWidgetParams StuntMissionWrapper::BikeType() const
{
    // The code is copied into the function, so the text can be looked up later without this
    // wrapper.
    const auto translate = [code = _metaModel->MissionData().bikeType] {
        return LocalizationSystem::Client().LocalizationSystem->TextOf(code);
    };
    return {translate, "quest_stunter_mototype"};
}

// A snapshot: the seconds left are cut to whole ones now and do not follow the record afterwards.
MissionOffer StuntMissionWrapper::AsOffer(const WebContent::UiSettings& money) const
{
    const StuntMissionDTO& terms = _metaModel->MissionData();
    MissionOffer offer{.Type = MissionType::Stunt,
                       .Name = {TitleCode},
                       .DescriptionCode = DescriptionCode,
                       .BaseReward = RewardMoney{std::string(money.LikeMoneyCode), Reward()},
                       .LifeSeconds = Math::TruncateToInt(TimeLeft()),
                       .Widgets = {StuntPointsWidgetParams{terms.basePoints}, BikeType(),
                                   DurationWidgetParams{Math::TruncateToInt(terms.timer)},
                                   StuntTypeWidgetParams{terms.stuntCategory}},
                       .MapCenter = _center,
                       .Markers = {_sceneData->AsMarker()}};
    // The widget is added only for a sum above zero, so an offer without soft money shows no empty
    // bonus.
    if (terms.baseRewardSoft > 0)
        offer.Widgets.emplace_back(
            BonusRewardWidgetParams{{std::string(money.SoftMoneyCode), terms.baseRewardSoft}, FeeCode});
    return offer;
}

int StuntMissionWrapper::AnalyticsBaseTime() const
{
    return Math::RoundToInt(_metaModel->MissionData().timer);
}

int StuntMissionWrapper::AnalyticsActiveTime() const
{
    // An offer has no model and so reports 0.
    return _model ? Math::RoundToInt(_model->ActiveTime()) : 0;
}
}
