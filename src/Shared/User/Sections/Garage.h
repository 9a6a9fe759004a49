/*
 * Holds the records for bikes, garages and nitro as a diff carries them. A list can be absent,
 * while a plain number cannot and starts at 0.
 */
#pragma once

// Bikes, garages, nitro and looks.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct BikesDiff
{
    RECORD(BikesDiff)
    struct Slot
    {
        RECORD(Slot)
        int bikeId = 0;
        std::string slotCode;
        int level = 0;
    };
    int equippedBikeId = 0;
    OptionalList<IdEntry> availableBikes;
    // One flat list for all bikes: two slots of bike 4 are two entries that both carry its id.
    OptionalList<Slot> slots;
};

struct GaragesDiff
{
    RECORD(GaragesDiff)
    OptionalList<CodeEntry> availableGarages;
};

struct NitroDiff
{
    RECORD(NitroDiff)
    struct Amount
    {
        RECORD(Amount)
        int bikeId = 0;
        int amount = 0;
        int levelNumber = 0;
    };
    OptionalList<Amount> nitroAmounts;
};

struct NitroCustomizationDTO
{
    RECORD(NitroCustomizationDTO)
    struct Used
    {
        RECORD(Used)
        int bikeId = 0;
        int fireColor = 0;
        int traceShape = 0;
        int traceColor = 0;
    };
    OptionalList<Used> usedNitro;
    OptionalList<IdEntry> availableNitro;
};

struct CustomizationDiff
{
    RECORD(CustomizationDiff)
    struct SlotsColors
    {
        RECORD(SlotsColors)
        int slot1 = 0;
        int slot2 = 0;
        int slot3 = 0;
    };
    struct Bike
    {
        RECORD(Bike)
        int id = 0;
        /// Required, like `slotsColors`.
        OptionalList<IdEntry> colors;
        // Optional by type, so that a missing object differs from one with three zeros.
        std::optional<SlotsColors> slotsColors;
        int flagId = 0;
        bool flagDisabled = false;
    };
    OptionalList<Bike> bikes;
    OptionalList<IdEntry> flags;
    // Absent as a whole, or present with either of its lists absent.
    std::optional<NitroCustomizationDTO> nitro;
};
}
