/*
 * Finds the events of type BATTLE_MAP by the world in their parameter record, and decides whether
 * a world still has to be looked at today. Both hooks and saveTodayClickMap send
 * MESSAGE_ACTIVITY_BATTLE_MAP_SYNC, which worldHint names among its messages. The hint asks
 * isNewToday, which reads the per-user table that saveTodayClickMap writes.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/tradeRead.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "server/ActivityEnum.h"

namespace game {

const Controller<ActivityBattleMapCtrl> activityBattleMapCtrlEntry{"ActivityBattleMapCtrl", Stage::EARLY};

constexpr const char *seenDay = "Game:ActivityBattleMap:clickedDay-table"; // by world, the day

const Hint worldHint{gHintType::CHAPTER_WORLD_BTN,
					 [](const Value &param) {
						 if (!ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::VIKING_ENTRANCE))
							 return 0; // he can't take part yet
						 auto &event = ctrl<ActivityBattleMapCtrl>();
						 int world = param ? param.toInt() : event.getWorld();
						 // A world without an entry in MapToFunctionID needs no unlocked function;
						 // the others need theirs.
						 auto way = ChapterDef::MapToFunctionID.find(world);
						 return int((!way || ctrl<FunctionUnlockCtrl>().isUnlockFunction(*way)) && event.isNewToday(world));
					 },
					 {"MESSAGE_ACTIVITY_BATTLE_MAP_SYNC", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_MAINSCEN_NEWDAY"}};

bool ActivityBattleMapCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::BATTLE_MAP;
}
void ActivityBattleMapCtrl::onInitActivityInfo(const std::vector<Activity> &)
{
	send("MESSAGE_ACTIVITY_BATTLE_MAP_SYNC");
}
void ActivityBattleMapCtrl::onActivityChange(const Activity &, std::string_view)
{
	send("MESSAGE_ACTIVITY_BATTLE_MAP_SYNC");
}

Activity ActivityBattleMapCtrl::getActivityByWorld(int world) const
{
	for (auto &[id, activity] : activityList)
		if (activity.parameter["world"] == world)
			return activity;
	return {};
}

bool ActivityBattleMapCtrl::isOpenActivityByWorld(int world) const
{
	// With no event there the empty Activity has endTimestamp 0, so it counts as ended and the
	// answer is false.
	return getActivityByWorld(world).isOpen(gActivityMapStage::OPEN);
}

int ActivityBattleMapCtrl::getWorld() const
{
	// The map is ordered by id, so with several events the lowest id decides.
	return activityList.empty() ? 0 : activityList.begin()->second.parameter["world"].toInt();
}

Value ActivityBattleMapCtrl::getBattleCfg(int activityID) const
{
	return gConfig->getServerConfig("battle_map", activityID, true);
}

int ActivityBattleMapCtrl::getMostToday(int world) const
{
	Activity activity = getActivityByWorld(world);
	// The row has one number for each day, counted from 1. The day is held inside the list: with 5
	// entries, day 7 reads entry 5, and day 0, before the stage opens, reads entry 1. The inner
	// max keeps the upper bound at 1 or more for an empty list, as std::clamp needs bounds in
	// order.
	Value days = getBattleCfg(activity.id)["rareMonsterNum"];
	return days
		.at(std::clamp<int64_t>(activity.getPassDay(gActivityMapStage::OPEN), 1, std::max<int64_t>(int64_t(days.size()), 1)))
		.toInt();
}

std::vector<int64_t> ActivityBattleMapCtrl::getGiftList() const
{
	std::vector<int64_t> gifts;
	for (auto &[id, activity] : activityList)
		if (activity.isOpen(gActivityMapStage::OPEN))
			for (int64_t giftID : tradeRead::getEventGifts(id))
				if (ctrl<DiamondCtrl>().isGiftOnSale(giftID))
					gifts.push_back(giftID);
	return gifts;
}

void ActivityBattleMapCtrl::saveTodayClickMap(int world) const
{
	Value seen = ZadaDConfigGet(seenDay, {.byUID = true});
	// False covers both a world already looked at today and one without an open event, so neither
	// writes or sends anything.
	if (!isNewToday(world))
		return;
	// The moment of the look is stored, not a day number; isNewToday compares the days.
	seen.set(std::to_string(world), serviceFunctions::systemTime());
	ZadaDConfigSet(seenDay, seen, {.byUID = true});
	send("MESSAGE_ACTIVITY_BATTLE_MAP_SYNC");
}

bool ActivityBattleMapCtrl::isNewToday(int world) const
{
	// A world with no entry has never been looked at, so it is new as long as its event is open.
	Value last = ZadaDConfigGet(seenDay, {.byUID = true})[std::to_string(world)];
	return isOpenActivityByWorld(world) &&
		   !(last && serviceFunctions::isSameDay(last.toWhole(), int64_t(serviceFunctions::systemTime())));
}

} // namespace game
