/*
 * Declares the one curve that a sector loading asset holds.
 */
#include "Client/Presets/SectorLoadSettings.h"

namespace Game
{
DESCRIBE_TYPE(SectorLoadSettings, Asset, FIELD(_speedPreloadCurve));
}
