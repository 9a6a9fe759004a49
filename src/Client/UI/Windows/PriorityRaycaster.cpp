/*
 * Describes the window's hit tester with its rank as a field.
 */
#include "Client/UI/Windows/PriorityRaycaster.h"

namespace Game
{
DESCRIBE_TYPE(PriorityRaycaster, HitTester, FIELD(_sortOrderPriority));
}
