/*
 * Gives the player heroes, partners and troops by reading the config tables and turning their rows
 * into requests to PlayerCheatCtr. Buttons that give whole sets go through gives, which looks up
 * the controller at the press and passes it to one of the functions below. Heroes are asked for
 * one at a time, missing partners and all troops in one request each. The other buttons open an
 * input screen or send a named cheat.
 */
#include "app/common/ConfigManager.h"
#include "app/common/read/councilRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "server/ResourceEnum.h"

// What a player has: tools that give one thing, and whole sets at once.
namespace game::developer {

namespace {

// Needs nobody to be logged in: before, nothing happens.
Press gives(void (*act)(PlayerCheatCtr &cheats))
{
	// The test sits inside the lambda so that it is made at each press; a button built before the
	// login works after it.
	return does([act] {
		if (hasCtrl<PlayerCheatCtr>())
			act(ctrl<PlayerCheatCtr>());
	});
}

void addAsHeCame(PlayerCheatCtr &cheats, int heroID)
{
	// Quality and level are those of the hero's template row, or 1 where the row names none. The
	// remaining fields of the request keep their defaults.
	Value row = heroRead::getTemplateCfg(heroID);
	cheats.reqAddHero({.heroID = heroID, .quality = row["quality"].toInt(1), .level = row["level"].toInt(1)});
}

void addAllHeroMax(PlayerCheatCtr &cheats)
{
	// Finds the highest council position: with 1, 2 and 5 it is 5. With no positions it stays 0,
	// and then no council request follows the heroes.
	int post = 0;
	for (const Value &row : councilRead::getPositionCfg().items())
		post = std::max(post, row["positionID"].toInt());
	for (int heroID : heroRead::getAllHeroIDs()) {
		int rarity = heroRead::getHeroRarity(heroID);
		// A hero whose template starts above the cap of his rarity keeps his own quality: cap 6
		// and own 8 give 8. The level cap below is looked up for this result, so quality has to be
		// settled first.
		int quality = std::max(heroRead::getMaxQualityByRarity(rarity), heroRead::getTemplateCfg(heroID)["quality"].toInt());
		// The callback holds heroID and post by value and looks the controller up again, so it
		// doesn't depend on this loop or on the reference passed in.
		std::function<void()> done;
		if (post)
			done = [heroID, post] { ctrl<PlayerCheatCtr>().requestAddCouncilLv(heroID, post); };
		cheats.reqAddHero({heroID, quality, heroRead::getHeroMaxLevel(rarity, quality), heroRead::getMaxSkillLv(heroID),
						   heroRead::getLimitBreakerMax(heroID), int(heroRead::getHeroTalentCfgsByHeroID(heroID).size())},
						  done);
	}
}

void addAllHero(PlayerCheatCtr &cheats)
{
	for (int heroID : heroRead::getAllHeroIDs())
		addAsHeCame(cheats, heroID);
}

// Those whose skills have effects of their own.
void addEffectHero(PlayerCheatCtr &cheats)
{
	// These are the tails of hero IDs: 53 stands for 200100053. An ID without a template row is
	// skipped, so the list may name heroes that the config lacks.
	for (int number : {1,  2,  53, 45, 46, 50, 51, 5,  9,  21, 17, 38, 19, 10, 86, 79,
					   89, 91, 95, 39, 40, 41, 44, 49, 52, 58, 60, 63, 76, 78, 96, 97})
		if (int heroID = 200100000 + number; heroRead::getTemplateCfg(heroID))
			addAsHeCame(cheats, heroID);
}

void addInHero(PlayerCheatCtr &cheats) // of this version; a row says only when one isn't
{
	for (int heroID : heroRead::getAllHeroIDs())
		if (heroRead::getTemplateCfg(heroID)["inList"].toInt(1) == 1)
			addAsHeCame(cheats, heroID);
}

void addAllPartner(PlayerCheatCtr &cheats)
{
	// gives has only checked for PlayerCheatCtr, so this second controller needs its own test.
	if (!hasCtrl<BeautyCtrl>())
		return;
	Value missing = Value::list();
	// A partner is missing if the controller doesn't know her or knows her as not yet obtained.
	// Those already owned are left out of the request.
	for (const Value &row : beautyRead::getBeautys())
		if (auto known = ctrl<BeautyCtrl>().getBeautyInfoByID(row["partnerID"].toWhole()); !known || !known->isGet)
			missing.push(Value::table({{"type", int(ResourceTypeEnum::PARTNER)}, {"id", row["partnerID"]}, {"count", 1}}));
	// With nothing missing a tip says so, and no empty request is sent.
	if (missing.empty())
		ZadaDShowMsgTip("已拥有所有伴侣");
	else
		cheats.requestOptionResources(missing);
}

void addAllGuard(PlayerCheatCtr &cheats)
{
	Value troops = Value::list();
	// Each kind of troop is asked for at its own highest level, whether or not the player has it
	// already.
	for (const Value &row : gConfig->getServerTable("guard_base").items())
		troops.push(Value::table({{"troopsID", row["index"]}, {"level", GuardRead::getGuardMaxLevel(row["index"].toWhole())}}));
	cheats.requestAddTroops(troops);
}

const CheatGroup group{CheatGroup::testers, 2, "资源道具", [] {
						   return std::vector<CheatButton>{{"道具/英雄特效数据", opensTip("checkBattleItemEffect")},
														   {"添加道具", opensTip("testItemAdd")},
														   {"添加英雄", opensTip("testAddHero")},
														   {"清空背包", cheats("clearBag")},
														   {"加所有英雄(MAX)", gives(addAllHeroMax)},
														   {"加所有类型英雄", gives(addAllHero)},
														   {"加已有特效英雄", gives(addEffectHero)},
														   {"加当前版本英雄", gives(addInHero)},
														   {"添加伴侣", opensTip("testAddBeauty")},
														   {"加所有伴侣", gives(addAllPartner)},
														   {"加10次狩猎次数", cheats("huntAddHuntCount", "{num=10}")},
														   {"添加英雄进阶道具", opensTip("testHeroQualityUp")},
														   {"清空犯人", cheats("clearPrison")},
														   {"添加部队", opensTip("testAddGuard")},
														   {"加所有种类部队", gives(addAllGuard)}};
					   }};

} // namespace

} // namespace game::developer
