#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class Label;
}

namespace Game
{
class AnimatedToggleView;

namespace WebContent
{
struct NotificationCategories;
struct Notifications;
}

/// Keyed by the id of a reminder. One without an entry is allowed.
using NotificationAllowances = OrderedMap<int, bool>;

struct ToggleInSettingsViewParams
{
    const WebContent::Notifications* Content = nullptr;
    /// The owner's, which a flip changes.
    NotificationAllowances* AllowanceMap = nullptr;
};

/// The switch of one reminder.
class ToggleInSettingsView final : public ClientInitializableComponent<ToggleInSettingsViewParams>
{
    GAME_COMPONENT(ToggleInSettingsView, ToggleInSettingsViewParams)

private:
    void Init() override;

    Ref<AnimatedToggleView> _toggleView;
    Ref<Label> _titleText;
};

struct NotificationCategoryViewParams
{
    const WebContent::NotificationCategories* Content = nullptr;
    NotificationAllowances* AllowanceMap = nullptr;
};

/// The name of a category, and a switch for each of its reminders that is not hidden.
class NotificationCategoryView final : public ClientInitializableComponent<NotificationCategoryViewParams>
{
    GAME_COMPONENT(NotificationCategoryView, NotificationCategoryViewParams)

private:
    void Init() override;

    Ref<Label> _titleText;
    Ref<ToggleInSettingsView> _templateView;
    /// They take the switches in turn.
    std::vector<Ref<SceneObject>> _columns;
};
}
