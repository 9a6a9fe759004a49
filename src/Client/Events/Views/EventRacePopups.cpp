/*
 * Fills the result list once from the window's parameters, for as long as the window lives, and
 * closes either window by its button.
 */
#include "Client/Events/Views/EventRacePopups.h"

namespace Game
{
DESCRIBE_TYPE(EventRaceResultPopup, Window, FIELD(_scroller), FIELD(_okButton));
DESCRIBE_TYPE(EventRaceCompletedPopup, Window, FIELD(_okButton));

void EventRaceResultPopup::Init()
{
    _scroller.Init(InputParams().Items).AddTo(Disposables());
    OnClick(_okButton, [this] { Close(); });
}

void EventRaceCompletedPopup::Init()
{
    OnClick(_okButton, [this] { Close(); });
}
}
