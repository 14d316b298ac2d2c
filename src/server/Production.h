#pragma once

#include "engine/base/Fields.h"
#include "server/CityEnum.h"

#include <algorithm>
#include <utility>

// What a house that makes things, the workshop or the training camp, is busy with. The server keeps it; the client counts by the
// same rules what is done by now, without asking.
namespace server {

// The house that makes things of this SynthesisTypeEnum, by its system.
constexpr int houseOf(int synthesisType)
{
	constexpr int workshop = 14, trainingCamp = 47;
	return synthesisType == SynthesisTypeEnum::ALCHEMY    ? workshop
		   : synthesisType == SynthesisTypeEnum::TRAINING ? trainingCamp
														  : 0;
}

struct Production {
	static constexpr int64_t lineMax = 10; // pieces under way

	int queue = 0;              // which house: its system
	int recipeID = 0;           // the row of "synthesis" that it works on, or whose pieces wait; 0: none
	bool isResearch = false;    // then there is one piece, the knowledge of it
	int64_t count = 0;          // pieces under way
	int64_t produceOverNum = 0; // pieces that wait to be fetched
	int64_t overTime = 0;       // when all of them are done, in the server's time; 0: nothing is under way
	int64_t seconds = 0;        // that each takes
	int64_t extraID = 0;        // the material that makes this order faster, until its first piece is done
	FIELDS(queue, recipeID, isResearch, count, produceOverNum, overTime, seconds, extraID)

	void begin(int recipe, bool research, int64_t secondsEach)
	{
		*this = {.queue = queue, .recipeID = recipe, .isResearch = research, .seconds = std::max<int64_t>(secondsEach, 1)};
	}
	void add(int64_t pieces, int64_t now)
	{
		overTime = std::max(overTime, now) + pieces * seconds;
		count += pieces;
	}
	void goOn(int64_t now) // pieces that are done by then
	{
		int64_t left = overTime <= now ? 0 : std::min(count, (overTime - now + seconds - 1) / std::max<int64_t>(seconds, 1));
		if (left < count) {
			produceOverNum += count - left;
			count = left;
			extraID = 0;
		}
		if (!count)
			overTime = 0;
	}
	void takeBack(int64_t pieces) // the last ones
	{
		count -= pieces;
		overTime = count ? overTime - pieces * seconds : 0;
		rest();
	}
	int64_t fetch() // gives how many pieces waited
	{
		int64_t done = std::exchange(produceOverNum, 0);
		rest();
		return done;
	}

private:
	void rest()
	{
		if (!count && !produceOverNum)
			*this = {.queue = queue};
	}
};

// How long something takes with the heroes who look after the house, who make it faster by so many percent, and with the extra
// material.
inline int64_t secondsWith(int64_t seconds, int houseShare, bool hasExtra)
{
	return seconds * 100 / (100 + houseShare) / (hasExtra ? 2 : 1);
}

// Crystals for all of it to be done at once.
inline int64_t priceToFinish(const Production &house, int64_t now, int64_t crystalsAnHour)
{
	constexpr int64_t hour = 3600;
	return house.count ? (std::max<int64_t>(house.overTime - now, 0) * crystalsAnHour + hour - 1) / hour : 0;
}

} // namespace server
