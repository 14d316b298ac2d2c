/*
 * Looks up the tables about children: looks, talk, names, gifts and troops. Some tables are keyed
 * by two numbers packed into one, and these keys are put together here.
 */
#include "app/common/read/childRead.h"

#include "app/common/ConfigManager.h"
#include "engine/base/Random.h"

namespace game::childRead {

Value getRules()
{
	return gConfig->getServerTable("child")[1];
}
Value getChildImage(int imageID, int phase)
{
	// The last digit of the key is the phase: image 12 in phase 3 is row 123. Phases must stay
	// below 10, or they would run into the next image.
	return gConfig->getClientConfig("child_image", int64_t(imageID) * 10 + phase, true);
}
Value getChildCharacter(int character)
{
	return gConfig->getClientConfig("child_character", character, true);
}
Value getChildTalk(int phase, const char *kind)
{
	return gConfig->getClientConfig("child_talk", phase, true)[kind];
}

std::string getRandomName(int sex)
{
	// The sex picks the list of names, counted from 1.
	Value names = gConfig->getServerTable("child_birth")[1]["names"].at(sex);
	return names.at(randomWhole(1, int(names.size()))).toText();
}

Value getGift(int phase, int gear)
{
	// Phase 2 with gear 3 is row 2003; the key is worked out in 64 bits.
	return gConfig->getServerTable("child_gift")[int64_t(phase) * 1000 + gear];
}
int getGiftBonus(int phase, int gear)
{
	Value row = getGift(phase, gear);
	// giftID is used as a place in talentAttribute, counted from 1.
	return row["talentAttribute"].at(row["giftID"].toInt()).toInt();
}
Value getChildGuardPreviewCfg(int rarity)
{
	return gConfig->getServerTable("child_guard")[rarity];
}
Value getChildGuardRandomCfg(int id)
{
	return gConfig->getServerTable("child_guard_random")[id];
}
std::vector<Value> getCommandTroops(int rarity)
{
	std::vector<Value> troops;
	// Rows keep the table's sequence; a rarity without rows gives an empty list.
	for (const Value &row : gConfig->getServerTable("child_guard_random").items())
		if (row["rarity"] == rarity)
			troops.push_back(row);
	return troops;
}
int getLowStar()
{
	return getRules()["lowStar"].toInt();
}

} // namespace game::childRead
