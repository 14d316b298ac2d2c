/*
 * Keeps how far each player has come and answers the requests that open chapters, sweep won stages
 * and open progress boxes. The state "pveSync" holds, for an open chapter, the stage that comes
 * next, a status and the last advanced stage won. Whether a single stage is won or open is not
 * stored: it is worked out from these and from the order of stages in the tables. paySection takes
 * the price of a battle, and passSection moves the chapter on after a victory. Stamina and free
 * sweeps are brought up to date both before and after they are spent.
 */
#include "server/campaign.h"

#include "server/Commands.h"
#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/bag.h"
#include "server/beauty.h"
#include "server/luck.h"
#include "server/recovery.h"
#include "server/subscription.h"

#include <algorithm>

// The campaign: chapters, the stage that comes next in each, the stamina that battles cost.
namespace server {

namespace {

// These numbers are stored in the player's state and sent in pushes, so their order has to stay: a
// chapter under way is 1, a finished one 2.
enum Status { BATTLE_NONE, BATTLE_ING, BATTLE_COMPLETE };

// What comes back by itself: a point after so many seconds, up to so many.
struct Restored {
	Item kind;
	const char *most, *second, *next; // of pve_variable; of the player's state
};
constexpr Restored stamina{
	{.type = ResourceTypeEnum::PVE_STA, .id = ResourceIDEnum::PVE_STA}, "staminaMax", "staminaCD", "nextStaEndTime"};
constexpr Restored freeSweep{{.type = ResourceTypeEnum::FREE_SWEEP, .id = ResourceIDEnum::FREE_SWEEP},
							 "freeSweepMax",
							 "initFreeSweepCD",
							 "nextFreeSweepTime"};

// An unknown number gives a row that tests false; pveUnlockChapter and setSchedule refuse by that.
const Value &chapterRow(Player &player, int chapterID)
{
	return player.world().table("main_chapter")[chapterID];
}
const Value &sectionRow(Player &player, int sectionID)
{
	return player.world().table("main_section")[sectionID];
}

// Shared with the player's state: what is set here is kept. Nothing for a chapter that isn't open.
Value chapterOf(Player &player, int chapterID)
{
	for (Value chapter : player.state("pveSync")["chapters"].items())
		if (chapter["chapterID"] == chapterID)
			return chapter;
	// Callers index this empty value without checking it: its status equals none of the stored
	// ones, so such a chapter counts as not won.
	return {};
}

// Counts from 1, as at() does, so that 0 can mean "not in this chapter". With stages 101, 102,
// 103, stage 102 gives 2 and stage 999 gives 0.
int placeIn(const Value &row, int sectionID)
{
	int place = 0;
	for (const Value &section : row["sectionPrg"].items()) {
		place++;
		if (section == sectionID)
			return place;
	}
	return 0;
}

bool isIn(const Value &list, int number)
{
	for (const Value &one : list.items())
		if (one == number)
			return true;
	return false;
}

// The chapter's sectionID names the stage that comes next, so one is taken off while it is under
// way. After the last victory sectionID stays on the last stage and nothing is taken off. With
// five stages: next is the third, 3 - 1 = 2 won; complete, 5 - 0 = 5.
int wonIn(Player &player, int chapterID)
{
	Value chapter = chapterOf(player, chapterID);
	return chapter ? placeIn(chapterRow(player, chapterID), chapter["sectionID"].toInt()) -
						 (chapter["status"] != int(BATTLE_COMPLETE))
				   : 0;
}

// Stages once more, for the strong: open from one to the next, and when the stage itself has been won.
struct Advanced {
	// The place follows the order of the chapter's "advanced" entries; normal is the key of the
	// entry, the usual stage that must be won before this one opens.
	int place = 0, normal = 0; // 0: it is none
	int won = 0;               // of the chapter's
};
// One walk finds both the stage asked for and the last one won. With entries 101: 201, 102: 202,
// 103: 203 and advSectionID 202, asking for 203 gives place 3, normal 103, won 2.
Advanced advancedOf(Player &player, int sectionID)
{
	int chapterID = sectionRow(player, sectionID)["chapterID"].toInt(), place = 0;
	Value last = chapterOf(player, chapterID)["advSectionID"];
	Advanced found;
	for (auto [normal, advanced] : chapterRow(player, chapterID)["advanced"].entries()) {
		place++;
		if (advanced == sectionID)
			found.place = place, found.normal = normal.toInt();
		// Checked apart from the test above, since the stage asked for may itself be the last one
		// won.
		if (advanced == last)
			found.won = place;
	}
	return found;
}

bool isWon(Player &player, int sectionID)
{
	if (Advanced hard = advancedOf(player, sectionID); hard.place)
		return hard.place <= hard.won;
	// A stage outside the chapter's list has place 0, which would pass for won if only compared
	// with the number of victories; so the place is tested first.
	int chapterID = sectionRow(player, sectionID)["chapterID"].toInt(), place = placeIn(chapterRow(player, chapterID), sectionID);
	return place && place <= wonIn(player, chapterID);
}

// What has come back since anybody looked.
void restore(Player &player, const Restored &what)
{
	const Value &variable = player.world().table("pve_variable")[1];
	Value state = player.state("pveStaminaSync");
	// The time that recover returns is stored and handed back to it at the next call.
	state.set(what.next, recover(player, what.kind, variable[what.most].toWhole(), variable[what.second].toWhole(),
								 state[what.next].toWhole()));
	// Written for stamina too. restoreAll does the free sweeps last, so the count that stays is
	// the one after their own recovery.
	state.set("freeSweep", player.count(freeSweep.kind));
}

void restoreAll(Player &player)
{
	restore(player, stamina);
	restore(player, freeSweep);
}

Answer battleSweep(Player &player, const Value &asked)
{
	// Each sweep rolls and lists its own reward, so this bounds both the loop and the answer.
	constexpr int64_t mostAtOnce = 1000;
	int sectionID = asked["sectionID"].toInt();
	int64_t count = asked["count"].toWhole();
	bool isPost = bool(player.world().table("section_post")[sectionID]), isFree = asked["isFree"].toBool();
	// All checks come before the payment, so a refused request costs nothing.
	if (count < 1 || count > mostAtOnce || isPost || !isWon(player, sectionID) || (isFree && !isSubscribed(player)))
		return Answer::refused("WRONG_PARAMETER");
	// A sweep costs what the battle costs and its sweepCost on top. A free one replaces only the
	// latter: ten sweeps of a battle for 6 stamina still take 60 stamina, and ten free sweeps.
	std::vector<Item> cost = battleCost(player, sectionID), more = costs(sectionRow(player, sectionID)["sweepCost"]);
	if (isFree)
		more = {{.type = freeSweep.kind.type, .id = freeSweep.kind.id, .count = 1}};
	cost.insert(cost.end(), more.begin(), more.end());
	for (Item &item : cost)
		item.count *= count;
	// Paid in one go: when the sum isn't there, no sweep is made, even if fewer could have been
	// paid.
	if (!payStamina(player, cost))
		return Answer::refused("NOT_ENOUGH");
	player.happened({.what = DeedEnum::STAGE_SWEPT, .count = count, .which = sectionID});
	Value rewards = Value::list();
	// Given before the next one is rolled, so that fittedInto is asked with the earlier rewards
	// already handed over. Passing false leaves out the stars of a first victory.
	for (int64_t i = 0; i < count; i++) {
		std::vector<Item> reward = fittedInto(player, rewardOf(player, sectionID, false));
		player.give(reward);
		rewards.push(Value::table({{"reward", engine::toRecord(reward)}}));
	}
	return Value::table({{"rewards", rewards}});
}

Answer pveUnlockChapter(Player &player, const Value &asked)
{
	int chapterID = asked["chapterID"].toInt();
	const Value &row = chapterRow(player, chapterID);
	if (!row || chapterOf(player, chapterID))
		return Answer::refused("WRONG_PARAMETER");
	// The conditions are joined by "and": one that isn't met is enough to refuse.
	for (const Value &condition : row["unlock"].items())
		if (!isMet(player, condition))
			return Answer::refused("WRONG_PARAMETER");
	Value chapter = Value::table({{"chapterID", chapterID}, {"sectionID", row["sectionPrg"].at(1)}, {"status", int(BATTLE_ING)}});
	listIn(player.state("pveSync"), "chapters").push(chapter);
	// A copy, because the chapter itself now belongs to the state and changes as stages are won.
	return Value::table({{"chapter", chapter.clone()}});
}

// All boxes that have been reached and not opened yet.
Answer pveProgressReward(Player &player, const Value &asked)
{
	int chapterID = asked["chapterID"].toInt(), won = wonIn(player, chapterID), index = 0;
	Value chapter = chapterOf(player, chapterID);
	std::vector<Item> reward;
	// The marks are made on a copy, so a refusal further down leaves the state as it was.
	Value opened = chapter["boxIndexs"] ? chapter["boxIndexs"].clone() : Value::list();
	// A box is [stages needed, goods], known by its place from 1, which is why index moves on
	// before any box is skipped. With boxes at 3, 6 and 9 stages, 7 won and box 1 opened, only box
	// 2 opens and the marks become 1, 2.
	for (const Value &box : chapterRow(player, chapterID)["progressReward"].items()) {
		index++;
		if (won < box.at(1).toInt() || isIn(opened, index))
			continue;
		opened.push(index);
		addTo(reward, costs(box.at(2).at(2)));
	}
	if (reward.empty())
		return Answer::refused("WRONG_PARAMETER");
	chapter.set("boxIndexs", opened);
	player.give(reward);
	return Value::table({{"boxIndexs", opened.clone()}, {"reward", engine::toRecord(reward)}});
}

// --- for developers

// How far a world's chapters have come: those before this one are won, and in it the stages before this one.
void setProgress(Player &player, int chapterID, int sectionID, bool isPassed)
{
	const Value &wanted = chapterRow(player, chapterID);
	// The list is built anew: chapters of other worlds are kept, those of this world up to
	// chapterID are added below, and later ones of this world drop out and so are closed again.
	Value chapters = Value::list();
	for (const Value &chapter : player.state("pveSync")["chapters"].items())
		if (chapterRow(player, chapter["chapterID"].toInt())["world"] != wanted["world"])
			chapters.push(chapter);
	std::vector<int> ids;
	for (auto [id, row] : player.world().table("main_chapter").entries())
		if (row["world"] == wanted["world"] && id.toInt() <= chapterID)
			ids.push_back(id.toInt());
	std::sort(ids.begin(), ids.end());
	for (int id : ids) {
		const Value &stages = chapterRow(player, id)["sectionPrg"];
		// The place that comes next; one past the end means complete. In a chapter of five, the
		// third stage gives 3, or 4 if it is passed; the fifth passed gives 6, which is stored as
		// stage 5 with the status complete.
		int count = int(stages.size()), place = id < chapterID || !sectionID ? count + 1 : placeIn(wanted, sectionID) + isPassed;
		// An entry that exists is used again, which keeps its opened boxes and advanced stages.
		Value chapter = chapterOf(player, id) ? chapterOf(player, id) : Value::table({{"chapterID", id}});
		chapter.set("sectionID", stages.at(std::clamp(place, 1, count)));
		chapter.set("status", int(place > count ? BATTLE_COMPLETE : BATTLE_ING));
		chapters.push(chapter);
		// Only ever raised: setting the chapters back doesn't lower it.
		player.lord().battleGress = std::max(player.lord().battleGress, stages.at(std::clamp(place - 1, 1, count)).toInt());
	}
	// Replaced only after the loop, because chapterOf still reads the old list there.
	player.state("pveSync").set("chapters", chapters);
	player.push("pveSync", player.state("pveSync").clone());
}
Answer setSchedule(Player &player, const Value &args, bool isPassed)
{
	int chapterID = argument(args, 1, "chapterID").toInt(), sectionID = argument(args, 2, "sectionID").toInt();
	const Value &row = chapterRow(player, chapterID);
	// A sectionID of 0 is allowed and stands for the whole chapter; any other must be one of the
	// chapter's stages.
	if (!row || (sectionID && !placeIn(row, sectionID)) || (args["worldType"] && args["worldType"] != row["world"]))
		return Answer::refused("WRONG_PARAMETER");
	setProgress(player, chapterID, sectionID, isPassed);
	return {};
}
// A stage is won, and with it those before it: the player's tasks count it.
Answer completeSection(Player &player, const Value &args)
{
	int sectionID = argument(args, 1, "sectionID").toInt(), chapterID = sectionRow(player, sectionID)["chapterID"].toInt();
	if (!chapterID)
		return Answer::refused("WRONG_PARAMETER");
	// Makes the stage the next one, so that passSection finds it in its turn and counts it.
	// Advanced stages are left out: they aren't in sectionPrg, and setProgress would put the
	// chapter back to its first stage.
	if (!advancedOf(player, sectionID).place && !isSectionOpen(player, sectionID))
		setProgress(player, chapterID, sectionID, false);
	passSection(player, sectionID);
	return {};
}
const Command campaignCommands[] = {
	{"completeSection", "{sectionID = N}", completeSection},
	{"setPveChapterSchedule", "{chapterID = N, sectionID = N}  all until there is won",
	 [](Player &player, const Value &args) { return setSchedule(player, args, true); }},
	{"battlePveChapter", "{chapterID = N, sectionID = N}  this stage comes next",
	 [](Player &player, const Value &args) { return setSchedule(player, args, false); }},
};

const Register campaign{
	{.name = "campaign",
	 .requests = {{"pveUnlockChapter", pveUnlockChapter}, {"pveProgressReward", pveProgressReward}, {"battleSweep", battleSweep}},
	 .load = restoreAll,
	 .news = {"pveSectionPass"}}};

// Serves both kinds, as they share one state and one push tells of both.
void restoreAndTell(Player &player)
{
	restoreAll(player);
	player.push("pveStaminaSync", player.state("pveStaminaSync").clone());
}
const Recovering recovering[] = {{stamina.kind.type, restoreAndTell}, {freeSweep.kind.type, restoreAndTell}};

} // namespace

bool isMet(Player &player, const Value &condition)
{
	auto isChapterWon = [&](int id) { return chapterOf(player, id)["status"] == int(BATTLE_COMPLETE); };
	auto isSectionWon = [&](int id) { return isWon(player, id); };
	// The first entry is the kind of condition, so what it names begins at 2.
	auto count = [&](auto &&isDone) { // of those that the condition names
		size_t done = 0;
		for (size_t i = 2; i <= condition.size(); i++)
			done += isDone(condition.at(int64_t(i)).toInt());
		return done;
	};
	// For [kind, 3, 4, 5] this is 3: "and" needs all three done, "or" at least one. An "and" that
	// names nothing is met, an "or" is not.
	size_t all = condition.size() - 1;
	switch (condition.at(1).toInt()) {
	case ConditionTypeEnum::PLAYER_LEVEL: return player.lord().playerLev >= condition.at(2).toInt();
	case ConditionTypeEnum::PLAYER_ACTIVE_TIME:
		// Full days since the lord was created, rounded down: after 47 hours it is 1.
		return (player.now() - player.lord().createTime) / World::secondsOfDay >= condition.at(2).toWhole();
	case ConditionTypeEnum::CHAPTER_FINISH_AND: return count(isChapterWon) == all;
	case ConditionTypeEnum::CHAPTER_FINISH_OR: return count(isChapterWon) > 0;
	case ConditionTypeEnum::SECTION_FINISH_AND: return count(isSectionWon) == all;
	case ConditionTypeEnum::SECTION_FINISH_OR: return count(isSectionWon) > 0;
	case ConditionTypeEnum::PARTNER: return hasPartner(player, condition.at(2).toWhole());
	// A kind not handled above counts as not met, so what hangs on it stays shut.
	default: return false;
	}
}

// A system without conditions is open.
bool isUnlocked(Player &player, int system)
{
	for (const Value &condition : player.world().table("unlock_config")[system]["unlock"].items())
		if (!isMet(player, condition))
			return false;
	return true;
}

bool isSectionOpen(Player &player, int sectionID)
{
	// Two things are needed: the advanced stages before it and its usual stage. With two won, the
	// third opens once its usual stage is won, and the fourth stays shut.
	if (Advanced hard = advancedOf(player, sectionID); hard.place)
		return hard.place <= hard.won + 1 && isWon(player, hard.normal);
	int chapterID = sectionRow(player, sectionID)["chapterID"].toInt();
	Value chapter = chapterOf(player, chapterID);
	int place = placeIn(chapterRow(player, chapterID), sectionID);
	return place && chapter && place <= placeIn(chapterRow(player, chapterID), chapter["sectionID"].toInt());
}

PostBonus postBonus(Player &player)
{
	PostBonus sum;
	for (auto [id, row] : player.world().table("section_post").entries())
		if (isWon(player, id.toInt())) {
			sum.taxAdd += row["taxAdd"].toWhole();
			sum.harvestAdd += row["harvestAdd"].toWhole();
		}
	return sum;
}

bool payStamina(Player &player, const std::vector<Item> &cost)
{
	// What is due must be credited first, or a player who has enough by now would be refused.
	restoreAll(player);
	if (!player.pay(cost))
		return false;
	restoreAll(player); // it may have been full: now it comes back
	player.push("pveStaminaSync", player.state("pveStaminaSync").clone());
	return true;
}

std::vector<Item> battleCost(Player &player, int sectionID)
{
	const Value &section = sectionRow(player, sectionID), &usual = section["challengeNeed"];
	const Value &event = eventCost(player.world(), chapterRow(player, section["chapterID"].toInt())["world"].toInt());
	// The event's price takes the place of the usual one, but a stage that costs nothing stays
	// free.
	return costs(event && !usual.empty() ? event : usual);
}

bool paySection(Player &player, int sectionID)
{
	return payStamina(player, battleCost(player, sectionID));
}

// One thing of the group, by their weights.
Item dropOf(Player &player, int groupID)
{
	const Value &group = player.world().table("drop_group")[groupID];
	Value state = player.state("campaign");
	// luckOf gets this number, so each draw asks with one of its own; without the step, draws
	// would repeat the same number.
	int64_t count = state["drops"].toWhole() + 1;
	state.set("drops", count);
	std::vector<int> weights;
	for (const Value &item : group["items"].items())
		weights.push_back(item.at(1).toInt());
	battle::NRand luck = luckOf(player, "drop", count);
	// The draw counts from 0 and the list from 1. An entry is [weight, type, id, count].
	const Value &item = group["items"].at(int64_t(drawByWeight(luck, weights)) + 1);
	return {.type = item.at(2).toInt(), .id = item.at(3).toWhole(), .count = item.at(4).toWhole()};
}

// Each call draws from the groups and moves the drop counter on, so call it once for each reward
// that is really given.
std::vector<Item> rewardOf(Player &player, int sectionID, bool isFirst)
{
	const Value &section = sectionRow(player, sectionID),
				&token = chapterRow(player, section["chapterID"].toInt())["rewardToken"];
	std::vector<Item> reward = costs(section[isFirst ? "rewardFDShow" : "rewardShow"]);
	if (int64_t stars = section["rewardTokenNum"].toWhole(); isFirst && stars)
		reward.insert(reward.begin(), {.type = token.at(1).toInt(), .id = token.at(2).toWhole(), .count = stars});
	for (const Value &group : section["rewardDetail"].items())
		reward.push_back(dropOf(player, group.toInt()));
	return reward;
}

int freedLands(Player &player)
{
	int lands = 0;
	for (auto [id, row] : player.world().table("main_chapter").entries())
		lands += row["world"] == 1 && chapterOf(player, id.toInt())["status"] == int(BATTLE_COMPLETE);
	return lands;
}

static bool advance(Player &player, int sectionID)
{
	int chapterID = sectionRow(player, sectionID)["chapterID"].toInt();
	Value chapter = chapterOf(player, chapterID);
	if (advancedOf(player, sectionID).place) {
		if (isWon(player, sectionID))
			return false;
		// Marking the last one is enough: advancedOf counts those before it as won.
		chapter.set("advSectionID", sectionID);
		player.push("pveSync", player.state("pveSync").clone());
		player.push("pveSectionPass", Value::table({{"chapterAdvID", chapterID}, {"sectionID", sectionID}}));
		return true;
	}
	// Only the stage that comes next moves the chapter on. The status is asked too, because a
	// complete chapter still names its last stage.
	if (!chapter || chapter["sectionID"] != sectionID || chapter["status"] == int(BATTLE_COMPLETE))
		return false;
	const Value &row = chapterRow(player, chapterID);
	// Past the last stage there is no next one; sectionID then stays where it is, as wonIn
	// expects.
	if (const Value &next = row["sectionPrg"].at(placeIn(row, sectionID) + 1))
		chapter.set("sectionID", next);
	else
		chapter.set("status", int(BATTLE_COMPLETE));
	// The highest stage number counts: winning 105 after 203 leaves 203.
	player.lord().battleGress = std::max(player.lord().battleGress, sectionID);
	player.push("pveSync", player.state("pveSync").clone());
	player.push("pveSectionPass",
				Value::table({{"chapterID", chapterID}, {"sectionID", sectionID}, {"status", chapter["status"]}}));
	return true;
}

// A stage won again changes nothing and is not reported as a deed.
bool passSection(Player &player, int sectionID, int battleType)
{
	bool isFirst = advance(player, sectionID);
	if (isFirst)
		player.happened({.what = DeedEnum::STAGE_PASSED, .which = sectionID, .kind = battleType});
	return isFirst;
}

} // namespace server
