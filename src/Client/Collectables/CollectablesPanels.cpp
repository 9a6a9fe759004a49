/*
 * Shows the progress in a district's unique collectables, read from the content and the player's
 * state. The overview counts all types together, the detailed view makes a row for each type, and
 * each row reads its own progress. Counts are read once, when a view is initialised, and do not
 * follow later takes. The rows are rebuilt whenever the map's focus is reported.
 */
#include "Client/Collectables/CollectablesPanels.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/DistrictRecords.h"

#include <set>

namespace Game
{
DESCRIBE_TYPE(UICollectablesOverviewView, Component, FIELD(_text), FIELD(_button), FIELD(_format));
DESCRIBE_TYPE(UICollectablesDetailedItemView, Component, FIELD(_collectableIcon), FIELD(_titleText),
              FIELD(_counterText), FIELD(_progressSlider), FIELD(_doneTween), FIELD(_inProgressTween));
DESCRIBE_TYPE(UICollectablesDetailedView, Component, FIELD(_rowTemplate), FIELD(_rowAnchor), FIELD(_bonusCityLabel),
              FIELD(_closeButton), FIELD(_shownTween), FIELD(_hiddenTween));

namespace
{
// Stands in when no district is available. It then only serves for the title, since rows need a
// district from the available list.
constexpr const char* FallbackDistrictCode = "marina";
}

void UICollectablesOverviewView::Init()
{
    const auto all = Client().Content->GetCollectablesInsideDistrict(InputParams().DistrictCode);
    // The state is asked only whether one can still be taken; whatever cannot counts as found.
    const auto isTaken = [](const auto* one) { return !Client().User->Collectables().CanTakeCollectable(one->Code); };
    // With the default format, 3 taken out of 12 read "3/12".
    _text->SetText(Format(_format, std::ranges::count_if(all, isTaken), std::ssize(all)));
}

Observable<> UICollectablesOverviewView::Clicked() const
{
    return _button->Clicked();
}

void UICollectablesDetailedItemView::Init()
{
    const auto& [typeCode, districtCode] = InputParams();
    const auto& types = Client().Content->CollectableTypes;
    IconBinding::Show(*_collectableIcon, types, typeCode).AddTo(Disposables());
    Client().LocalizationSystem->Localize(_titleText, types.At(typeCode).TitlePhrase).AddTo(Disposables());

    const auto [taken, total] = Client().User->Collectables().GetProgress(typeCode, districtCode);
    _counterText->SetText(Format("{0}/{1}", taken, total));
    // The casts keep the fraction: 3 of 4 gives 0.75, where integers would give 0.
    _progressSlider->SetValue(static_cast<float>(taken) / static_cast<float>(total));
    // Exactly one of the two tweens is restarted, the done one only when nothing is left to find.
    RestartEither(taken == total, _doneTween, _inProgressTween);
}

void UICollectablesDetailedView::Init()
{
    _closeButton->Clicked().Subscribe([this] { SetShown(false); }).AddTo(Disposables());
    const std::vector<std::string>& available = InputParams().AvailableDistrictCodes;
    // Fills the view at once, so that it has contents before the map first reports a focus.
    OnMapFocusPositionChanged(available.empty() ? FallbackDistrictCode : available.front());
    // Rows and title change with the district, so they are held apart from `Disposables()` and
    // cleared here by hand.
    AtDispose([this] {
        RestartSafe(_hiddenTween);
        _rows.Clear();
        _title.Clear();
    });
}

// Both the close button and the public `Show` and `Hide` end here, so observers of the visibility
// hear of each.
void UICollectablesDetailedView::SetShown(bool isShown)
{
    RestartEither(isShown, _shownTween, _hiddenTween);
    _visibility.Execute(isShown);
}

void UICollectablesDetailedView::OnMapFocusPositionChanged(const std::string& districtCode)
{
    // The old rows go first, even if the new district turns out to have none.
    _rows.Clear();
    if (std::ranges::count(InputParams().AvailableDistrictCodes, districtCode) > 0)
        ShowRows(districtCode);
    // The title is set for a district without rows too. A code that no district has leaves the
    // former title standing.
    for (const WebContent::Districts& district : Client().Content->Districts)
        if (district.DistrictCode == districtCode)
            _title = Client().LocalizationSystem->Localize(_bonusCityLabel, district.TitlePhrase);
}

void UICollectablesDetailedView::ShowRows(const std::string& districtCode)
{
    // `insert` reports true only for a type not seen before: collectables of types A, B, A give
    // two rows, in the order A, B.
    std::set<std::string> listed;
    for (const WebContent::Collectables* one : Client().Content->GetCollectablesInsideDistrict(districtCode))
        if (const std::string type = one->CollectableTypeCode; listed.insert(type).second)
            Client().TemplatePool->Get(_rowTemplate, {type, districtCode}, _rowAnchor.Get()).AddTo(_rows);
}
}
