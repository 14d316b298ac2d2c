#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

// The kingdom's three kinds of income (CollectionTypeEnum).
namespace game::collectRead {

// {Text: what soldiers say, picture, resource [type, id], yield, maxTimes, seconds for one more time, recoverItems
// [{recoverID, item}], unlock}
Value getCollectBaseCfg(int collectType);
std::string getCollectPicture(int collectType); // a frame
Value getCollectResource(int collectType);      // [type, id]
int64_t getResourceID(int collectType);

} // namespace game::collectRead

// What a strong kingdom adds to them: {needPower, taxNum, taxTime, foodNum, foodTime, conscriptionNum, conscriptionTime}, the
// smallest power first.
namespace game::kingdomPowerRead {

std::vector<Value> getShowCfgAll();

} // namespace game::kingdomPowerRead

namespace game::miracleRead {

int64_t getMiracleAddIncome(int miracleType); // hundredths of a percent

} // namespace game::miracleRead
