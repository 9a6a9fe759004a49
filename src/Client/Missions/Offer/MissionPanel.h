#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Missions/Offer/MissionOffer.h"

namespace Engine
{
class Button;
class Image;
class Label;
class Slider;
}

namespace Game
{
class DataRelatedTimer;
class MissionWindowWidgetFactory;
class MoneyView;

/// Something that changes while a mission runs, such as the health of its cargo.
struct MissionPanelLine
{
    /// The address of a sprite.
    std::string Icon;
    /// A phrase key, with the number for its "{0}"; may be "".
    std::string CaptionCode;
    int Number = 0;
    // Both are asked again every second.
    std::function<std::string()> Value;
    /// 0..1, for a bar; may be none.
    std::function<float()> Share;
};

class MissionPanelLineView final : public ClientInitializableComponent<MissionPanelLine>
{
    GAME_COMPONENT(MissionPanelLineView, MissionPanelLine)

private:
    void Init() override;
    void Show() const;

    Ref<Image> _icon;
    Ref<Label> _caption;
    Ref<Label> _value;
    Ref<Slider> _bar;
};

struct MissionPanelParams
{
    /// What was offered. Its map and its life are not shown, nor what the time and the lines tell better.
    MissionOffer Offer;
    /// Seconds; none without a limit.
    std::function<double()> TimeLeft;
    std::vector<MissionPanelLine> Lines;
    /// The name of the question in analytics.
    std::string PopupId;
    /// The player has confirmed giving it up. May be none.
    std::function<void()> OnRejectCallback;
};

/// A running mission of any kind, beside the map: "templates/missions/Panel". Its system makes the record.
class MissionPanel final : public ClientInitializableComponent<MissionPanelParams>
{
    GAME_COMPONENT(MissionPanel, MissionPanelParams)

private:
    void Init() override;
    void ShowReward(MoneyView& view, const std::optional<RewardMoney>& reward);
    void AskToCancel();

    Ref<Label> _title;
    Ref<Label> _description;
    Ref<SceneObject> _time;
    Ref<DataRelatedTimer> _timer;
    Ref<MoneyView> _baseReward;
    Ref<MoneyView> _bonusReward;
    Ref<MissionWindowWidgetFactory> _facts;
    Ref<MissionPanelLineView> _lineTemplate;
    Ref<SceneObject> _lines;
    Ref<Button> _cancelButton;
};
}
