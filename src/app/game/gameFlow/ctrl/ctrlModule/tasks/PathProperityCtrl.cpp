/*
 * Holds the client's copy of the season pass in data_ and turns server pushes and answers into
 * messages for screens and red dots. A sync replaces data_ whole, while updates and answers patch
 * it through replace(), advance() and readRecord() before the matching message goes out, so a
 * listener that asks back gets the new values. Whether a reward waits is worked out on demand from
 * the level, the taken lists and the reward tables. A season is recognised by its end time: the
 * last one known is stored per user, and a later one queues an announcement.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/read/PathProsperityRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/uiDeque.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/ProsperDef.h"
#include "app/constdef/TargetTipDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/Activity.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "server/ActivityEnum.h"
#include "server/TaskEnum.h"

#include <algorithm>

namespace game {

using ProsperDef::Track;

const Controller<PathProperityCtrl> pathProperityCtrlEntry{"PathProperityCtrl", Stage::EARLY};

// --- red dots

static int countComplete()
{
	auto &path = ctrl<PathProperityCtrl>();
	int count = 0;
	for (const auto &list : {path.getDailyList(), path.getSeasonList()})
		for (const auto &quest : list)
			count += quest.state == QuestStateEnum::COMPLETE;
	return count;
}

// Shared by the three hints below. It has to stand above them, since objects at namespace scope in
// one source file are initialised in the order they are written.
const std::vector<const char *> changes{
	"MESSAGE_PATH_PROSPER_DATA_SYNC",          "MESSAGE_PATH_PROSPER_TASK_UPDATE",       "MESSAGE_PATH_PROSPER_DAILY_TASK_UPDATE",
	"MESSAGE_PATH_PROSPER_SEASON_TASK_UPDATE", "MESSAGE_PATH_PROSPER_EXP_UPDATE",        "MESSAGE_PATH_PROSPER_BUY_CARD_SUCCESS",
	"MESSAGE_PATH_PROSPER_GET_LV_REWARD",      "MESSAGE_PATH_PROSPER_GET_ALL_LV_REWARD", "MESSAGE_PATH_PROSPER_GET_REST_REWARD"};
const Hint quests{gHintType::PATHPROSPER_TASK, [](const Value &) { return countComplete(); }, changes};
// The bool becomes 0 or 1, so this hint never counts the rewards. Waiting boxes also make it 1.
const Hint rewards{gHintType::PATHPROSPER_REWARD,
				   [](const Value &) { return int(ctrl<PathProperityCtrl>().getIsCanGetReward()); }, changes};
const Hint boxes{gHintType::PATHPROSPER_BOX, [](const Value &) { return ctrl<PathProperityCtrl>().getRecvCount(); }, changes};
// PATHPROSPER_BOX is left out because recvCount > 0 already turns the reward hint on. With 2
// complete quests and 3 boxes the two parts are 2 and 1.
const HintSum all{gHintType::PATHPROSPER_ALL,
				  [] { return std::vector<int>{gHintType::PATHPROSPER_TASK, gHintType::PATHPROSPER_REWARD}; }};

// --- what screens ask

bool PathProperityCtrl::hasPass() const
{
	return data_.isPay || hasStore();
}

bool PathProperityCtrl::getFreeLevelIsReceived(int level) const
{
	return std::ranges::count(data_.freeLvs, level) > 0;
}
bool PathProperityCtrl::getPayLevelIsReceived(int level) const
{
	return std::ranges::count(data_.payLvs, level) > 0;
}

std::optional<int64_t> PathProperityCtrl::getEndTime() const
{
	return data_.endTime ? std::optional(data_.endTime) : std::nullopt;
}
std::vector<ItemInfo> PathProperityCtrl::getClientRewardInfo() const
{
	return resItemFactory::thingsOf(data_.clientReward);
}

std::vector<PathProperityCtrl::Quest> PathProperityCtrl::sorted(std::vector<Quest> list)
{
	// The list is a copy, so data_ keeps the server's order. Quests with an equal order stay as
	// they came: orders 2, 1, 2 give 1, then the first 2, then the second.
	std::stable_sort(list.begin(), list.end(), [](auto &one, auto &other) { return one.order < other.order; });
	return list;
}
// Gives a copy, which later updates do not reach. Nothing comes back for an unknown questID.
std::optional<PathProperityCtrl::Quest> PathProperityCtrl::find(const std::vector<Quest> &list, int questID)
{
	auto found = std::find_if(list.begin(), list.end(), [questID](auto &one) { return one.questID == questID; });
	return found == list.end() ? std::nullopt : std::optional(*found);
}

// Any track other than FREE is treated as the paid one and needs isPay. At prosperLv 5 without the
// pass, an untaken level 3 can wait on the free track but not on the paid one.
bool PathProperityCtrl::isWaiting(int level, int track) const
{
	bool isFree = track == Track::FREE;
	if (level > data_.prosperLv || (!isFree && !data_.isPay) ||
		(isFree ? getFreeLevelIsReceived(level) : getPayLevelIsReceived(level)))
		return false;
	// A level may have no reward on a track. Without this test such a level would count as waiting
	// and keep the red dot lit, as there is nothing to take.
	return !(isFree ? PathProsperityRead::getProsperRewardComReward(level, data_.rewardIndex)
					: PathProsperityRead::getProsperRewardAdvReward(level, data_.rewardIndex))
				.empty();
}

std::optional<int> PathProperityCtrl::getLowestRewardLevel() const
{
	// Levels go on past the table, so the search is capped: prosperLv 37 with rewards up to 30
	// looks at 1 to 30. With endTime 0 the loop ends before its first step and nothing waits.
	int last = std::min(data_.prosperLv, PathProsperityRead::getPathProsperityRewardLv());
	for (int level = 1; level <= last && data_.endTime; level++)
		if (isWaiting(level, Track::FREE) || isWaiting(level, Track::PAY))
			return level;
	return {};
}

// --- what the server tells

void PathProperityCtrl::onMessageRegister()
{
	// announce() comes last because it compares the endTime and clientReward that have just been
	// stored.
	push("prosperSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content);
		send("MESSAGE_PATH_PROSPER_DATA_SYNC");
		announce();
	});
	push("prosperUpdate", [this](const Value &content) { onUpdate(content); });
	listen("MESSAGE_ACTIVITY_CENTER_SYNC", [this](const Value &message) { onStage(message["activity"]); });
}

void PathProperityCtrl::onUpdate(const Value &content)
{
	for (const Quest &quest : fromRecord<std::vector<Quest>>(content["quests"])) {
		if (quest.state == ProsperDef::TaskState::COMPLETE && ctrl<SystemUnlockCtrl>().isUnlock(JumpDef::JumpID::PATH_PROSPER))
			ZadaDShowTaskTip(gTargetTipDef::TaskType::PathProsper, quest.questID,
							 {.isComplete = true, .curProgress = quest.progress});
		// Stored before the message is sent, so that a screen reading the lists sees this state. A
		// quest that is in neither list is not added, yet the message still goes out.
		replace(quest.questID, quest);
		send("MESSAGE_PATH_PROSPER_TASK_UPDATE", {{"quest", toRecord(quest)}});
	}
	if (content.has("prosperLv"))
		advance(content);
	// A push can only turn isPay on. A false value leaves it as it is; it goes back to false
	// through a sync or resetData().
	if (!content["isPay"].toBool())
		return;
	data_.isPay = true;
	send("MESSAGE_PATH_PROSPER_BUY_CARD_SUCCESS");
	gameUtil::commonShowReward({.rewards = content["reward"]});
}

void PathProperityCtrl::onStage(const Value &season)
{
	using ProsperDef::ActivityStage;
	if (season["id"] != int(ActivityEnum::PATH_PROSPER))
		return;
	// The end is tested first, so an ended season sends the close message alone, even if its stage
	// still says SETTLE.
	if (fromRecord<Activity>(season).isEnd())
		send("MESSAGE_PATH_PROSPER_PATH_PROPER_CLOSE");
	else if (season["stageCurrent"] == int(ActivityStage::SETTLE))
		send("MESSAGE_PATH_PROSPER_PATH_PROPER_SETTLE");
}

void PathProperityCtrl::advance(const Value &content)
{
	// All three are read before the message, which carries only the level; listeners fetch the
	// experience and the boxes through the getters.
	readRecord(content["prosperLv"], data_.prosperLv);
	readRecord(content["prosperExp"], data_.prosperExp);
	readRecord(content["recvCount"], data_.recvCount);
	send("MESSAGE_PATH_PROSPER_EXP_UPDATE", {{"prosperLv", data_.prosperLv}});
}

// questID names the entry to overwrite and may differ from the ID inside quest. replace(101, quest
// 102) puts 102 in the place of 101, after which find() no longer knows 101.
void PathProperityCtrl::replace(int questID, const Quest &quest)
{
	for (auto *list : {&data_.dailyList, &data_.seasonList})
		for (Quest &one : *list)
			if (one.questID == questID)
				one = quest;
}

// --- requests

void PathProperityCtrl::finish(int questID, const char *message)
{
	// If the request fails, data_ stays untouched and the sync message is sent alone, so screens
	// draw again from what is stored.
	request(
		"prosperFinishQuest", Value::table({{"questID", questID}}),
		[this, questID, message](const Value &content) {
			// A follow-up quest takes the place of the finished one; without it the finished quest
			// itself is stored in its new state.
			replace(questID, fromRecord<Quest>(content[content["nextQuest"] ? "nextQuest" : "quest"]));
			readRecord(content["prosperLv"], data_.prosperLv); // whoever hears of the quest may ask for them
			readRecord(content["prosperExp"], data_.prosperExp);
			send(message, {{"questID", questID}, {"nextQuest", content["nextQuest"]}});
			// Reads the level and experience once more, adds recvCount and sends the experience
			// message, which therefore follows the quest's own.
			advance(content);
		},
		[](int) { send("MESSAGE_PATH_PROSPER_DATA_SYNC"); });
}

void PathProperityCtrl::reqGetLvReward(int level, int track)
{
	// Level 0 with track 0 asks for everything at once. The taken lists are read from the answer
	// instead of being worked out here, so one path serves a single level and all of them.
	request("prosperLvReward", Value::table({{"level", level}, {"track", track}}), [this, level](const Value &content) {
		readRecord(content["freeLvs"], data_.freeLvs);
		readRecord(content["payLvs"], data_.payLvs);
		readRecord(content["recvCount"], data_.recvCount);
		if (level)
			send("MESSAGE_PATH_PROSPER_GET_LV_REWARD", {{"prosperLv", level}});
		else
			send("MESSAGE_PATH_PROSPER_GET_ALL_LV_REWARD");
		gameUtil::commonShowReward({.rewards = content["reward"]});
	});
}

void PathProperityCtrl::reqGetRestReward()
{
	request("prosperRestReward", Value::table(), [this](const Value &content) {
		// One request takes all boxes, so the count drops to 0 without being read from the answer.
		data_.recvCount = 0;
		send("MESSAGE_PATH_PROSPER_GET_REST_REWARD");
		gameUtil::commonShowReward({.rewards = content["reward"]});
	});
}

void PathProperityCtrl::reqGetLastReward()
{
	request("prosperLastReward", Value::table(), [this](const Value &) {
		// Must be emptied, or the next sync would queue the same leftovers again through
		// announce().
		data_.clientReward = {};
		send("MESSAGE_PATH_PROSPER_GET_LAST_REWARD");
	});
}

void PathProperityCtrl::reqBuyProsperExp(int64_t exp)
{
	// Nothing is added in advance: level and experience change only when the answer reaches
	// advance().
	request("prosperBuyExp", Value::table({{"exp", exp}, {"prosperLv", data_.prosperLv}}),
			[this](const Value &content) { advance(content); });
}

void PathProperityCtrl::buyGift(int64_t goodsID)
{
	// isPay is not touched here; it turns true once the server reports it in a push.
	ctrl<DiamondCtrl>().buy(goodsID, "reqBuyProsperGift");
}

// --- what opens by itself

constexpr const char *knownSeason = "PathProperityCtrl:season-integer";

// In the city the player is shown what the last season has left him, and the way to the new one. Who sees his first season has
// just been led here by its button.
void PathProperityCtrl::announce()
{
	// 0 means that no season has been stored for this user. With known 0 and endTime 1000, the
	// 1000 is saved silently and isNew stays false; a later endTime of 2000 is greater than 1000
	// and counts as new.
	int64_t known = ZadaDConfigGet(knownSeason, {.byUID = true}).toWhole();
	if (!known && data_.endTime)
		ZadaDConfigSet(knownSeason, data_.endTime, {.byUID = true});
	bool isNew = known && data_.endTime > known;
	// The new end time is not saved yet, so a season stays new until its invitation is about to be
	// shown.
	if (isNew || !data_.clientReward.empty())
		gUiDeque->addNews(*this, "season",
						  [this](int id) { call("season", flow(this, &PathProperityCtrl::announceSeason, id)); });
}

Flow<> PathProperityCtrl::announceSeason(Context &c, int queueID)
{
	// Checked again, since data_ may have changed while the entry was waiting in the queue.
	if (!data_.clientReward.empty()) {
		UIMgr::ViewPtr left = gUIMgr->showBox("PathProsperityReissue");
		if (left)
			co_await c.call("left", left->closed());
		// Requested after the box has closed. The flow does not wait for the answer, and
		// clientReward is emptied when that arrives.
		reqGetLastReward();
	}
	int64_t known = ZadaDConfigGet(knownSeason, {.byUID = true}).toWhole();
	// Saved just before the box opens, so a season invites once. While the path is locked nothing
	// is saved, and the next sync queues the news again.
	if (data_.endTime > known && ctrl<SystemJumpCtrl>().isUnlock(JumpDef::JumpID::PATH_PROSPER)) {
		ZadaDConfigSet(knownSeason, data_.endTime, {.byUID = true});
		UIMgr::ViewPtr invitation = gUIMgr->showBox("PathProsperityJumpView");
		if (invitation)
			co_await c.call("invitation", invitation->closed());
	}
	// Every branch above leads here, whether a box was shown or not, so the queue's entry does not
	// stay open.
	gUiDeque->closeDeque(queueID);
}

} // namespace game
