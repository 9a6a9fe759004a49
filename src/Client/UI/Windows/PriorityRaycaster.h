#pragma once

#include "Engine/Canvas/Canvas.h"
#include "Runtime/Game.h"

namespace Game
{
/// A window's hit tester. All that is in the window has the window's rank, so a part drawn by a higher order of its
/// own, such as a drop-down's list, takes no pointer from the windows above.
class PriorityRaycaster final : public HitTester
{
    OBJECT_TYPE(PriorityRaycaster)

    int Priority(int /*sortingOrder*/) const override { return _sortOrderPriority; }
    void SetSortOrder(int sortOrder) { _sortOrderPriority = sortOrder; }

private:
    int _sortOrderPriority = 0;
};
}
