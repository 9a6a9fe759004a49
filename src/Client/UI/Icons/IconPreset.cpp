#include "Client/UI/Icons/IconPreset.h"

namespace Game
{
DESCRIBE_TYPE(IconPreset, Asset, FIELD(_icon));
}
