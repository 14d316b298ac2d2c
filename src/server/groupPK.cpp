#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/competition.h"

#include "battle/NRand.h"
#include "server/Feature.h"
#include "server/mail.h"
#include "server/rank.h"

#include <algorithm>

// The group season: who signs up is put into a group of lords as strong as he is, and fights each one's stored team for score.
namespace server {

namespace {

enum Stage { SIGNUP = 1, PREPARE, FIGHT, CALCULATE, FINISH };
enum PartyKind { CUSTOMIZE = 2, GROUP = 5 };
constexpr size_t groupSize = 10, mostPeople = 6; // so many of a group have accounts
constexpr size_t mostReports = 30;
constexpr int64_t calculateSeconds = 60;  // for show
constexpr int64_t longestFight = 15 * 60; // who has begun in time is waited for so long

const Value &rules(World &world)
{
	return world.table("group_pk")[1];
}

struct Member {
	int64_t uid = 0;
	int score = 0;
	int64_t scoreChangeTime = 0;
	int rankID = 0;              // on the ladder, when the groups were made: his place is rewarded by it
	std::optional<Team> team;    // a generated lord's, if he was trained for this group; else he fights with what he has
	std::vector<int64_t> beaten; // by a generated lord; people's stand in their accounts
	FIELDS(uid, score, scoreChangeTime, rankID, team, beaten)
};

// The season as the world keeps it, opened for one answer. keep() writes it back.
struct Season {
	int round = 0, fieldID = 0;
	std::vector<int64_t> signedUp;
	std::vector<std::vector<Member>> groups;
	bool isCounting = false; // the fights are over, the places not rewarded yet
	FIELDS(round, fieldID, signedUp, groups, isCounting)

	explicit Season(World &of) : world(&of) { engine::readRecord(std::as_const(of).state("groupPK"), *this); }
	void keep() const { engine::writeRecord(world->state("groupPK"), *this); }
	bool isIn(int64_t uid) const { return std::find(signedUp.begin(), signedUp.end(), uid) != signedUp.end(); }
	std::vector<Member> *groupOf(int64_t uid)
	{
		for (auto &group : groups)
			if (memberOf(group, uid))
				return &group;
		return nullptr;
	}
	static Member *memberOf(std::vector<Member> &group, int64_t uid)
	{
		auto found = std::find_if(group.begin(), group.end(), [&](const Member &one) { return one.uid == uid; });
		return found == group.end() ? nullptr : &*found;
	}
	int change(Member &member, int score) const // nobody has less than 0: by how much it really changes
	{
		int was = std::exchange(member.score, std::max(member.score + score, 0));
		if (member.score != was) // else he keeps his place among equal ones
			member.scoreChangeTime = world->now();
		return member.score - was;
	}
	Team teamOfMember(const Member &member) const { return member.team ? *member.team : teamOf(*world, member.uid, GROUP); }
	Value fightRules() const // of whoever attacks
	{
		return Value::table({{"fieldIDs", Value::list({fieldID})},
							 {"elimWeightID", rules(*world)["elimWeightID"]},
							 {"roundLimit", rules(*world)["roundLimit"]}});
	}

	World *world;
};

Activity *season(World &world)
{
	return world.calendar().activityOf(ActivityTypeEnum::GROUP_PK);
}
bool isStage(World &world, int stage)
{
	Activity *event = season(world);
	return event && event->stageCurrent == stage;
}

// The rank by which his place is rewarded. member: his own, if he is in a group.
int rankOf(World &world, const Lord &lord, const Member *member)
{
	return member && member->rankID ? member->rankID : ladderRank(world, lord.trophyNum);
}

Value groupInfo(Player &player)
{
	World &world = player.world();
	Activity *event = season(world);
	Season now(world);
	auto *group = now.groupOf(player.uid());
	Value own = player.state("groupPK");
	return Value::table(
		{{"isRegister", now.isIn(player.uid())},
		 {"fieldID", now.fieldID},
		 {"rankID", rankOf(world, player.lord(), group ? Season::memberOf(*group, player.uid()) : nullptr)},
		 {"challengeNum", own["challengeNum"].toInt()},
		 {"allChallengeNum", rules(world)["challengeNum"]},
		 {"calculateTime", event && event->stageTimestamp.size() >= CALCULATE
							   ? event->stageTimestamp[CALCULATE - 1] + (now.isCounting ? longestFight : calculateSeconds)
							   : 0},
		 {"isChallenged", own["isChallenged"].toBool()},
		 {"begunUID", openVersus(player, BattleTypeEnum::GROUP_PK)["uid"].toWhole()},
		 {"seasonReward", own["seasonReward"].clone()}});
}

void tell(Player &player)
{
	player.push("groupPKSync", groupInfo(player));
}

Answer groupPKSignUp(Player &player, const Value &)
{
	if (!isStage(player.world(), SIGNUP))
		return Answer::refused("GROUP_NO_SIGNUP");
	Season now(player.world());
	if (!now.isIn(player.uid()))
		now.signedUp.push_back(player.uid());
	now.keep();
	tell(player);
	return Value::table({{"isRegister", true}});
}

Answer groupPKInfo(Player &player, const Value &asked)
{
	World &world = player.world();
	Season now(world);
	Value members = Value::list(), own = player.state("groupPK");
	if (auto *group = now.groupOf(player.uid()))
		for (const Member &member : *group) {
			const Lord &lord = *world.lord(member.uid);
			Value record = engine::toRecord(static_cast<const Dress &>(lord));
			for (auto [field, value] : {std::pair<const char *, Value>{"uid", lord.uid},
										{"nickname", lord.nickname},
										{"sex", lord.sex},
										{"clothesID", lord.clothesID},
										{"playerLev", lord.playerLev},
										{"score", member.score},
										{"scoreChangeTime", member.scoreChangeTime},
										{"isRobot", lord.isRobot},
										{"defenseParty", engine::toRecord(now.teamOfMember(member))}})
				record.set(field, value);
			if (const Alliance *alliance = world.alliance(lord.allianceID))
				record.set("allianceName", alliance->allianceName);
			members.push(record);
		}
	if (asked["isSeen"].toBool())
		own.set("isChallenged", {});
	return Value::table({{"members", members}, {"list", own["list"].clone()}});
}

Answer groupPKSeasonSeen(Player &player, const Value &)
{
	player.state("groupPK").set("seasonReward", {});
	return {};
}

Answer groupPKScore(Player &player, const Value &)
{
	Season now(player.world());
	Value scores = Value::list();
	if (auto *group = now.groupOf(player.uid()))
		for (const Member &member : *group)
			scores.push(
				Value::table({{"uid", member.uid}, {"score", member.score}, {"scoreChangeTime", member.scoreChangeTime}}));
	return Value::table({{"scores", scores}});
}

Answer groupPKReport(Player &player, const Value &)
{
	Value own = player.state("groupPK");
	return Value::table({{"attack", own["attack"].clone()}, {"defense", own["defense"].clone()}});
}

// --- fights

bool hasBeaten(Player &player, int64_t uid)
{
	for (const Value &fought : player.state("groupPK")["list"].items())
		if (fought["uid"] == uid && fought["isWin"].toBool())
			return true;
	return false;
}

Answer groupPKFight(Player &player, const Value &asked)
{
	World &world = player.world();
	Season now(world);
	int64_t uid = asked["uid"].toWhole();
	auto *group = now.groupOf(player.uid());
	Member *rival = group && uid != player.uid() ? Season::memberOf(*group, uid) : nullptr;
	if (!isStage(world, FIGHT))
		return Answer::refused("GROUP_NO_FIGHTS");
	if (!rival || hasBeaten(player, uid))
		return Answer::refused("WRONG_PARAMETER");
	Value own = player.state("groupPK");
	int left = own["challengeNum"].toInt();
	bool isAgain = openVersus(player, BattleTypeEnum::GROUP_PK)["uid"] == uid;
	if (!isAgain && left < 1)
		return Answer::refused("GROUP_NO_CHALLENGE");
	Value versus = now.fightRules();
	versus.set("battleType", int(BattleTypeEnum::GROUP_PK));
	versus.set("uid", uid);
	versus.set("defender", engine::toRecord(now.teamOfMember(*rival)));
	if (!isAgain)
		own.set("challengeNum", left - 1);
	Answer begun = beginVersus(player, teamOf(world, player.uid(), CUSTOMIZE, asked["index"].toInt(1)), {}, versus);
	tell(player);
	return begun;
}

void addReport(Player &player, const char *list, const Value &report)
{
	Value own = player.state("groupPK");
	Value reports = own[list] ? own[list] : Value::list();
	reports.insert(1, report.clone());
	while (reports.size() > mostReports)
		reports.remove(static_cast<int64_t>(reports.size()));
	own.set(list, reports);
}

// Both sides' score, and the report for those who have an account. Gives the attacker's gain.
void bookFight(Season &now, Member &attacker, Member &defender, bool isWin, int score)
{
	World &world = *now.world;
	int loss = isWin ? rules(world)["loserScore"].toInt() : 0;
	now.change(attacker, score);
	int change = now.change(defender, -loss);
	Value report = Value::table({{"PKTime", world.now()},
								 {"attackUID", attacker.uid},
								 {"defenseUID", defender.uid},
								 {"attackName", world.lord(attacker.uid)->nickname},
								 {"defenseName", world.lord(defender.uid)->nickname},
								 {"winnerUID", isWin ? attacker.uid : defender.uid},
								 {"attackScoreChange", score},
								 {"defenseScoreChange", change}});
	if (Player *player = world.player(attacker.uid))
		addReport(*player, "attack", report);
	if (Player *player = world.player(defender.uid)) {
		addReport(*player, "defense", report);
		player->state("groupPK").set("isChallenged", true);
		tell(*player);
	}
}

Value book(Player &player, const Value &versus, const Value &result, bool isWin)
{
	World &world = player.world();
	Season now(world);
	int64_t uid = versus["uid"].toWhole();
	constexpr int fewMoves = 10;
	int dead = static_cast<int>(result["heroDeadList"].size()), score = 0;
	int moves = result["moves"].toInt(result["totalRound"].toInt()); // of a fight that began before an update, as it is told
	const Value &points = rules(world)["victoryPoint"];
	if (isWin)
		score = points.at(1).toInt() + (dead ? 0 : points.at(2).toInt()) + (moves <= fewMoves ? points.at(3).toInt() : 0);
	auto *group = now.groupOf(player.uid());
	Member *own = group ? Season::memberOf(*group, player.uid()) : nullptr,
		   *rival = group ? Season::memberOf(*group, uid) : nullptr;
	if (own && rival && (isStage(world, FIGHT) || now.isCounting))
		bookFight(now, *own, *rival, isWin, score);
	else // the season has ended meanwhile
		score = 0;
	now.keep();
	Value state = player.state("groupPK"), list = Value::list({Value::table({{"uid", uid}, {"isWin", isWin}})});
	for (const Value &fought : state["list"].items())
		if (fought["uid"] != uid)
			list.push(fought);
	state.set("list", list);
	player.happened({.what = DeedEnum::GROUP_FOUGHT, .which = uid});
	if (isWin)
		player.happened({.what = DeedEnum::GROUP_WON, .which = uid});
	std::vector<Item> reward = costs(rules(world)[isWin ? "winReward" : "lossReward"]);
	player.give(reward);
	return Value::table({{"groupPKInfo", Value::table({{"isWin", isWin},
													   {"heroDieNum", dead},
													   {"turnNum", moves},
													   {"score", score},
													   {"resultReward", engine::toRecord(reward)},
													   {"totalScore", own ? own->score : 0}})}});
}

const VersusKind groupFights{BattleTypeEnum::GROUP_PK, book};

Answer groupPKFightEnd(Player &player, const Value &asked)
{
	Answer answer = endVersus(player, asked["btResult"]);
	tell(player);
	return answer;
}

// --- as the season goes on

// People of like power come together; generated lords who are a match for them fill the places.
void makeGroups(World &world, Season &now)
{
	std::vector<std::pair<int64_t, int64_t>> people; // power, uid
	for (int64_t uid : now.signedUp)
		if (world.player(uid))
			people.emplace_back(powerOf(strongestTeam(*world.lord(uid))), uid);
	std::sort(people.begin(), people.end());
	battle::NRand random(static_cast<uint64_t>(world.now()));
	std::vector<const Lord *> lords = world.lords();
	std::erase_if(lords, [](const Lord *lord) { return !lord->isRobot; });
	now.groups.clear();
	for (size_t i = 0; i < people.size(); i += mostPeople) {
		std::vector<Member> group;
		int64_t power = 0;
		for (size_t at = i; at < std::min(i + mostPeople, people.size()); at++) {
			power += people[at].first;
			int64_t uid = people[at].second;
			group.push_back({.uid = uid, .rankID = ladderRank(world, world.lord(uid)->trophyNum)});
		}
		power /= static_cast<int64_t>(group.size());
		while (group.size() < groupSize && !lords.empty()) {
			std::vector<const Lord *> matches = matchesFor(lords, power);
			while (group.size() < groupSize && !matches.empty()) {
				auto at = matches.begin() + random.RandomInt(0, static_cast<int>(matches.size()) - 1);
				Team team = teamAgainst(**at, power, random);
				bool isOwn = team.heroInfos == strongestTeam(**at).heroInfos; // and grows with him
				group.push_back({.uid = (*at)->uid, .team = isOwn ? std::nullopt : std::optional(team)});
				std::erase(lords, *at);
				matches.erase(at);
			}
		}
		now.groups.push_back(group);
	}
}

// Given at once, and told when he opens the season's screen next.
void giveReward(Player &player, const std::vector<Item> &reward)
{
	player.give(reward);
	write(player, {.mailType = seasonLetter, .reward = reward, .isTaken = true});
	Value own = player.state("groupPK");
	auto all = engine::fromRecord<std::vector<Item>>(own["seasonReward"]);
	addTo(all, reward);
	own.set("seasonReward", engine::toRecord(all));
}

// What the places in the groups have brought. A fight that is still open is lost before.
void payGroups(World &world)
{
	if (!Season(world).isCounting)
		return;
	for (const auto &person : world.people())
		loseAllVersus(*person, BattleTypeEnum::GROUP_PK);
	Season now(world);
	now.isCounting = false;
	for (auto &group : now.groups) {
		auto order = [&world](const Member &one) { // as the client lists them
			return std::tuple(-one.score, one.scoreChangeTime, world.lord(one.uid)->isRobot, -one.uid);
		};
		std::sort(group.begin(), group.end(), [&](auto &a, auto &b) { return order(a) < order(b); });
		int place = 0;
		for (const Member &member : group) {
			place++;
			Player *player = world.player(member.uid);
			if (!player)
				continue;
			int rankID = rankOf(world, player->lord(), &member);
			for (auto [id, row] : world.table("group_pk_rank").entries())
				if (row["rankID"] == rankID && place >= row["rankRange"].at(1).toInt() && place <= row["rankRange"].at(2).toInt())
					giveReward(*player, costs(row["rankRewardWeekly"]));
		}
	}
	now.keep();
	for (const auto &person : world.people())
		tell(*person);
}

void stageBegan(World &world, Activity &event)
{
	if (event.activityType != ActivityTypeEnum::GROUP_PK)
		return;
	Season now(world);
	if (event.stageCurrent == SIGNUP || event.round != now.round) {
		const Value &fields = rules(world)["fieldSkillTable"];
		now.round = event.round;
		now.fieldID = fields.at(1 + event.round % static_cast<int64_t>(std::max<size_t>(fields.size(), 1))).toInt();
		now.signedUp.clear();
		now.groups.clear();
	}
	if (event.stageCurrent == PREPARE)
		makeGroups(world, now);
	if (event.stageCurrent == CALCULATE)
		now.isCounting = true;
	now.keep();
	for (const auto &person : world.people()) {
		if (event.stageCurrent == PREPARE || event.stageCurrent == FIGHT)
			person->state("groupPK").set("challengeNum", rules(world)["challengeNum"]);
		if (event.stageCurrent == SIGNUP)
			for (const char *ofLast : {"list", "attack", "defense", "isChallenged"})
				person->state("groupPK").set(ofLast, {});
		tell(*person);
	}
	auto isFighting = [](const auto &person) { return bool(openVersus(*person, BattleTypeEnum::GROUP_PK)); };
	if (event.stageCurrent == CALCULATE && std::ranges::any_of(world.people(), isFighting))
		world.later(longestFight, [&world] { payGroups(world); });
	else if (event.stageCurrent >= CALCULATE) // at the latest a day later, if the server stood still meanwhile
		payGroups(world);
}

// While the server was down nobody waited for the fights that were still open.
void load(Player &player)
{
	World &world = player.world();
	if (const Activity *event = season(world); event && event->stageCurrent == CALCULATE && Season(world).isCounting) {
		int64_t left = event->stageTimestamp[CALCULATE - 1] + longestFight - world.now();
		world.later(std::max<int64_t>(1, left), [&world] { payGroups(world); }); // never while he is let in
	}
	tell(player);
}

void newDay(Player &player)
{
	player.state("groupPK").set("challengeNum", rules(player.world())["challengeNum"]);
	tell(player);
}

bool hasLostTo(const Player &player, int64_t uid) // as he was attacked, in this season
{
	for (const Value &report : player.state("groupPK")["defense"].items())
		if (report["winnerUID"] == uid)
			return true;
	return false;
}

// In a season that began before lords kept whom they had beaten, his score tells how many they were, and people's reports who.
void recallBeaten(World &world, const std::vector<Member> &group, Member &own)
{
	const Value &points = rules(world)["victoryPoint"];
	int most = points.at(1).toInt() + points.at(2).toInt();
	auto victories = static_cast<size_t>((own.score + most - 1) / std::max(most, 1));
	for (bool isPerson : {true, false})
		for (const Member &one : group)
			if (const Player *person = world.player(one.uid); one.uid != own.uid && bool(person) == isPerson)
				if (person ? hasLostTo(*person, own.uid) : own.beaten.size() < victories)
					own.beaten.push_back(one.uid);
}

void challengeSomebody(World &world, const Lord &lord, battle::NRand &random)
{
	constexpr int winning = 5500, unharmed = 5000; // of 10000: among themselves, and without a fallen hero
	Season now(world);
	auto *group = now.groupOf(lord.uid);
	if (!group)
		return;
	Member &own = *Season::memberOf(*group, lord.uid);
	if (own.beaten.empty())
		recallBeaten(world, *group, own);
	std::vector<Member *> left; // each may beat every other once
	for (Member &one : *group)
		if (&one != &own && !std::ranges::count(own.beaten, one.uid))
			left.push_back(&one);
	if (left.empty())
		return;
	Member &rival = *left[static_cast<size_t>(random.RandomInt(1, static_cast<int>(left.size()))) - 1];
	bool isWin = world.player(rival.uid)
					 ? beats(now.teamOfMember(own), now.teamOfMember(rival), now.fightRules(), random.RandomInt(1, 1'000'000))
					 : random.chance(winning);
	const Value &points = rules(world)["victoryPoint"];
	if (isWin)
		own.beaten.push_back(rival.uid);
	bookFight(now, own, rival, isWin, isWin ? points.at(1).toInt() + (random.chance(unharmed) ? points.at(2).toInt() : 0) : 0);
	now.keep();
}

void lordActs(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int fightsADay = 3; // people have five
	for (int i = 0; i < fightsADay && isStage(world, FIGHT); i++)
		challengeSomebody(world, lord, random);
}

const Register groupPK{{.name = "groupPK",
						.requests = {{"groupPKSignUp", groupPKSignUp},
									 {"groupPKInfo", groupPKInfo},
									 {"groupPKSeasonSeen", groupPKSeasonSeen},
									 {"groupPKScore", groupPKScore},
									 {"groupPKReport", groupPKReport},
									 {"groupPKFight", groupPKFight},
									 {"groupPKFightEnd", groupPKFightEnd}},
						.load = load,
						.playerNewDay = newDay,
						.stageBegan = stageBegan,
						.lordActs = lordActs}};

} // namespace

} // namespace server
