/*
 * Shows the progress of a side task on a bar with separators at the borders of its intervals. Init
 * places the separators and the first value silently; later changes go through OnProgressChanged,
 * which plays a sound, moves the bar and announces borders newly reached. Borders and progress
 * both pass through BarValueOf, so they can be compared directly. Whether the object is seen
 * depends on both initialisation and _isAllowed.
 */
#include "Client/UI/Missions/MechanismView.h"

#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/Widgets/MechanismInfoView.h"
#include "Client/Missions/Widgets/SeparatorView.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Slider.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(MechanismView, Component, FIELD(_mechanismInfoView), FIELD(_hintText), FIELD(_progressBar),
              FIELD(_bevelImage), FIELD(_separatorView), FIELD(_mountRootSeparators), FIELD(_progressBarUpAudioTween),
              FIELD(_progressBarDownAudioTween));

namespace
{
constexpr const char* TargetDoneLocalizationKey = "quest_hud_target_done";
/// Without any progress the bar still shows its colour.
constexpr float InitialValueProgressBar = 0.023f;
/// Beyond it the end of the bar lies on that of its track.
constexpr float NormalizedValueVisibleBevel = 0.988f;
}

void MechanismView::Init()
{
    // The HUD may have been hidden before the side task began, and then the bar starts out hidden.
    GetSceneObject().SetActive(_isAllowed);
    AtDispose([this] { GetSceneObject().SetActive(false); });

    const MechanismModel& model = *InputParams().Model;
    const WebContent::Mechanisms& mechanism = model.MechanismContent();
    _mechanismInfoView->Init({mechanism.Id}).AddTo(Disposables());
    TextLabelExtensions::LocalizeThrough(_hintText, Client().Content, mechanism.HintPhrase,
                                         InputParams().FillHintWithData)
        .AddTo(Disposables());
    SpawnSeparators();
    ShowBarValue(BarValueOf(model.Progress().Value()));
    model.Progress()
        .SkipCurrent()
        .Subscribe([this](int progress) { OnProgressChanged(progress); })
        .AddTo(Disposables());
}

void MechanismView::SetAllowed(bool isAllowed)
{
    _isAllowed = isAllowed;
    // Allowing alone is not enough: without a running side task the bar stays hidden.
    GetSceneObject().SetActive(isAllowed && IsInitialized().Value());
}

void MechanismView::SpawnSeparators()
{
    const MechanismModel& model = *InputParams().Model;
    // Drops the references left from an earlier side task; the separators themselves were handed
    // to Disposables().
    _separators.clear();
    int rewardBefore = 0;
    for (const auto& interval : model.MechanismContent().Intervals)
    {
        // Rewards in the content are totals, while a mark shows what its own step adds: 100, 250
        // and 450 become 100, 150 and 200. The number is taken before the separator is stored, so
        // it starts at 1.
        const SeparatorViewParams mark{.CountMoney = interval.Reward - std::exchange(rewardBefore, interval.Reward),
                                       .Threshold = BarValueOf(interval.Border),
                                       .Number = static_cast<int>(_separators.size()) + 1};
        SeparatorView& separator = Client().TemplatePool->Get(_separatorView, mark, _mountRootSeparators.Get());
        _separators.emplace_back(&separator.AddTo(Disposables()));
        // What a side task begins with is no news.
        separator.RefreshState(model.Progress().Value() >= interval.Border);
    }
}

float MechanismView::BarValueOf(int progress) const
{
    // Maps progress onto the range from 0.023 to 1. Half of the maximum gives 0.023 + 0.977 * 0.5
    // = 0.5115.
    const float fraction =
        Math::InverseLerp(0, static_cast<float>(InputParams().Model->MaxProgress()), static_cast<float>(progress));
    return Math::Lerp(InitialValueProgressBar, 1, fraction);
}

void MechanismView::ShowBarValue(float value) const
{
    _progressBar->SetNormalizedValue(value);
    _bevelImage->SetEnabled(value <= NormalizedValueVisibleBevel);
}

void MechanismView::OnProgressChanged(int progress)
{
    const float value = BarValueOf(progress);
    // Must read the bar before ShowBarValue overwrites it. An unchanged value counts as down.
    TweenAnimation& sound =
        value > _progressBar->NormalizedValue() ? *_progressBarUpAudioTween : *_progressBarDownAudioTween;
    // A sound that is still playing is left to finish, so quick changes do not cut it off.
    if (!sound.IsPlaying())
        sound.Restart();
    ShowBarValue(value);

    // A border is announced once and stays passed even if progress falls back. A jump over two
    // borders gives two notices. Reaching a border exactly counts, as both values come from the
    // same calculation.
    for (const Ref<SeparatorView>& separator : _separators)
        if (!separator->Passed() && separator->Threshold() <= value)
        {
            separator->RefreshState(true);
            GetNotificationWindow()->SmallWithIconNotifier(TargetDoneLocalizationKey, {separator->Number()});
        }
}
}
