/*
 * Runs the ranked challenge from clearing the old lists to rewarding the places. Fights arrive
 * through the functions handed to eventStages at the end: ended scores a fight, keeps the player's
 * best for that stage and writes the sum of his level into the world's state "challenge". Ranks
 * are not stored but sorted from those sums whenever they are asked for. Generated lords enter the
 * same lists through fightOnce. A player's own progress lies in his state and starts over when
 * another challenge or round is on.
 */
#include "battle/ChallengeScore.h"
#include "battle/NRand.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/campaign.h"
#include "server/eventStages.h"
#include "server/rank.h"
#include "server/team.h"

#include <algorithm>

// The ranked challenge: stages on three levels, fought as often as one likes for the best score. Who stands where is settled when
// it closes, and the places bring their rewards.
namespace server {

namespace {

using Deeds = battle::ChallengeScore::Deeds;

// Compared with the stageCurrent of an activity, so the numbers must match those of the calendar,
// which here begin at 1.
enum Stage { PREPARE = 1, OPEN, CALCULATING, CALCULATED, FINISH };
constexpr int levels = 3;

const Value &chapterRow(World &world, int chapterID)
{
	return world.table("activity_challenge")[chapterID];
}
const Value &sectionRow(World &world, int sectionID)
{
	return world.table("challenge_section")[sectionID];
}
const Value &sectionsOf(World &world, int chapterID, int level)
{
	return chapterRow(world, chapterID)["levels"].at(level)["sections"];
}

// The challenge that is announced, open, or being settled; null: none.
const Activity *event(World &world)
{
	// An activity without a chapter is passed over, so whoever has checked for null may read
	// *chapterID.
	for (auto &[id, activity] : world.calendar().activities())
		if (activity.activityType == ActivityTypeEnum::CHALLENGE && activity.chapterID)
			return &activity;
	return nullptr;
}

// --- what all have done: scores by level and lord, and the best fight of each stage

struct Record {
	int sectionID = 0;
	int64_t score = 0, uid = 0;
	std::vector<TeamHero> heroInfos;
	FIELDS(sectionID, score, uid, heroInfos)
};

Value scoresOf(World &world, int level) // shared: {uid: score}
{
	// Missing tables are put into the state on the way, and the local value is the same table as
	// the stored one. That is why callers can write a score with set and needn't store anything
	// themselves.
	Value scores = world.state("challenge")["scores"];
	if (!scores)
		world.state("challenge").set("scores", scores = Value::table());
	if (!scores[std::to_string(level)])
		scores.set(std::to_string(level), Value::table());
	return scores[std::to_string(level)];
}

std::vector<Rank> ranksOf(World &world, int level)
{
	std::vector<Rank> all;
	for (auto [uid, score] : scoresOf(world, level).entries())
		all.push_back({.uid = uid.toWhole(), .value = score.toWhole()});
	return ranked(std::move(all));
}

void offerRecord(World &world, const Record &record)
{
	Value records = world.state("challenge")["records"];
	if (!records)
		world.state("challenge").set("records", records = Value::table());
	// A stage without a record reads as 0, so a score of 0 never makes one. An equal score leaves
	// the earlier record standing.
	if (std::string key = std::to_string(record.sectionID); records[key]["score"].toWhole() < record.score)
		records.set(key, engine::toRecord(record));
}

// --- what a player has done

struct Section {
	int sectionID = 0;
	int64_t score = 0;
	// ended counts the fights, pass counts the victories; a fight that is lost raises only the
	// first.
	int challengeCount = 0, passCount = 0;
	std::optional<Deeds> bonusDetail; // of his best fight
	FIELDS(sectionID, score, challengeCount, passCount, bonusDetail)
};

struct Progress {
	// These two tell which challenge the rest belongs to; progressOf compares them with the one
	// that is on.
	int activityID = 0, round = 0;
	std::vector<Section> sections;
	std::vector<int> rewardedLevels;
	FIELDS(activityID, round, sections, rewardedLevels)

	Section &section(int sectionID)
	{
		// The result points into the vector. Adding another stage may move the elements, so be
		// done with one reference before asking for a new stage.
		for (Section &one : sections)
			if (one.sectionID == sectionID)
				return one;
		return sections.emplace_back(Section{.sectionID = sectionID});
	}
	bool isPassed(int sectionID) const
	{
		return std::any_of(sections.begin(), sections.end(),
						   [&](const Section &one) { return one.sectionID == sectionID && one.passCount > 0; });
	}
};

// Each challenge begins with nothing.
Progress progressOf(Player &player)
{
	// This is a copy of what is stored: changes are lost unless they are passed to keep.
	auto progress = engine::fromRecord<Progress>(std::as_const(player).state("challenge"));
	const Activity *now = event(player.world());
	// Without a challenge the old progress is returned as it stands. With a new one the fresh
	// start isn't stored until somebody calls keep.
	if (now && (progress.activityID != now->id || progress.round != now->round))
		progress = {.activityID = now->id, .round = now->round};
	return progress;
}

void keep(Player &player, const Progress &progress)
{
	engine::writeRecord(player.state("challenge"), progress);
}

int passedAt(World &world, const Progress &progress, int chapterID, int level)
{
	int passed = 0;
	for (const Value &sectionID : sectionsOf(world, chapterID, level).items())
		passed += progress.isPassed(sectionID.toInt());
	return passed;
}

// --- battles

bool isOpen(Player &player, const Value &asked)
{
	World &world = player.world();
	const Activity *now = event(world);
	const Value &row = sectionRow(world, asked["sectionID"].toInt());
	// The null check has to come first, since the last comparison reads the chapter of the
	// activity.
	if (!now || now->stageCurrent != OPEN || !row || row["chapterID"] != *now->chapterID)
		return false;
	// Stages open one after another within their level, whatever the other levels look like. With
	// two passed, the stage with num 3 is open and num 4 is not.
	return row["num"].toInt() <= passedAt(world, progressOf(player), *now->chapterID, row["level"].toInt()) + 1;
}

std::vector<TeamHero> partyOf(Player &player, const Value &asked)
{
	std::vector<TeamHero> party;
	// Heroes that the player doesn't have are left out, so the party can be smaller than the one
	// asked for.
	for (const Value &place : asked["party"]["heroInfos"].items())
		if (const Hero *hero = player.lord().hero(place["heroID"].toInt())) {
			TeamHero &one = party.emplace_back();
			// Copies only the Hero part, as the lord has it now; the place comes from the request
			// and is set after it.
			static_cast<Hero &>(one) = *hero;
			one.posID = place["posID"].toInt();
		}
	return party;
}

bool pass(Player &player, int sectionID)
{
	Progress progress = progressOf(player);
	// The count is compared before it goes up, so this is true for the first victory alone. A
	// stage not fought before is added by section with a count of 0.
	bool isFirst = progress.section(sectionID).passCount++ == 0;
	keep(player, progress);
	return isFirst;
}

// Has the same signature as the campaign's function of this name. Inside this unnamed namespace
// the name means this one, so the table at the end picks it; it draws no drops.
std::vector<Item> rewardOf(Player &player, int sectionID, bool isFirst)
{
	std::vector<Item> reward = costs(sectionRow(player.world(), sectionID)[isFirst ? "rewardFDShow" : "rewardShow"]);
	return reward;
}

Deeds deedsOf(const Value &report, int revivals)
{
	Value fight = battleFigures(report);
	return {.enemyRatio = fight["enemyRatio"].toWhole(),
			.time = report["duration"].toWhole(),
			.comboNum = fight["comboNum"].toWhole(),
			.healthRatio = fight["healthRatio"].toWhole(),
			.specialNum = fight["specialNum"].toWhole(),
			.reviveNum = revivals};
}

// Each fight is counted, and the best one of a stage stands. Who gives up has no points: he could have health and time left from
// a fight that he never fought.
void ended(Player &player, const Value &battle, const Value &report, Value &answer)
{
	World &world = player.world();
	int sectionID = battle["sectionID"].toInt();
	const Value &row = sectionRow(world, sectionID);
	Deeds deeds = deedsOf(report, battle["rebirthTimes"].toInt());
	bool hasFled = report["resultTag"] == int(BattleResultEnum::FLEE);
	// The last argument tells the scoring that the fight wasn't won. A lost fight still gets its
	// score and can count for the ranking; only fleeing rules that out.
	int64_t score = hasFled ? 0
							: battle::ChallengeScore::total(deeds, engine::fromRecord<battle::ChallengeScore::Stage>(row),
															report["resultTag"] != int(BattleResultEnum::WIN));
	Progress progress = progressOf(player);
	Section &section = progress.section(sectionID);
	// Must be asked before the section is changed. An equal score is not a new best, and the older
	// details stay.
	bool isBest = score > section.score;
	section.challengeCount++;
	if (isBest)
		section.score = score, section.bonusDetail = deeds;
	answer.set("challengeBattleInfo",
			   Value::table({{"totalScore", score}, {"bNewHighScore", isBest}, {"bonusDetail", engine::toRecord(deeds)}}));
	player.push("challengeSectionChange", Value::table({{"section", engine::toRecord(section)}}));
	// Stored before the checks below, so a fight that ends too late for the ranking still counts
	// in the player's own progress.
	keep(player, progress);
	const Activity *now = event(world);
	bool isCounted = now && (now->stageCurrent == OPEN || now->stageCurrent == CALCULATING); // who had begun in time ends in time
	if (hasFled || !isCounted || row["chapterID"] != *now->chapterID)
		return;
	int level = row["level"].toInt();
	// The sum of his best scores on this level is built anew and replaces the old one, so
	// repeating a stage can't pile up points. With bests of 400 and 300, a new 450 on the first
	// stage makes 750.
	int64_t sum = 0;
	for (const Section &one : progress.sections)
		sum += sectionRow(world, one.sectionID)["level"] == level ? one.score : 0;
	scoresOf(world, level).set(std::to_string(player.uid()), sum);
	// Offered after every fight that counts; offerRecord itself turns down what isn't better.
	offerRecord(world, {sectionID, score, player.uid(), partyOf(player, battle)});
}

// --- answers

Answer challengeSectionInfo(Player &player, const Value &asked)
{
	World &world = player.world();
	const Activity *now = event(world);
	if (!now || asked["chapterID"] != *now->chapterID)
		return Answer::refused("EVENT_OVER");
	Progress progress = progressOf(player);
	// The state keeps the records by stage; the answer carries them as a plain list of copies.
	Value records = Value::list();
	for (const Value &record : world.state("challenge")["records"].items())
		records.push(record.clone());
	return Value::table({{"sections", engine::toRecord(progress.sections)},
						 {"records", records},
						 {"rewardedLevels", engine::toRecord(progress.rewardedLevels)}});
}

// What a level brings whose stages have all been won: once.
std::optional<std::vector<Item>> takePassReward(Player &player, int chapterID, int level)
{
	Progress progress = progressOf(player);
	const Value &row = chapterRow(player.world(), chapterID)["levels"].at(level);
	auto &rewarded = progress.rewardedLevels;
	// Empty when the level has been taken already or a stage is still missing: five passed out of
	// six isn't enough. Both the player's request and settle come through here, so neither can pay
	// out a second time.
	if (std::find(rewarded.begin(), rewarded.end(), level) != rewarded.end() ||
		passedAt(player.world(), progress, chapterID, level) < static_cast<int>(row["sections"].size()))
		return {};
	// Marked and stored before anything is given, so the next call finds the level taken.
	rewarded.push_back(level);
	keep(player, progress);
	std::vector<Item> reward = costs(row["passReward"]);
	player.give(reward);
	return reward;
}

Answer challengePassReward(Player &player, const Value &asked)
{
	World &world = player.world();
	const Activity *now = event(world);
	int level = asked["level"].toInt();
	// The level is checked before it is used as a place in the chapter's list of levels.
	if (!now || asked["chapterID"] != *now->chapterID || level < 1 || level > levels)
		return Answer::refused("EVENT_OVER");
	auto reward = takePassReward(player, *now->chapterID, level);
	return reward ? Value::table({{"reward", engine::toRecord(*reward)}}) : Answer::refused("WRONG_PARAMETER");
}

Answer challengeRankList(Player &player, const Value &asked)
{
	int level = asked["level"].toInt();
	if (level < 1 || level > levels)
		return Answer::refused("WRONG_PARAMETER");
	return Value::table({{"rankList", rankEntries(player.world(), ranksOf(player.world(), level))}});
}

// A player may stand on several levels and has one of these for each. The score is the level's
// sum; the reward is filled in only by settle, so challengeSelfRank sends it empty.
struct Place {
	int level = 0, rank = 0;
	int64_t score = 0;
	std::vector<Item> reward;
	FIELDS(level, rank, score, reward)
};

std::vector<Place> placesOf(World &world, int64_t uid)
{
	std::vector<Place> places;
	for (int level = 1; level <= levels; level++)
		for (const Rank &one : ranksOf(world, level))
			if (one.uid == uid)
				places.push_back({.level = level, .rank = one.rank, .score = one.value});
	return places;
}

Answer challengeSelfRank(Player &player, const Value &)
{
	return Value::table({{"rankingData", engine::toRecord(placesOf(player.world(), player.uid()))}});
}

Answer challengeResultSeen(Player &player, const Value &)
{
	// Only the notice is cleared. The rewards in it were handed over when settle wrote it.
	player.state("challengeResultSync").set("places", Value::list());
	return {};
}

// --- its course

std::vector<Item> rewardOfPlace(World &world, int chapterID, int level, int rank)
{
	const Value &row = chapterRow(world, chapterID), &ranges = world.table("challenge_rank")[row["rangeGroup"]]["ranges"];
	for (const Value &reward : row["levels"].at(level)["rankReward"].items()) {
		const Value &range = ranges.at(reward["rangeOrder"].toInt());
		// The first range that holds the rank decides, and an upper end of -1 means there is none.
		// With [1, 1], [2, 10], [11, -1], rank 7 takes the second and rank 500 the third. A rank
		// in no range gets nothing.
		if (range && rank >= range.at(1).toInt() && (range.at(2) == -1 || rank <= range.at(2).toInt()))
			return costs(reward["rewards"]);
	}
	return {};
}

void settle(World &world, int chapterID)
{
	for (auto &player : world.people()) {
		std::vector<Place> places = placesOf(world, player->uid());
		if (places.empty())
			continue;
		for (Place &place : places) {
			place.reward = rewardOfPlace(world, chapterID, place.level, place.rank);
			player->give(place.reward);
			// takePassReward has given these goods itself; they are added to the place only so
			// that the notice shows them, and must not be given again.
			if (auto missed = takePassReward(*player, chapterID, place.level)) // he hasn't come to take it
				addTo(place.reward, *missed);
		}
		// Kept in the state as well as pushed, and it stays there until challengeResultSeen
		// empties it.
		player->state("challengeResultSync").set("places", engine::toRecord(places));
		player->push("challengeResultSync", player->state("challengeResultSync").clone());
	}
}

// A generated lord wins one more stage of the level that suits him.
void fightOnce(World &world, Lord &lord, battle::NRand &random)
{
	const Activity *now = event(world);
	if (!now || now->stageCurrent != OPEN)
		return;
	// Lords up to 17 fight on the first level, from 18 to 31 on the second, from 32 on the third.
	int level = lord.playerLev < 18 ? 1 : lord.playerLev < 32 ? 2 : 3;
	Value scores = scoresOf(world, level), done = world.state("challenge")["done"];
	if (!done)
		world.state("challenge").set("done", done = Value::table());
	std::string uid = std::to_string(lord.uid);
	// done holds how many stages the lord has behind him, so this is the place of the next one.
	// Past the end of the list the stage reads as 0 and he is finished.
	int index = done[uid].toInt() + 1;
	int sectionID = sectionsOf(world, *now->chapterID, level).at(index).toInt();
	if (!sectionID)
		return;
	double base = sectionRow(world, sectionID)["baseScore"].toReal();
	// The draw is a percentage of the stage's base: 1000 with a draw of 300 gives 3000.
	auto score = int64_t(base * double(random.RandomInt(180, 520)) / 100);
	done.set(uid, index);
	// Adding is right here, unlike in ended: a generated lord takes each place in the list once,
	// so no stage is summed twice.
	scores.set(uid, scores[uid].toWhole() + score);
	offerRecord(world, {sectionID, score, lord.uid, strongestTeam(lord).heroInfos});
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::CHALLENGE || !event.chapterID)
		return;
	// The old lists are cleared when the next challenge is announced, not when one ends, so the
	// final ranking can be read until then. Players' own progress isn't touched here; progressOf
	// sees to that.
	if (event.stageCurrent == PREPARE)
		for (const char *old : {"scores", "records", "done"})
			world.state("challenge").set(old, Value());
	if (event.stageCurrent == OPEN) { // the keenest are there at once
		// Seeded with the round, so the same lords in the same order draw the same numbers.
		battle::NRand random(static_cast<uint64_t>(event.round));
		for (const Lord *lord : world.lords())
			if (lord->isRobot && random.RandomInt(1, 3) == 1)
				fightOnce(world, *world.lord(lord->uid), random);
	}
	// Settled one step after CALCULATING, during which ended still accepts late fights; from here
	// on it accepts none, so the places are final.
	if (event.stageCurrent == CALCULATED)
		settle(world, *event.chapterID);
}

// --- for developers

// All stages of its chapter up to this one.
Answer passUpTo(Player &player, const Value &args)
{
	World &world = player.world();
	int sectionID = argument(args, 1, "sectionID").toInt();
	const Activity *now = event(world);
	const Value &wanted = sectionRow(world, sectionID);
	if (!now || wanted["chapterID"] != *now->chapterID)
		return Answer::refused("EVENT_OVER");
	// Stages already passed are skipped, so their count doesn't grow. No score is written, and the
	// ranking stays as it is.
	for (const Value &section : sectionsOf(world, *now->chapterID, wanted["level"].toInt()).items())
		if (sectionRow(world, section.toInt())["num"].toInt() <= wanted["num"].toInt() &&
			!progressOf(player).isPassed(section.toInt()))
			pass(player, section.toInt());
	return {};
}
const Command passCommand{"activityChallengePveChapter", "{sectionID = N}", passUpTo};

const Register challenge{{.name = "challenge",
						  .requests = {{"challengeSectionInfo", challengeSectionInfo},
									   {"challengePassReward", challengePassReward},
									   {"challengeRankList", challengeRankList},
									   {"challengeSelfRank", challengeSelfRank},
									   {"challengeResultSeen", challengeResultSeen}},
						  .stageBegan = stageBegan,
						  .lordActs = fightOnce}};
// The price goes through the campaign's payStamina, so these fights draw on the same stamina, with
// what is due credited first.
const HostedBattles battles{eventStages(
	BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER,
	{.isOpen = isOpen,
	 .pay = [](Player &player,
			   int sectionID) { return payStamina(player, costs(sectionRow(player.world(), sectionID)["challengeNeed"])); },
	 .pass = pass,
	 .rewardOf = rewardOf,
	 .ended = ended})};

} // namespace

} // namespace server
