/*
 * Lists the stored fields of the stunt, speed and jump checks, and lets speed checks rank their
 * thresholds and find the currency that each one pays.
 */
#include "WebContent/Records/CheckRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(StuntChecks, FIELD(Code), FIELD(Hidden));
DESCRIBE(StuntCheckSequences, FIELD(Id), FIELD(StuntCheckCode), FIELD(Order), FIELD(RewardMoneyCode),
         FIELD(RewardMoneyAmount));
DESCRIBE(StuntCheckSequenceStunts, FIELD(Id), FIELD(StuntCheckSequenceCode), FIELD(StuntCode));
DESCRIBE(SpeedChecks, FIELD(Code));
DESCRIBE(SpeedCheckThresholds, FIELD(Id), FIELD(SpeedCheckCode), FIELD(Speed), FIELD(Order), FIELD(MoneyCode),
         FIELD(MoneyAmount));
DESCRIBE(JumpChecks, FIELD(Code), FIELD(Hidden));
DESCRIBE(JumpCheckAreas, FIELD(Id), FIELD(JumpCheckCode), FIELD(Order), FIELD(RewardMoneyCode),
         FIELD(RewardMoneyAmount));

const Money* SpeedCheckThresholds::Money() const
{
    // The row holds only the code of the currency, so the record is looked up anew on each call.
    return Follow(&Content::Money, MoneyCode);
}

std::vector<const SpeedCheckThresholds*> SpeedChecks::OrderedThresholds() const
{
    // Sorting by `Order` here frees callers from relying on the order of the child list.
    return Thresholds.ByOrder();
}
}
