#include "Shared/User/Parts/UserBank.h"

#include "Shared/User/Diff.h"

namespace Game
{
UserBank::UserBank(const UserServices& services) : UserPart(services, &Diff::bank) {}
}
