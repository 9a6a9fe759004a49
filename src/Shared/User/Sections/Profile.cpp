/*
 * Lists the members of the account's records, from the call count to the notification hours.
 */
#include "Shared/User/Sections/Profile.h"

namespace Game
{
DESCRIBE(ContextDiff, FIELD(rpcId));
DESCRIBE(TutorialDiff::HardStep, FIELD(step), FIELD(progress));
DESCRIBE(TutorialDiff::SoftStep, FIELD(step), FIELD(complete));
DESCRIBE(TutorialDiff, FIELD(hardSteps), FIELD(softSteps));
// `SettingsDiff` is a plain vector of these pairs, so it has no description of its own here.
DESCRIBE(SettingsKeyValuePair, FIELD(key), FIELD(value));
DESCRIBE(ProfileDiff, FIELD(nickModificationTime), FIELD(hasNickBeenChanged), FIELD(gender));
DESCRIBE(SocialDiff::LinkedAuth, FIELD(type));
DESCRIBE(SocialDiff, FIELD(linkedAuth));
DESCRIBE(AllowanceDiff, FIELD(contentId), FIELD(isAllowed));
DESCRIBE(NotificationsDiff, FIELD(isAllowed), FIELD(from), FIELD(to), FIELD(allowanceMap));
}
