#include "Shared/User/Parts/UserContext.h"

#include "Shared/User/Diff.h"

namespace Game
{
UserContext::UserContext(const UserServices& services) : UserPart(services, &Diff::context) {}
}
