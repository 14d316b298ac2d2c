/*
 * Keeps requests for team advice and the teams suggested for them. Requests come from
 * teamAssistAdd() or, for generated lords, from act(), and lie in the world's entries under the
 * number that assistNumber() makes of their ID. Suggestions come from players through
 * teamAssistInfoAdd() and from generated lords through thinkAbout() and suggest(); both ways pass
 * left() and soundTeam() before add() stores them. find() hands out a copy, so a change to a
 * request lasts only once keep() has written it.
 */
#include "server/teamAssist.h"

#include "battle/NRand.h"
#include "engine/files/Json.h"
#include "server/Feature.h"
#include "server/alliance.h"
#include "server/bag.h"
#include "server/chat.h"

#include <algorithm>
#include <limits>
#include <set>

// Help with teams. A lord asks in a conversation, by a card that his client posts; others put a team together out of his own
// heroes. Requests and teams are the world's; they go with the week.
namespace server {

namespace {

constexpr int places = 5, itemPlaces = 4, withoutItems = 3; // a kind of team
constexpr int annexed = 4;                                  // a kind of troop that only makes others stronger
constexpr int64_t kept = 7 * World::secondsOfDay;
constexpr size_t mostSuggestions = 30;    // for one request
constexpr int64_t ofOne = 10'000'000'000; // requests of one lord, more than he ever makes

const Value &rules(const World &world)
{
	return world.table("teamassist_config")[1];
}

struct Suggestion {
	Value party;
	std::string userName;
	int64_t helpUID = 0, ts = 0;
	bool isUsed = false;
	FIELDS(party, userName, helpUID, ts, isUsed)
};
// assistID is the asker's uid, an underscore and a number. star is the highest rarity wanted and
// faction the elements allowed; an askedUid of 0 leaves the request open to anybody.
struct Request {
	std::string assistID;
	int64_t uid = 0, ts = 0;
	int64_t askedUid = 0; // who alone has been asked
	int teamType = 1, star = 5;
	std::vector<int> faction;
	std::string desc;
	std::vector<Suggestion> suggestions;
	FIELDS(assistID, uid, ts, askedUid, teamType, star, faction, desc, suggestions)
};

// Old records stay until forgetOld() runs for a new day, so whoever reads requests has to ask this
// as well.
bool isOld(const World &world, const Value &request)
{
	return world.now() - request["ts"].toWhole() >= kept;
}

std::optional<Request> find(const World &world, const Value &assistID)
{
	const auto &all = world.entries(assistRequests);
	auto found = all.find(assistNumber(assistID.toText()));
	// Different texts can give the same number: "42_1" and "42_10000000001" both give
	// 420000000001. So the ID itself is compared, too.
	if (found == all.end() || found->second["assistID"] != assistID || isOld(world, found->second))
		return {};
	return engine::fromRecord<Request>(found->second);
}

void keep(World &world, const Request &request)
{
	world.put(assistRequests, assistNumber(request.assistID), engine::toRecord(request));
}

// What clients see of a request: how many teams there are, but not the teams, which
// teamAssistTeamInfo() gives to the asker alone.
Value recordOf(const Request &request)
{
	Value record = engine::toRecord(request);
	record.remove("suggestions");
	record.remove("uid");
	record.remove("askedUid");
	record.set("replyNum", request.suggestions.size());
	return record;
}

Value requestsOf(const World &world, int64_t uid)
{
	Value list = Value::list();
	const auto &all = world.entries(assistRequests);
	// The keys of one lord lie next to each other: for uid 42 from 420000000000 up to, but not
	// including, 430000000000. So his requests are found without going through everybody's.
	for (auto one = all.lower_bound(uid * ofOne); one != all.end() && one->first < (uid + 1) * ofOne; ++one)
		if (!isOld(world, one->second))
			list.push(recordOf(engine::fromRecord<Request>(one->second)));
	return list;
}

// Nobody may answer his own request, and a full one takes no more from anyone. Otherwise, with an
// editLimit of 3 and one team given, 2 are left. The result stays at 0 or above even if the limit
// has been lowered since.
int left(const World &world, const Request &request, int64_t helper) // how many teams he may still suggest
{
	auto given =
		std::count_if(request.suggestions.begin(), request.suggestions.end(), [&](auto &one) { return one.helpUID == helper; });
	return helper == request.uid || request.suggestions.size() >= mostSuggestions
			   ? 0
			   : std::max(0, rules(world)["editLimit"].toInt() - static_cast<int>(given));
}

// --- what may stand in a team

bool isAsked(World &world, const Request &request, const Hero &hero)
{
	const Value &row = world.table("hero_template")[hero.heroID];
	return row["rarity"].toInt() <= request.star &&
		   std::find(request.faction.begin(), request.faction.end(), row["faction"].toInt()) != request.faction.end();
}

// The team as it is kept: the asking lord's heroes as they are, each thing once. Nothing: it isn't one that he could use.
std::optional<Value> soundTeam(World &world, const Request &request, const Value &team)
{
	Lord *lord = world.lord(request.uid);
	std::set<int> taken[3]; // heroes', troops' and items' places
	std::set<int64_t> ids;
	std::map<int, int> elements;
	// Takes the place and the id when it succeeds, so ask it only once for each entry; a second
	// entry with the same place or id fails.
	auto isFree = [&](int kind, const Value &entry, int count, int64_t id) {
		int at = entry["posID"].toInt();
		return at >= 1 && at <= count && taken[kind].insert(at).second && ids.insert(id).second;
	};
	Value heroes = Value::list(), troops = Value::list(), items = Value::list();
	for (const Value &entry : team["heroInfos"].items()) {
		const Hero *hero = lord ? lord->hero(entry["heroID"].toInt()) : nullptr;
		if (!hero || !isFree(0, entry, places, hero->heroID) || !isAsked(world, request, *hero))
			return {};
		// Remembered for the troops below, each of which must have the element of the hero at its
		// place. So the heroes have to come first.
		elements[entry["posID"].toInt()] = world.table("hero_template")[hero->heroID]["faction"].toInt();
		// The level is that of the lord's own hero, whatever the sent team says.
		heroes.push(Value::table({{"posID", entry["posID"]}, {"heroID", hero->heroID}, {"level", hero->level}, {"infoType", 2}}));
	}
	for (const Value &entry : team["troopInfos"].items()) {
		const Value &row = world.table("guard_base")[entry["troopUID"]];
		if (!row || row["attributeType"] == annexed || !isFree(1, entry, places, row["index"].toWhole()) ||
			row["camp"] != elements[entry["posID"].toInt()])
			return {};
		troops.push(Value::table({{"posID", entry["posID"]}, {"troopUID", row["index"]}}));
	}
	for (const Value &entry : team["itemInfos"].items()) {
		if (request.teamType == withoutItems || !isBattleItem(world, entry["itemID"].toWhole()) ||
			!isFree(2, entry, itemPlaces, entry["itemID"].toWhole()))
			return {};
		items.push(Value::table(
			{{"posID", entry["posID"]}, {"itemID", entry["itemID"]}, {"count", std::clamp(entry["count"].toInt(), 0, 99)}}));
	}
	if (heroes.empty())
		return {};
	return Value::table({{"index", 1}, {"heroInfos", heroes}, {"troopInfos", troops}, {"itemInfos", items}});
}

// Takes the request as a copy: the caller's own doesn't show the new suggestion afterwards. If the
// asker is a player, he gets his whole list anew, with the changed replyNum.
void add(World &world, Request request, const Lord &helper, const Value &party)
{
	request.suggestions.push_back({.party = party, .userName = helper.nickname, .helpUID = helper.uid, .ts = world.now()});
	keep(world, request);
	if (Player *asking = world.player(request.uid))
		asking->push("teamAssistUpdate", Value::table({{"list", requestsOf(world, request.uid)}}));
}

// --- generated lords

// The strongest who may go, with the guards of their elements. Whoever comes second has another idea.
Value teamFor(World &world, const Request &request)
{
	// The asking lord must exist here; thinkAbout() looks for him before it comes to this.
	std::vector<Hero> heroes = world.lord(request.uid)->heroInfos;
	std::erase_if(heroes, [&](const Hero &hero) { return !isAsked(world, request, hero); });
	std::stable_sort(heroes.begin(), heroes.end(), [](auto &a, auto &b) { return a.combat() > b.combat(); });
	// With more than five to choose from, a later team gets the sixth in place of the fifth: ranks
	// 1, 2, 3, 4 and 6.
	if (heroes.size() > places && !request.suggestions.empty())
		std::swap(heroes[places - 1], heroes[places]);
	Value members = Value::list(), troops = Value::list();
	std::set<int64_t> used;
	for (int at = 1; at <= places && at <= static_cast<int>(heroes.size()); at++) {
		const Hero &hero = heroes[static_cast<size_t>(at) - 1];
		members.push(Value::table({{"posID", at}, {"heroID", hero.heroID}}));
		// Each hero gets the first guard of his element that has an attributeRare and isn't used
		// yet. The insertion stands last in the condition, so that only a guard that fits is
		// marked as used.
		for (auto [id, row] : world.table("guard_base").entries())
			if (row["camp"] == world.table("hero_template")[hero.heroID]["faction"] && row["attributeRare"].toInt() &&
				used.insert(row["index"].toWhole()).second) {
				troops.push(Value::table({{"posID", at}, {"troopUID", row["index"]}}));
				break;
			}
	}
	return Value::table({{"heroInfos", members}, {"troopInfos", troops}});
}

void suggest(World &world, const std::string &assistID, const Lord &helper)
{
	auto request = find(world, assistID);
	if (!request || !left(world, *request, helper.uid))
		return;
	if (auto party = soundTeam(world, *request, teamFor(world, *request)))
		add(world, *request, helper, *party);
}

// A generated lord whom somebody has helped says so to his alliance.
void thank(World &world, int64_t uid)
{
	constexpr int64_t reading = 12;
	const Value &lines = rules(world)["answers"];
	const Lord *lord = world.lord(uid);
	if (!lord || !lord->isRobot || !lord->allianceID || lines.empty())
		return;
	std::string line = lines.at(1 + world.now() % static_cast<int64_t>(lines.size())).toText();
	world.later(reading, [&world, uid, line] {
		// Looked up anew, as he may have left his alliance in the meantime.
		if (const Lord *thanking = world.lord(uid); thanking && thanking->allianceID)
			say(world, allianceChannel(thanking->allianceID), uid, line);
	});
}

// Who thinks about a request: whoever alone was asked; else lords of the same alliance, else anybody, who hasn't answered it yet.
int64_t somebody(World &world, const Lord &asking, const Request &request, int number)
{
	auto isHelping = [&](int64_t uid) {
		return std::ranges::any_of(request.suggestions, [&](const Suggestion &one) { return one.helpUID == uid; });
	};
	std::vector<int64_t> here;
	// The second round, without regard to alliances, comes only if the first has found nobody. Who
	// is away or has answered already is left out of both.
	for (bool isAllied : {true, false}) {
		for (const Lord *lord : world.lords())
			if (lord->isRobot && lord->awayUntil <= world.now() && !isHelping(lord->uid) &&
				(!request.askedUid || lord->uid == request.askedUid) &&
				(!isAllied || (asking.allianceID && lord->allianceID == asking.allianceID)))
				here.push_back(lord->uid);
		if (!here.empty())
			break;
	}
	return here.empty() ? 0 : here[static_cast<size_t>(number) % here.size()];
}

// Two of them have an idea after a while.
void thinkAbout(World &world, const Request &request)
{
	constexpr int ideas = 2;
	int number = static_cast<int>(assistNumber(request.assistID) % ofOne);
	// The request's number and the delay choose the helper, so that requests don't all go to the
	// same lord: request 3 gives 3 * 7 + 25 = 46 and then 3 * 7 + 70 = 91, and of ten candidates
	// 46 takes the one at index 6.
	for (int thinking : {25, 70})
		world.later(thinking, [&world, id = request.assistID, uid = request.uid, which = number * 7 + thinking] {
			// Only IDs are kept while waiting; the lord, the request and its suggestions are
			// looked up when the time has come, as they may have changed.
			const Lord *asking = world.lord(uid);
			auto open = find(world, id);
			auto isLords = [&](const Suggestion &one) { return world.lord(one.helpUID) && world.lord(one.helpUID)->isRobot; };
			// Only generated lords' teams count here, so players' answers don't keep them silent,
			// and load() can start the thinking again without more than two ideas coming of it.
			if (!asking || !open || std::ranges::count_if(open->suggestions, isLords) >= ideas)
				return;
			if (const Lord *helper = world.lord(somebody(world, *asking, *open, which)))
				suggest(world, id, *helper);
		});
}

// --- requests

Answer teamAssistAdd(Player &player, const Value &asked)
{
	World &world = player.world();
	Request request{.uid = player.uid(),
					.ts = player.now(),
					.askedUid = asked["askedUid"].toWhole(),
					.teamType = asked["teamType"].toInt(),
					.star = asked["star"].toInt()};
	// The set drops duplicates and sorts, so [3, 1, 3] becomes 1, 3, and its first and last
	// element are enough to check the range of all.
	std::set<int> elements;
	for (const Value &element : asked["faction"].items())
		elements.insert(element.toInt());
	request.faction.assign(elements.begin(), elements.end());
	auto desc = typedText(asked["desc"], 0, static_cast<size_t>(rules(world)["messageLimit"].toInt()));
	if (!world.table("teamassist_type")[request.teamType] || request.star < 1 || request.star > 5 || elements.empty() ||
		*elements.begin() < 1 || *elements.rbegin() > 5 || !desc)
		return Answer::refused("WRONG_PARAMETER");
	request.desc = *desc;
	Value own = player.state("teamAssist");
	if (own["day"] != world.today()) {
		own.set("day", world.today());
		own.set("today", 0);
	}
	if (own["today"].toInt() >= rules(world)["requestLimit"].toInt())
		return Answer::refused("TEAMASSIST_TODAY");
	own.set("today", own["today"].toInt() + 1);
	// Unlike "today", "last" isn't set back on a new day, so that no ID comes twice. Both are
	// raised only after the checks, so a refused request uses up nothing.
	int number = own["last"].toInt() + 1;
	own.set("last", number);
	request.assistID = std::to_string(player.uid()) + "_" + std::to_string(number);
	keep(world, request);
	thinkAbout(world, request);
	return Value::table({{"request", recordOf(request)}});
}

Answer teamAssistInfoAdd(Player &player, const Value &asked)
{
	World &world = player.world();
	auto request = find(world, asked["assistID"]);
	bool isForOthers = request && request->askedUid && request->askedUid != player.uid();
	if (!request || isForOthers || player.now() - request->ts >= rules(world)["assistLimitTime"].toWhole())
		return Answer::refused("TEAMASSIST_GONE");
	if (!left(world, *request, player.uid()))
		return Answer::refused("TEAMASSIST_ENOUGH");
	auto party = soundTeam(world, *request, asked["heroTeam"]);
	if (!party)
		return Answer::refused("TEAMASSIST_TEAM");
	add(world, *request, player.lord(), *party);
	thank(world, request->uid);
	player.happened({.what = DeedEnum::HELP_GIVEN, .which = request->uid});
	// Read again, because add() has changed only its own copy; the one at hand would give one too
	// many.
	return Value::table({{"editNum", left(world, *find(world, request->assistID), player.uid())}});
}

Answer teamAssistEditNum(Player &player, const Value &asked)
{
	auto request = find(player.world(), asked["assistID"]);
	return request ? Value::table({{"editNum", left(player.world(), *request, player.uid())}})
				   : Answer::refused("TEAMASSIST_GONE");
}

Answer teamAssistTeamInfo(Player &player, const Value &asked)
{
	auto request = find(player.world(), asked["assistID"]);
	if (!request || request->uid != player.uid())
		return Answer::refused("TEAMASSIST_GONE");
	Value list = Value::list();
	for (const Suggestion &one : request->suggestions) {
		Value record = engine::toRecord(one);
		record.remove("isUsed");
		list.push(record);
	}
	return Value::table({{"list", list}});
}

// Whose team is used gets a little thanks, once a request, into however many parties it is taken over.
Answer teamAssistUsed(Player &player, const Value &asked)
{
	World &world = player.world();
	auto request = find(world, asked["assistID"]);
	if (!request || request->uid != player.uid())
		return Answer::refused("TEAMASSIST_GONE");
	for (Suggestion &one : request->suggestions) {
		if (one.helpUID != asked["helpUID"])
			continue;
		Player *helper = world.player(one.helpUID);
		// The mark is set even if the helper is no player and gets nothing. Only his first team in
		// the request is looked at, so several teams of one helper bring him one thanks.
		if (!std::exchange(one.isUsed, true) && helper) {
			helper->give(costs(rules(world)["thanks"]));
			const Value &lines = rules(world)["thankLines"], &line = lines[helper->lord().language];
			sayTo(world, player.uid(), helper->uid(), (line ? line : lines["en"]).toText());
		}
		break;
	}
	keep(world, *request);
	return {};
}

void load(Player &player)
{
	World &world = player.world();
	player.push("teamAssistSync", Value::table({{"list", requestsOf(world, player.uid())}}));
	for (const Value &own : requestsOf(world, player.uid()).items()) // the server may have ended before anybody had an idea
		if (player.now() - own["ts"].toWhole() < rules(world)["recommendLimitTime"].toWhole())
			thinkAbout(world, *find(world, own["assistID"]));
}

void forgetOld(World &world)
{
	for (auto &[number, request] : World::Entries(world.entries(assistRequests)))
		if (isOld(world, request))
			world.put(assistRequests, number, {});
}

// Now and then somebody of a player's alliance would like to have his advice.
void act(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int asking = 500; // of 10000, a day
	const Alliance *alliance = world.alliance(lord.allianceID);
	const Value &lines = rules(world)["asks"], &types = rules(world)["environment"];
	// Chance is asked last, so only lords who could ask draw a random number; 500 of 10000 makes
	// it one day in twenty on average.
	if (!alliance || peopleOf(world, *alliance).empty() || lines.empty() || lord.awayUntil > world.now() ||
		!random.chance(asking))
		return;
	// The time takes the place of the counter that players have in their state. With star left at
	// 5 and all five elements, heroes up to rarity 5 may be suggested. thinkAbout() isn't called,
	// so the answers are left to players.
	Request request{.assistID = std::to_string(lord.uid) + "_" + std::to_string(world.now()),
					.uid = lord.uid,
					.ts = world.now(),
					.teamType = types.at(random.RandomInt(1, static_cast<int>(types.size()))).toInt(),
					.faction = {1, 2, 3, 4, 5},
					.desc = lines.at(random.RandomInt(1, static_cast<int>(lines.size()))).toText()};
	keep(world, request);
	std::string channel = allianceChannel(alliance->aid);
	Value card = recordOf(request);
	for (auto &[field, value] : std::vector<std::pair<const char *, Value>>{{"playerID", lord.uid},
																			{"player_name", lord.nickname},
																			{"teamassist_type", request.teamType},
																			{"display_content", request.desc},
																			{"conversationType", 3},
																			{"targetId", channel},
																			{"create_time", world.now()},
																			{"bizType", "201"}})
		card.set(field, value);
	say(world, channel, lord.uid,
		engine::Json::encode(Value::table({{"bizType", "201"},
										   {"bizTitle", "930051"},
										   {"mainTitle", "930050"},
										   {"buttonText", "930053"},
										   {"displayContent", request.desc},
										   {"isText", true}, // its id, that is
										   {"bizInfo", card},
										   {"clickArgs", card},
										   {"status", 0},
										   {"stateful", true}})),
		true);
}

const Register teamAssist{{.name = "teamAssist",
						   .requests = {{"teamAssistAdd", teamAssistAdd},
										{"teamAssistInfoAdd", teamAssistInfoAdd},
										{"teamAssistEditNum", teamAssistEditNum},
										{"teamAssistTeamInfo", teamAssistTeamInfo},
										{"teamAssistUsed", teamAssistUsed}},
						   .load = load,
						   .newDay = forgetOld,
						   .lordActs = act}};

} // namespace

int64_t assistNumber(const std::string &assistID)
{
	// Without an underscore the whole text is the uid and the count is empty; the second min()
	// keeps substr() from starting behind the end, which would throw.
	size_t middle = std::min(assistID.find('_'), assistID.size());
	std::string count = assistID.substr(std::min(middle + 1, assistID.size()));
	// One less than the highest that fits, so that adding the count can't overflow: 922337202
	// times ofOne leaves room for more than a whole ofOne.
	constexpr int64_t highestUid = std::numeric_limits<int64_t>::max() / ofOne - 1; // clients may send anything
	int64_t uid = std::clamp<int64_t>(Value(assistID.substr(0, middle)).toWhole(), 0, highestUid);
	// "42_7" becomes 42 * 10000000000 + 7 = 420000000007. The remainder keeps a long count from
	// running into the next lord's numbers.
	return uid * ofOne + Value(count).toWhole() % ofOne;
}

} // namespace server
