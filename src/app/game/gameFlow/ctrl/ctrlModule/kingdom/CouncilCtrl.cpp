/*
 * Keeps what the server told about each minister and about the rewards already claimed, and
 * derives the rest on demand from the table of posts. Requests don't change this state themselves:
 * it is filled by councilSync, which starts afresh, and by councilChange, which merges. The
 * messages sent after that make the red dots at the end count again through the same getters.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/councilRead.h"
#include "app/common/things.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

const Controller<CouncilCtrl> councilCtrlEntry{"CouncilCtrl", Stage::EARLY};

using CouncilConfig::HeroOptType;

using CouncilConfig::TaskRewardStatus;

std::vector<CouncilCtrl::Group> CouncilCtrl::getHeroDataList() const
{
	std::map<int, std::vector<int>> byPost;
	for (auto &hero : ctrl<heroCtrl>().getHeroArray())
		byPost[getMinisterPositionLv(hero->heroID)].push_back(hero->heroID);
	std::vector<Group> groups;
	// Goes down to 0 through all posts, and byPost[post] makes an empty list where nobody holds
	// one, so each post gets its group. Heroes who know equally much keep the order of
	// getHeroArray().
	for (int post = CouncilConfig::CouncilType::CONSUL3; post >= 0; post--) {
		auto &heroes = byPost[post];
		std::stable_sort(heroes.begin(), heroes.end(),
						 [this](int a, int b) { return getMinisterLevel(a) > getMinisterLevel(b); });
		groups.push_back({post, heroes});
	}
	// The last group is that of post 0. Adding to it after the sort keeps heroes that the player
	// lacks behind those that are owned.
	for (auto [id, row] : gConfig->getServerTable("hero_template").entries())
		if (!ctrl<heroCtrl>().isHeroHas(id.toInt()))
			groups.back().heroes.push_back(id.toInt());
	return groups;
}

std::optional<CouncilCtrl::Minister> CouncilCtrl::getHeroDataForId(int heroID) const
{
	if (!ctrl<heroCtrl>().isHeroHas(heroID))
		return {};
	auto known = ministers_.find(heroID);
	// A copy, so the derived values don't get into ministers_. A hero that is owned but was never
	// told of starts with no knowledge and no post.
	Minister minister = known == ministers_.end() ? Minister{.heroID = heroID} : known->second;
	minister.curKnowledgeNeed = getPositionCfgForId(minister.classLv)["knowledgeNeed"].toWhole();
	Value next = getPositionCfgForId(minister.classLv + 1);
	// At the highest post there is no next row, and both needs are the same.
	minister.knowledgeNeed = next["knowledgeNeed"].toWhole(minister.curKnowledgeNeed);
	// MAX has to be tested first, or a minister at the highest post would look ready for an
	// UPGRADE. If the next post needs 500, 520 gives UPGRADE, while 450 leaves the default
	// EXP_ING.
	if (!next)
		minister.optType = HeroOptType::MAX;
	else if (minister.heroLv >= minister.knowledgeNeed)
		minister.optType = HeroOptType::UPGRADE;
	return minister;
}

int64_t CouncilCtrl::getMinisterLevel(int heroID) const
{
	auto known = ministers_.find(heroID);
	return known == ministers_.end() ? 0 : known->second.heroLv;
}

int64_t CouncilCtrl::getMinisterCurKnowledgeNeed(int heroID) const
{
	// Gives 0 for a hero that the player hasn't got.
	return getHeroDataForId(heroID).value_or(Minister()).curKnowledgeNeed;
}

int64_t CouncilCtrl::getMinisterKnowledgeNeed(int heroID) const
{
	return getHeroDataForId(heroID).value_or(Minister()).knowledgeNeed;
}

int CouncilCtrl::getMinisterPositionLv(int heroID) const
{
	auto known = ministers_.find(heroID);
	return known == ministers_.end() ? 0 : known->second.classLv;
}

int CouncilCtrl::getMinisterOptType(int heroID) const
{
	auto minister = getHeroDataForId(heroID);
	return minister ? minister->optType : int(HeroOptType::NOT_OWNED);
}

bool CouncilCtrl::isReachingMax(int heroID) const
{
	return getMinisterLevel(heroID) >= councilRead::getMaxLevelKnowledgeNeed();
}

int CouncilCtrl::getReachHeroNum(int postId) const
{
	// Higher posts count as well: a minister at post 3 has also reached 1 and 2, so the rewards of
	// those can still be claimed after a promotion.
	return static_cast<int>(
		std::count_if(ministers_.begin(), ministers_.end(), [&](auto &one) { return one.second.classLv >= postId; }));
}

void CouncilCtrl::requirePositionLvUp(int heroID)
{
	// The handler only announces the new post, taken from the answer; ministers_ isn't touched
	// here.
	request("councilPositionLvUp", Value::table({{"heroID", heroID}}), [this, heroID](const Value &content) {
		send("MESSAGE_COUNCIL_DATA_UPGRADE", {{"heroID", heroID}, {"type", content["minister"]["classLv"]}});
	});
}

// --- posts

Value CouncilCtrl::getPositionCfgForId(int postId) const
{
	return councilRead::getPositionCfgForId(postId);
}

std::vector<CouncilCtrl::Reward> CouncilCtrl::getAllPositionFirstReward() const
{
	std::vector<Reward> rewards;
	for (const Value &row : councilRead::getPositionCfg().items()) {
		int post = row["positionID"].toInt();
		Reward reward{.councilType = post, .rewardShow = thingsOf(row["reward"])};
		// RECEIVED is tested first, because a claimed post usually still has ministers who reach
		// it.
		reward.taskStatus = rewarded_.contains(post)    ? TaskRewardStatus::RECEIVED
							: getReachHeroNum(post) > 0 ? TaskRewardStatus::CAN_RECEIVE
														: TaskRewardStatus::UNDONE;
		if (Value why = row["textError"])
			reward.textError = i18nt(why);
		rewards.push_back(std::move(reward));
	}
	return rewards;
}

void CouncilCtrl::requirePositionReward(int post)
{
	// A reward has the number of its post, so both fields carry the same value. That it was
	// claimed is noted by take(), not here.
	request("councilPositionReward", Value::table({{"rewardID", post}, {"councilType", post}}), [](const Value &content) {
		send("MESSAGE_COUNCIL_REWARD_RECEIVED");
		gameUtil::commonShowReward({.rewards = content["reward"]});
	});
}

// --- from the server

void CouncilCtrl::take(const Value &content)
{
	for (auto &one : fromRecord<std::vector<Minister>>(content["ministers"])) {
		// A post can't exceed the number of rows: with 12 rows, a 15 is kept as 12. Negative ones
		// become 0, no post.
		one.classLv = std::clamp(one.classLv, 0, static_cast<int>(councilRead::getPositionCfg().size()));
		ministers_[one.heroID] = one;
	}
	// Claimed rewards are only ever added here; resetData() is what empties the set.
	for (const Value &one : content["rewards"].items())
		if (one["taskStatus"] == int(TaskRewardStatus::RECEIVED))
			rewarded_.insert(one["rewardID"].toInt());
}

void CouncilCtrl::onMessageRegister()
{
	push("councilSync", [this](const Value &content) {
		// A sync replaces everything, so ministers and rewards from before must go first.
		resetData(false);
		take(content);
		send("MESSAGE_COUNCIL_DATA_SYNC");
	});
	push("councilChange", [this](const Value &content) {
		// Taken before anything is sent, so that whoever hears the messages reads the new values.
		take(content);
		for (const Value &one : content["ministers"].items())
			send("MESSAGE_COUNCIL_DATA_UPDATE_ONE", {{"ministerID", one["heroID"]}});
		send("MESSAGE_COUNCIL_HINT");
	});
}

void CouncilCtrl::resetData(bool)
{
	ministers_.clear();
	rewarded_.clear();
}

// --- red dots

const std::vector<const char *> changes{"MESSAGE_COUNCIL_DATA_SYNC", "MESSAGE_COUNCIL_HINT", "MESSAGE_COUNCIL_REWARD_RECEIVED",
										"MESSAGE_NEW_HERO_SYNC"};

// With a hero's id: this one can be appointed or promoted; without one: how many can.
const Hint minister{gHintType::COUNCIL_MINISTER,
					[](const Value &heroID) {
						auto &council = ctrl<CouncilCtrl>();
						if (heroID)
							return int(council.getMinisterOptType(heroID.toInt()) == HeroOptType::UPGRADE);
						// Goes through the heroes that are owned, not through ministers_, so those
						// without a record are asked about too.
						auto heroes = ctrl<heroCtrl>().getHeroArray();
						return int(std::count_if(heroes.begin(), heroes.end(), [&](auto &hero) {
							return council.getMinisterOptType(hero->heroID) == HeroOptType::UPGRADE;
						}));
					},
					changes};
const Hint bonuses{gHintType::COUNCIL_OFFICALBONUSES,
				   [](const Value &) {
					   auto rewards = ctrl<CouncilCtrl>().getAllPositionFirstReward();
					   return int(std::count_if(rewards.begin(), rewards.end(),
												[](auto &reward) { return reward.taskStatus == TaskRewardStatus::CAN_RECEIVE; }));
				   },
				   changes};
const HintSum ministers{gHintType::COUNCIL_MINISTERS,
						[] { return std::vector<int>{gHintType::COUNCIL_MINISTER, gHintType::COUNCIL_OFFICALBONUSES}; }};
// The academy shows ministers and dispatch as two separate dots, while COUNCIL below adds both up.
const HintSum academyMinisters{gHintType::ACADEMY_MINISTERS, [] { return std::vector<int>{gHintType::COUNCIL_MINISTERS}; }};
const HintSum academyCouncil{gHintType::ACADEMY_COUNCIL, [] { return std::vector<int>{gHintType::COUNCIL_DISPATCH}; }};
const HintSum council{gHintType::COUNCIL,
					  [] { return std::vector<int>{gHintType::COUNCIL_MINISTERS, gHintType::COUNCIL_DISPATCH}; }};

} // namespace game
