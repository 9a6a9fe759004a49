/*
 * Describes the tutorial, settings, profile, social link and notification records for JSON.
 */
#include "Shared/User/Calls/Profile.h"

namespace Game
{
DESCRIBE(TutorialProgressRpcParameters, FIELD(step), FIELD(progress));
DESCRIBE(TutorialSoftCompleteRpcParameters, FIELD(step));
DESCRIBE(UpdateSettingsRpcParameters, FIELD(settings));
DESCRIBE(ProfileNickChangeRpcParameters, FIELD(nick));
DESCRIBE(ProfileGenderChangeRpcParameters, FIELD(gender));
DESCRIBE(AuthToken, FIELD(publicKeyUrl), FIELD(timestamp), FIELD(signature), FIELD(salt), FIELD(playerID),
         FIELD(bundleID));
// `authToken` is already JSON, so its form is not fixed by this description: a text or an object
// can stand there.
DESCRIBE(SocialLinkParameters, FIELD(authCode), FIELD(authToken), FIELD(silently));
DESCRIBE(UpdateNotificationsRpcParameters, FIELD(isAllowed), FIELD(allowanceMap), FIELD(from), FIELD(to));
}
