/*
 * Lets a player visit areas of the city and turns each visit into goods, favor, prisoners,
 * prosperity and wanted people. A request opens a Visits object, which loads "visitSync" and
 * catches up on stamina, works on it, and calls keep() to save and tell the result; whatever is
 * refused before keep() leaves "visitSync" as it was. The list of wanted people and the counter
 * behind the random seeds live in the separate state "visit" and are written at once. Loading a
 * player and the turn of the week go through the same object, while visitPower() reads the saved
 * areas directly.
 */
#include "server/visit.h"

#include "battle/NRand.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/VisitEnum.h"
#include "server/attributes.h"
#include "server/beauty.h"
#include "server/campaign.h"
#include "server/council.h"
#include "server/kingdom.h"
#include "server/leftRewards.h"
#include "server/prison.h"
#include "server/vip.h"

#include <algorithm>
#include <set>

// Visits to the city's areas: who is met there, what they give, and how the areas prosper by it.
namespace server {

namespace {

constexpr int everywhere = 0, assigned = 2; // an area of a request; its VisitType
constexpr int partnerEvent = 1;             // an eventType
constexpr int house = 36;                   // of the systems: visits
constexpr int64_t orderItem = 226010010;    // restores a point of stamina each

struct Area {
	int areaID = 0, level = 1;
	int64_t exp = 0; // since this level began
	FIELDS(areaID, level, exp)
};
// id is a running number for this one appearance, tid the row in "visit_wanted", and time the
// moment when he turned up.
struct Wanted {
	int64_t id = 0, tid = 0, time = 0;
	FIELDS(id, tid, time)
};
// Fines that imprison() returned during the visits, and the prisoners they were for.
struct Special {
	std::vector<Item> judgment;
	std::vector<int64_t> judged;
	FIELDS(judgment, judged)
};
// level is the one just reached; addPartners are those who can be met from it on.
struct LevelUp {
	int areaID = 0, level = 0;
	std::vector<int64_t> addPartners;
	FIELDS(areaID, level, addPartners)
};

// What one or several visits to an area have brought.
struct Reward {
	int areaID = 0;
	std::vector<Item> resources, extraResources; // extra: what a miracle has added
	int64_t addExp = 0;
	std::vector<int64_t> marryPartnerList;
	std::vector<Intimacy> haremIntimateList;
	std::vector<Favor> favorList;
	FIELDS(areaID, resources, extraResources, addExp, marryPartnerList, haremIntimateList, favorList)

	void add(const Meeting &meeting)
	{
		if (meeting.favor) {
			// One entry for each partner: the gains add up, while curFavor is the latest standing.
			// Gains of 5 and 3 are told as 8.
			auto same = std::ranges::find(favorList, meeting.favor->partnerID, &Favor::partnerID);
			if (same == favorList.end())
				favorList.push_back(*meeting.favor);
			else
				same->addFavor += meeting.favor->addFavor, same->curFavor = meeting.favor->curFavor;
			if (meeting.isMarried)
				marryPartnerList.push_back(meeting.favor->partnerID);
		}
		if (meeting.intimacy) {
			const Intimacy &now = *meeting.intimacy;
			auto same = std::ranges::find(haremIntimateList, now.partnerID, &Intimacy::partnerID);
			if (same == haremIntimateList.end()) {
				haremIntimateList.push_back(now);
				return;
			}
			// As with favor, the gain is summed, but experience and level are taken from the
			// latest meeting.
			same->addIntimate += now.addIntimate;
			same->intimateExp = now.intimateExp;
			same->intimateNowLv = now.intimateNowLv;
			for (const Item &thing : now.relationshipReward)
				addTo(same->relationshipReward, {thing});
		}
	}
};

// What "visitSync" tells, opened for one answer, with the rules of visiting. keep() writes it back and tells it.
class Visits {
public:
	// stamina may lie above most(). nextStaEndTime is when the next point comes back, and 0 while
	// none is due.
	int64_t stamina = 0, nextStaEndTime = 0, visitPoint = 0;
	std::vector<int> boxIDs; // opened this week
	std::vector<Area> areas;
	bool wantedUnlock = false;
	int64_t lastWanted = 0;  // the latest whom a visit has turned up
	int64_t wantedUntil = 0; // then the last of them has run away
	// These names are the keys in the saved state and in what the client is told, so a renamed
	// field loses its stored value. The members below are left out and last for one answer.
	FIELDS(stamina, nextStaEndTime, visitPoint, boxIDs, areas, wantedUnlock, lastWanted, wantedUntil)

	// Of all visits of one answer.
	std::vector<LevelUp> levelUps;
	Special special;
	// The highest type among this answer's miracles, and how many there were.
	int miracleType = 0, miracleCount = 0;

	explicit Visits(Player &of) : player(of), rules(of.world().table("visit_config")[1]), luck(nextSeed(of))
	{
		eachField(*this,
				  [state = of.state("visitSync")](const char *name, auto &field) { engine::readRecord(state[name], field); });
		// Areas without a saved record, as for a new player or after the table has grown, start at
		// level 1. This also lets area() find each area of the table.
		for (auto [id, row] : of.world().table("visit_area").entries())
			if (std::ranges::find(areas, id.toInt(), &Area::areaID) == areas.end())
				areas.push_back({.areaID = id.toInt()});
		// Comes last, as it needs both the loaded stamina and the rules.
		recover();
	}
	void keep() const
	{
		Value state = player.state("visitSync"), now = Value::table();
		eachField(*this, [&](const char *name, auto &field) { now.set(name, engine::toRecord(field)); });
		for (auto [name, value] : now.entries())
			state.set(name, value);
		// A copy is sent, because the values in it are now shared with the saved state.
		player.push("visitChange", now.clone());
		// visitPower() counts levels from the saved state, so this has to follow the writing
		// above.
		if (!levelUps.empty())
			tellPower(player);
	}

	// The area must be known: there is no check for one that isn't found.
	Area &area(int areaID) { return *std::ranges::find(areas, areaID, &Area::areaID); }
	bool isOpen(int areaID) const { return areMet(player.world().table("visit_area")[areaID]["unlock"]); }
	std::vector<int> openAreas() const
	{
		std::vector<int> open;
		for (const Area &one : areas)
			if (isOpen(one.areaID))
				open.push_back(one.areaID);
		return open;
	}
	// Needs at least one open area, since it draws from 1 to their number.
	int anyArea()
	{
		std::vector<int> open = openAreas();
		return open[size_t(luck.RandomInt(1, int(open.size()))) - 1];
	}
	bool spend(int64_t points)
	{
		if (stamina < points)
			return false;
		bool wasFull = stamina >= most();
		stamina -= points;
		// The clock starts only on the way from full to not full; otherwise the point already
		// under way would be put off. With a maximum of 100 and a price of 10, going from 100 to
		// 90 starts it, and from 90 to 80 leaves it alone.
		if (wasFull && stamina < most())
			nextStaEndTime = player.now() + rules["recoveryTime"].toWhole();
		return true;
	}
	int64_t price() const { return rules["expend"].toWhole(); }
	int64_t most() const { return rules["staminaMax"].toWhole(); }

	// Whoever can be met in the area now; all of them are equally likely.
	int64_t anyEvent(int areaID)
	{
		std::vector<int64_t> possible;
		for (auto [id, row] : player.world().table("visit_event").entries())
			if (row["areaID"] == areaID && areMet(player.world().table("visit_character")[row["showID"]]["unlock"]))
				possible.push_back(id.toWhole());
		// 0 stands for nobody.
		return possible.empty() ? 0 : possible[size_t(luck.RandomInt(1, int(possible.size()))) - 1];
	}

	// Gives the things of one event at once and adds them to reward for the answer. The area's
	// level before this visit counts for the goods, since prosperity is added only afterwards.
	void visit(int64_t eventID, Reward &reward)
	{
		const Value &event = player.world().table("visit_event")[eventID];
		std::vector<Item> things = costs(event["reward"]);
		if (std::vector<Item> one = costs(event["oneOf"]); !one.empty())
			things.push_back(one[size_t(luck.RandomInt(1, int(one.size()))) - 1]);
		for (Item &thing : things) // a tenth more for each level of the area, and what the heroes add who look after the city
			if (thing.type == ResourceTypeEnum::GOLD || thing.type == ResourceTypeEnum::FOOD)
				thing.count = thing.count * (9 + area(reward.areaID).level) * (100 + houseShare(player, house)) / 1000;
		int worth = miracle(); // in hundredths of what it would have been
		for (const Item &thing : things) {
			addTo(reward.resources, {thing});
			player.give({thing});
			// With a worth of 150, 200 of a thing bring 100 more. A single piece brings half a
			// one, which rounds down to nothing and is left out.
			if (int64_t more = thing.count * (worth - 100) / 100; more > 0) {
				addTo(reward.extraResources, {{thing.type, thing.id, more}});
				player.give({{thing.type, thing.id, more}});
			}
		}
		const Value &met = player.world().table("visit_character")[event["showID"]];
		if (event["eventType"] == partnerEvent)
			reward.add(meetPartner(player, met["partnerID"].toWhole(), event["favor"].toWhole()));
		if (int64_t caught = event["prisonerID"].toWhole(); caught && luck.chance(event["caught"].toInt())) {
			// He is listed like a thing won, but goes in through imprison() and not through
			// give().
			addTo(reward.resources, {{ResourceTypeEnum::PRISONER, caught, 1}});
			if (std::vector<Item> fine = imprison(player, caught); !fine.empty()) {
				addTo(special.judgment, fine);
				special.judged.push_back(caught);
			}
		}
		int64_t prosperity = event["expPoint"].toWhole();
		reward.addExp += prosperity;
		prosper(area(reward.areaID), prosperity);
		visitPoint++;
		// Has to follow imprison(), so that somebody caught just now no longer counts as wanted.
		seekWanted();
		player.happened({.what = DeedEnum::VISIT_MADE, .which = reward.areaID});
	}

	Value state() const { return player.state("visit"); } // beside what the client is told
	// Filters what it reads without writing it back; the stored list is tidied when seekWanted()
	// or visitCapture() saves it. Somebody is gone at the very moment his time ends.
	std::vector<Wanted> wanted() const                    // those whose time isn't over, and who don't sit in the prison
	{
		std::vector<Wanted> all;
		engine::readRecord(state()["wanted"], all);
		std::erase_if(all, [&](const Wanted &one) {
			const Value &row = player.world().table("visit_wanted")[one.tid];
			return endOf(one) <= player.now() || isInPrison(player, row["prisionID"].toWhole());
		});
		return all;
	}
	int64_t endOf(const Wanted &one) const { return one.time + player.world().table("visit_wanted")[one.tid]["time"].toWhole(); }

	// Adds the points and climbs as many levels as they pay for. At level 1 with 80, 150 more make
	// 230; if level 2 needs 100 and level 3 needs 120, the area reaches level 3 with 10 left, and
	// two level-ups are told.
	void prosper(Area &area, int64_t points)
	{
		const Value &row = player.world().table("visit_area")[area.areaID];
		for (area.exp += points; area.level < row["lvLimit"].toInt(); area.level++) {
			int64_t need = row["upgradeProspetityPoint"].at(area.level + 1).toWhole();
			if (area.exp < need)
				return;
			area.exp -= need;
			levelUps.push_back(
				{.areaID = area.areaID, .level = area.level + 1, .addPartners = partnersFrom(area.areaID, area.level + 1)});
		}
		// Reached only at the highest level, where points are no longer collected.
		area.exp = 0;
	}

private:
	static uint64_t nextSeed(Player &of) // another one for each answer
	{
		Value state = of.state("visit");
		int64_t answers = state["answers"].toWhole() + 1;
		// Saved right away, without keep(), so a refused request uses up a number too. Player 2
		// gets 2000071 for his fifth answer.
		state.set("answers", answers);
		return uint64_t(of.uid() * 1000033 + answers);
	}
	bool areMet(const Value &conditions) const
	{
		for (const Value &one : conditions.items()) {
			// Levels are looked up in the opened areas and not in the saved state, so a level
			// gained earlier in the same answer already counts. Other conditions, and levels not
			// reached here, are left to isMet(). An empty list is met.
			auto found = std::ranges::find(areas, one.at(2).toInt(), &Area::areaID);
			bool isGrown =
				one.at(1) == int(VisitConditionEnum::AREA_LEVEL) && found != areas.end() && found->level >= one.at(3).toInt();
			if (!isGrown && !isMet(player, one))
				return false;
		}
		return true;
	}
	void recover()
	{
		int64_t each = rules["recoveryTime"].toWhole(1);
		if (stamina < most() && nextStaEndTime <= player.now()) {
			// The first point is due at nextStaEndTime itself. With 300 for each, 1000 as the due
			// time and 1700 as now, that makes 1 + 700 / 300 = 3 points, and the next is due at
			// 1900. A clock at 0 gives nothing yet and is only started.
			int64_t points = nextStaEndTime ? 1 + (player.now() - nextStaEndTime) / each : 0;
			stamina = std::min(stamina + points, most());
			nextStaEndTime = nextStaEndTime ? nextStaEndTime + points * each : player.now() + each;
		}
		if (stamina >= most())
			nextStaEndTime = 0;
	}
	int miracle()
	{
		// The rows are tried in order and the first hit ends it, so a later row gets its turn only
		// when those before it fail. A chance of 1000 becomes 1200 at VIP level 4.
		for (const Value &one : rules["miracles"].items()) // [which, chance in ten thousandths, hundredths]
			if (luck.chance(vipChance(one.at(2).toInt(), player.lord().vipLv))) {
				miracleType = std::max(miracleType, one.at(1).toInt());
				miracleCount++;
				return one.at(3).toInt();
			}
		// Hundredths again: nothing is added.
		return 100;
	}

	std::vector<int64_t> partnersFrom(int areaID, int level) const // who can be met there from that level on
	{
		std::vector<int64_t> partners;
		for (const Value &row : player.world().table("visit_character").items())
			for (const Value &condition : row["unlock"].items())
				if (row["partnerID"].toWhole() && condition.at(1) == int(VisitConditionEnum::AREA_LEVEL) &&
					condition.at(2) == areaID && condition.at(3) == level)
					partners.push_back(row["partnerID"].toWhole());
		return partners;
	}
	void seekWanted() // now and then a visit turns up somebody who is wanted
	{
		std::vector<Wanted> all = wanted();
		wantedUntil = 0; // the last one may have been caught on this very visit
		for (const Wanted &one : all)
			wantedUntil = std::max(wantedUntil, endOf(one));
		// Leaves after wantedUntil has been renewed, so that is right even when nobody new turns
		// up.
		if (int64_t(all.size()) >= rules["wantedMax"].toWhole() || !luck.chance(rules["wantedChance"].toInt()))
			return;
		std::vector<int64_t> atLarge; // whom nobody looks for yet
		for (auto [id, row] : player.world().table("visit_wanted").entries())
			if (!std::ranges::count(all, id.toWhole(), &Wanted::tid) && !isInPrison(player, row["prisionID"].toWhole()))
				atLarge.push_back(id.toWhole());
		if (atLarge.empty())
			return;
		// The new number reaches the saved state through the caller's keep(), the list itself a
		// few lines below.
		all.push_back(
			{.id = ++lastWanted, .tid = atLarge[size_t(luck.RandomInt(1, int(atLarge.size()))) - 1], .time = player.now()});
		wantedUntil = std::max(wantedUntil, endOf(all.back()));
		state().set("wanted", engine::toRecord(all));
		wantedUnlock = true;
	}

	Player &player;
	const Value &rules;
	battle::NRand luck;
};

Value resultOf(const Visits &visits, int64_t eventID, int visitType, const Reward &reward)
{
	Value result = Value::table(
		{{"areaID", reward.areaID}, {"eventID", eventID}, {"visitType", visitType}, {"miracleType", visits.miracleType}});
	result.set("visitReward", engine::toRecord(reward));
	result.set("levelUpDatas", engine::toRecord(visits.levelUps));
	// A list with this one entry.
	result.set("specialRes", engine::toRecord(std::vector{visits.special}));
	return Value::table({{"result", result}});
}

Answer visitBuilding(Player &player, const Value &asked)
{
	Visits visits(player);
	int areaID = asked["areaID"].toInt();
	if (areaID != everywhere && (!player.world().table("visit_area")[areaID] || !visits.isOpen(areaID)))
		return Answer::refused("VISIT_AREA_CLOSED");
	if (!visits.spend(visits.price()))
		return Answer::refused("VISIT_TIRED");
	Reward reward{.areaID = areaID == everywhere ? visits.anyArea() : areaID};
	int64_t eventID = visits.anyEvent(reward.areaID);
	visits.visit(eventID, reward);
	visits.keep();
	return resultOf(visits, eventID, 1, reward);
}

// A partner goes to meet the player where he wants; who knows the way pays no stamina, but what the area asks for.
Answer visitAssign(Player &player, const Value &asked)
{
	Visits visits(player);
	int areaID = asked["areaID"].toInt();
	int64_t eventID = 0;
	// Each pair is [area, event]. An unknown partner, or one without an event here, leaves 0 and
	// is refused below.
	for (const Value &pair : player.world().table("visit_partner")[asked["partnerID"]]["areaEvent"].items())
		if (pair.at(1) == areaID)
			eventID = pair.at(2).toWhole();
	if (!eventID || !visits.isOpen(areaID))
		return Answer::refused("VISIT_AREA_CLOSED");
	// Paid last, when nothing else can refuse the visit.
	if (!player.pay(costs(player.world().table("visit_area")[areaID]["designatedProspetityItem"])))
		return Answer::refused("NOT_ENOUGH");
	Reward reward{.areaID = areaID};
	visits.visit(eventID, reward);
	visits.keep();
	return resultOf(visits, eventID, assigned, reward);
}

// All visits that the stamina allows, one after another.
Answer visitBuildingAll(Player &player, const Value &)
{
	if (attributeOf(player, AttributeTypeEnum::QUICK_VISIT) <= 0)
		return Answer::refused("VISIT_QUICK_LOCKED");
	Visits visits(player);
	std::map<int, Reward> rewards; // by area
	int count = 0;
	// With 25 stamina and a price of 10 it makes two visits and leaves 5. The price has to be
	// above 0 for this to end.
	for (; visits.spend(visits.price()); count++) {
		// Drawn anew each time, so an area that opens by a level gained on the way can come up as
		// well.
		int areaID = visits.anyArea();
		// Visits to the same area share one Reward, whose reference stays valid while the map
		// grows.
		Reward &reward = rewards.try_emplace(areaID, Reward{.areaID = areaID}).first->second;
		visits.visit(visits.anyEvent(areaID), reward);
	}
	if (!count)
		return Answer::refused("VISIT_TIRED");
	visits.keep();
	Value list = Value::list();
	for (auto &[areaID, reward] : rewards)
		list.push(engine::toRecord(reward));
	Value answer = Value::table({{"visitCount", count},
								 {"visitRewardList", list},
								 {"miracleType", visits.miracleType},
								 {"miracleCount", visits.miracleCount}});
	answer.set("levelUpDatas", engine::toRecord(visits.levelUps));
	answer.set("specialRes", engine::toRecord(std::vector{visits.special}));
	return answer;
}

Answer visitGuide(Player &, const Value &)
{
	// The same area for everybody, whatever is asked.
	return Value::table({{"areaID", 1}});
}

Answer visitActiveBox(Player &player, const Value &asked)
{
	Visits visits(player);
	int boxID = asked["boxID"].toInt();
	const Value &box = player.world().table("visit_activity")[boxID];
	// Opening a box uses up no points: all boxes are measured against the same weekly total.
	if (!box || visits.visitPoint < box["needPoint"].toWhole() || std::ranges::count(visits.boxIDs, boxID))
		return Answer::refused("WRONG_PARAMETER");
	visits.boxIDs.push_back(boxID);
	std::vector<Item> reward = costs(box["reward"]);
	player.give(reward);
	visits.keep();
	return Value::table({{"reward", engine::toRecord(reward)}});
}

Answer visitRecoverSta(Player &player, const Value &asked)
{
	Visits visits(player);
	int64_t count = asked["count"].toWhole();
	// Keeps zero and negative counts away from the payment below.
	if (count < 1 || count > visits.most())
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{ResourceTypeEnum::ITEM, orderItem, count}}))
		return Answer::refused("NOT_ENOUGH");
	// With a maximum of 100, 90 and 50 make 140. recover() leaves such a surplus alone, and
	// spend() starts the clock once it falls below the maximum.
	visits.stamina += count; // also beyond what comes back by itself
	if (visits.stamina >= visits.most())
		visits.nextStaEndTime = 0;
	visits.keep();
	return Value::table({{"stamina", visits.stamina}});
}

Answer visitPartners(Player &player, const Value &) // also those whom the player hasn't met yet
{
	// A copy, so that the strangers added below don't get into the player's own list.
	Value partners = player.state("beautySync")["partners"].clone();
	std::set<int64_t> known;
	for (const Value &one : partners.items())
		known.insert(one["partnerID"].toWhole());
	for (const Value &row : player.world().table("visit_partner").items())
		if (!known.contains(row["partnerID"].toWhole()))
			partners.push(Value::table(
				{{"partnerID", row["partnerID"]}, {"isGet", false}, {"sex", usualPartnerSex(player.lord())}, {"intimateLv", 1}}));
	return Value::table({{"partners", partners}});
}

Answer visitWanted(Player &player, const Value &)
{
	return Value::table({{"list", engine::toRecord(Visits(player).wanted())}});
}

Answer visitCapture(Player &player, const Value &asked)
{
	Visits visits(player);
	std::vector<Wanted> all = visits.wanted();
	auto found = std::ranges::find(all, asked["id"].toWhole(), &Wanted::id);
	if (found == all.end())
		return Answer::refused("VISIT_WANTED_GONE");
	// Asked before the payment, so a full prison costs nothing.
	if (isPrisonFull(player))
		return Answer::refused("PRISON_FULL");
	const Value &row = player.world().table("visit_wanted")[found->tid];
	if (!player.pay(costs(row["arrest"])))
		return Answer::refused("NOT_ENOUGH");
	int64_t prisonerID = row["prisionID"].toWhole();
	const Value &prisoner = player.world().table("prisoner")[prisonerID];
	std::vector<Item> reward = costs(prisoner["rewardShow"]), lucky = costs(prisoner["rewardShowRandom"]);
	// Settled by the number and not by luck: with two lucky things, number 7 gives 7 / 2 = 3, 3 %
	// 2 = 1, the second of them. Even numbers bring nothing extra.
	if (!lucky.empty() && asked["id"].toWhole() % 2) // every second one had something else in his pockets
		reward.push_back(lucky[size_t(asked["id"].toWhole() / 2) % lucky.size()]);
	player.give(reward);
	imprison(player, prisonerID);
	// found is invalid from here on; what was needed from it has been read above.
	all.erase(found);
	visits.state().set("wanted", engine::toRecord(all));
	return Value::table({{"prisonerID", prisonerID}, {"reward", engine::toRecord(reward)}});
}

void newWeek(Player &player)
{
	// Rewards of boxes that were earned but not opened are put aside before the points go back to
	// 0. Boxes that weren't reached lapse.
	Visits visits(player);
	std::vector<Item> left;
	for (auto [id, box] : player.world().table("visit_activity").entries())
		if (visits.visitPoint >= box["needPoint"].toWhole() && !std::ranges::count(visits.boxIDs, id.toInt()))
			addTo(left, costs(box["reward"]));
	keepForLater(player, left);
	visits.visitPoint = 0;
	visits.boxIDs.clear();
	visits.keep();
}

// --- for developers

Answer addStamina(Player &player, const Value &args)
{
	Visits visits(player);
	// A negative count takes stamina away, down to 0. The clock isn't touched here; recover() puts
	// it right when Visits is opened next.
	visits.stamina = std::max<int64_t>(0, visits.stamina + argument(args, 1, "count").toWhole(10));
	visits.keep();
	return {};
}
Answer addProsperity(Player &player, const Value &args) // of one area, or without an id of all
{
	// Without an id this is 0, which lets all areas through below.
	int wanted = argument(args, 1, "areaID").toInt();
	Visits visits(player);
	for (Area &one : visits.areas)
		if (!wanted || one.areaID == wanted)
			visits.prosper(one, argument(args, 2, "exp").toWhole(100));
	visits.keep();
	return {};
}
const Command visitCommands[] = {{"visitAddResources", "{count = N}  stamina for visits", addStamina},
								 {"visitAddBuildingExp", "{areaID = N, exp = N}", addProsperity}};

// Loading opens and keeps the state once, so the client starts with stamina up to date and an
// entry for each area of the table.
const Register visit{{.name = "visit",
					  .requests = {{"visitBuilding", visitBuilding},
								   {"visitAssign", visitAssign},
								   {"visitBuildingAll", visitBuildingAll},
								   {"visitGuide", visitGuide},
								   {"visitActiveBox", visitActiveBox},
								   {"visitRecoverSta", visitRecoverSta},
								   {"visitPartners", visitPartners},
								   {"visitWanted", visitWanted},
								   {"visitCapture", visitCapture}},
					  .load = [](Player &player) { Visits(player).keep(); },
					  .playerNewWeek = newWeek}};

} // namespace

int64_t visitPower(Player &player)
{
	constexpr int64_t eachLevel = 30;
	int64_t levels = 0;
	// Only levels above the first count: areas at levels 3 and 1 make 2 levels and a power of 60.
	for (const Value &area : player.state("visitSync")["areas"].items())
		levels += area["level"].toWhole() - 1;
	return levels * eachLevel;
}

} // namespace server
