/*
 * Lists the fields of the two one-member entries that other sections share.
 */
#include "Shared/User/Sections/Common.h"

namespace Game
{
DESCRIBE(IdEntry, FIELD(id));
DESCRIBE(CodeEntry, FIELD(code));
}
