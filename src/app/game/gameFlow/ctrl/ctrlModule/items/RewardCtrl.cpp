#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"

#include "app/common/read/itemRead.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/reward/levelUp.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Controller<RewardCtrl> rewardCtrlEntry{"RewardCtrl", Stage::EARLY};

RewardCtrl::Filtered RewardCtrl::filterReward(const std::vector<ItemInfo> &items)
{
	Filtered result;
	for (const ItemInfo &thing : items) {
		if (thing.type == ResourceTypeEnum::HERO)
			result.heroes.push_back(thing);
		else if (thing.type == ResourceTypeEnum::PARTNER)
			result.partners.push_back(thing);
		else if (thing.type == ResourceTypeEnum::PRISONER)
			result.prisoners.push_back(thing);
		else if (thing.type == ResourceTypeEnum::SKIN)
			result.skins.push_back(thing);
	}
	result.isAllHero = !items.empty() && result.heroes.size() == items.size();
	return result;
}

void RewardCtrl::onMessageRegister()
{
	listen("MESSAGE_LEVEL_UP", [this](const Value &message) {
		int before = std::max(message["before"].toInt(), 0);
		if (!levelReward_ || before <= levelBefore_) { // a mended link tells again what waits here
			levelReward_ = Value::list();
			levelBefore_ = before;
		}
		for (int level = before + 1; level <= message["level"].toInt(); level++) {
			Value row = PlayerBaseCtr::getPlayerLevelCfg(level);
			if (!row) // no lord rises so far
				break;
			for (const Value &thing : row["reward"].items())
				levelReward_.push(thing);
		}
		gUiDeque->addPopup(
			*this, [this](int id) { call("upgrade", flow(this, &RewardCtrl::tabUpgrade, id)); }, uiDequeTypeTab::LORDLVUP);
	});
}

Value RewardCtrl::takeLevelReward()
{
	return std::exchange(levelReward_, {});
}

Flow<> RewardCtrl::tabUpgrade(Context &c, int queueID)
{
	co_await c.call("level", flow(gameUtil::tabPlayerUpgrade));
	gUiDeque->closeDeque(queueID);
}

bool RewardCtrl::checkIsRareItem(const ItemInfo &thing)
{
	constexpr int rare = 5;
	return thing.type == ResourceTypeEnum::HERO || thing.type == ResourceTypeEnum::PARTNER ||
		   thing.type == ResourceTypeEnum::SKIN ||
		   (thing.type == ResourceTypeEnum::ITEM && itemRead::getItemBase(thing.id)["rarity"].toInt() >= rare);
}

} // namespace game
