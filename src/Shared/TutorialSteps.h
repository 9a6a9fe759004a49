#pragma once

namespace Game
{
/// A step of the chain that every new player follows, as the server stores it.
struct TutorialStepTerms
{
    const char* Code;
    /// Grows along the chain; what the client's gates compare. No step has the index 3.
    int Index;
    /// The progress that completes it.
    int Total;
};

namespace TutorialSteps
{
inline constexpr TutorialStepTerms GarageExit{"GARAGE_EXIT", 1, 2};
inline constexpr TutorialStepTerms MissionDelivery{"CITY_DELIVERY", 2, 2};
inline constexpr TutorialStepTerms Nitro{"CITY_NITRO", 4, 1};
inline constexpr TutorialStepTerms SpeedCheck{"CITY_SPEEDCHECK", 5, 1};
inline constexpr TutorialStepTerms BikeUpgrade{"GARAGE_SLOTUPGRADE", 6, 1};
inline constexpr TutorialStepTerms GarageBack{"GARAGE_BACKUPGRADE", 7, 1};
inline constexpr TutorialStepTerms MissionBike{"CITY_BIKE", 8, 1};
inline constexpr TutorialStepTerms BikeCollect{"CITY_BIKECOLLECT", 9, 1};
inline constexpr TutorialStepTerms BikeBuy{"GARAGE_BIKEBUY", 10, 1};

inline constexpr TutorialStepTerms InOrder[] = {GarageExit, MissionDelivery, Nitro,       SpeedCheck, BikeUpgrade,
                                                GarageBack, MissionBike,     BikeCollect, BikeBuy};

/// The step of an earlier tutorial. Who has it stored is led no more.
inline constexpr const char* OldTutorial = "CITY";
}

/// The codes under which the server notes that a hint has been shown.
namespace TutorialHints
{
inline constexpr const char* Collectable = "HINT_COLLECTABLE";
inline constexpr const char* SpeedCheck = "HINT_SPEEDCHECK";
inline constexpr const char* Collector = "HINT_COLLECTOR";
inline constexpr const char* Heating = "HINT_HEATING";
inline constexpr const char* FastDriving = "HINT_FASTDRIVING";
inline constexpr const char* Flight = "HINT_FLIGHT";
inline constexpr const char* StuntMaker = "HINT_STUNTMAKER";
inline constexpr const char* CarefulChase = "HINT_CAREFULCHASE";
inline constexpr const char* Upgrade = "HINT_UPGRADE";
inline constexpr const char* Customization = "HINT_CUSTOMIZATION";
inline constexpr const char* CancelMission = "HINT_CANCELMISSION";

inline constexpr const char* All[] = {Collectable, SpeedCheck,   Collector, Heating,       FastDriving,  Flight,
                                      StuntMaker,  CarefulChase, Upgrade,   Customization, CancelMission};
}
}
