/*
 * Nursery reads "childSync", brings each child up to date, and works on that copy until keep()
 * writes it back; a change without keep() is lost, and a second Nursery opened before it sees the
 * old state. Requests lead a child along one path: lessons raise its level, a gift opens the next
 * phase, and at the end of the last phase it leaves to lead a troop. giveBirth adds children at
 * login and, for players online, at a new day. The record "birth" holds the next date and the
 * counters of births and lessons, which also feed the random numbers.
 */
#include "server/child.h"

#include "server/Commands.h"
#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/attributes.h"
#include "server/campaign.h"
#include "server/chat.h"
#include "server/guard.h"
#include "server/kingdom.h"
#include "server/luck.h"
#include "server/vip.h"

#include <algorithm>
#include <numeric>

// The player's children: born to partners now and then, taught until they have grown up, and then captains of the royal guard.
namespace server {

namespace {

constexpr int64_t secondsOfDay = 86400;
constexpr int elements = 5, characters = 5, phases = 4, talents = 3;

// One child as it is kept and as the client gets it, since the same record goes into both.
struct Child {
	int64_t uniqueID = 0;
	std::string name;
	int sex = SexEnum::MALE, rarity = 1, faction = 1, character = 1;
	int64_t partnerID = 0;
	int partnerSex = 0, phase = 1, level = 1;
	int64_t exp = 0; // since this level began
	// One entry for each of the three talents, filled by newborn. Teaching, gifts and troop limits
	// index it without asking for its size.
	std::vector<int> talent;
	int imageID = 0;
	std::optional<int> troopsID; // of children to whom no roll gives one
	std::optional<int> vitality;
	int64_t vitalityTime = 0; // when the next point of it comes; 0: it is full
	FIELDS(uniqueID, name, sex, rarity, faction, character, partnerID, partnerSex, phase, level, exp, talent, imageID, troopsID,
		   vitality, vitalityTime)
};

// The first guard of that troop type and camp, or 0 if the table has none.
int troopOf(Player &player, int troopsType, int camp)
{
	for (const Value &row : player.world().table("guard_base").items())
		if (row["troopsType"] == troopsType && row["camp"] == camp)
			return row["index"].toInt();
	return 0;
}

// What "childSync" tells, opened for one answer, with the rules by which children grow. keep() writes it back.
class Nursery {
public:
	std::vector<Child> childs;
	int bagUnlockNum = 0;
	int64_t quickFreeTime = 0; // from then on the next whole level is free
	int64_t nextBirth = 0;     // the latest moment for it; 0: none is expected
	FIELDS(childs, bagUnlockNum, quickFreeTime, nextBirth)

	explicit Nursery(Player &of) : player(of), rules(of.world().table("child")[1])
	{
		// Read through a const player, then each child is completed before it recovers, because
		// recover() reads the vitality that complete() fills in for a child without one.
		engine::readRecord(std::as_const(of).state("childSync"), *this);
		for (Child &child : childs) {
			complete(child);
			recover(child);
		}
	}
	void keep() const { engine::writeRecord(player.state("childSync"), *this); }
	// The pointer goes into childs, so it is good only until a child is added or erased there.
	// Null if no child has that id.
	Child *find(const Value &uniqueID)
	{
		auto found = std::find_if(childs.begin(), childs.end(), [&](auto &one) { return uniqueID == one.uniqueID; });
		return found == childs.end() ? nullptr : &*found;
	}

	int lastLevel(const Child &child) const { return rules["phaseLevels"].at(child.phase).toInt(); }
	// At the last level of its phase a child learns nothing more until childPhaseGift opens the
	// next phase.
	bool isLearning(const Child &child) const { return child.level < lastLevel(child); }
	bool hasGrownUp(const Child &child) const { return child.phase == phases && !isLearning(child); }

	void spendVitality(Child &child, int points) const
	{
		// The clock starts with the first point spent and then runs on. Setting it anew at each
		// lesson would put off the point that is already on its way.
		if (!child.vitalityTime)
			child.vitalityTime = player.now() + rules["recoverTime"].toWhole();
		child.vitality = *child.vitality - points;
	}
	void refresh(Child &child) const
	{
		child.vitality = rules["vitality"].toInt();
		child.vitalityTime = 0;
	}

	// A lesson: experience, more in one of the talents, and now and then a miracle, which of them is told.
	int teach(Child &child, battle::NRand &luck) const
	{
		int64_t exp = rules["trainExp"].toWhole();
		int miracle = 0;
		// The first miracle to succeed wins and the rest aren't rolled, so their order in the
		// table matters. Its third value counts in ten-thousandths: with 15000, a lesson of 100
		// brings 150.
		for (const Value &one : rules["miracles"].items())
			if (!miracle && luck.chance(vipChance(one.at(2).toInt(), player.lord().vipLv))) {
				miracle = one.at(1).toInt();
				exp = exp * one.at(3).toWhole() / 10000;
			}
		child.exp += exp;
		child.talent[size_t(luck.RandomInt(1, talents)) - 1]++;
		grow(child);
		player.happened({.what = DeedEnum::CHILD_TRAINED});
		if (hasGrownUp(child))
			player.happened({.what = DeedEnum::CHILD_GROWN});
		return miracle;
	}
	// Turns experience into levels, several at once if there is enough. If level 1 needs 100 and
	// level 2 needs 150, a child of level 1 with 270 comes to level 3 and keeps 20.
	void grow(Child &child) const
	{
		for (; isLearning(child); child.level++) {
			int64_t need = rules["expNeed"].at(child.level).toWhole();
			if (child.exp < need)
				return;
			child.exp -= need;
			for (int &talent : child.talent)
				talent += rules["levelTalent"].toInt();
		}
		// At the end of an earlier phase the rest stays, for childPhaseGift to use it in the next
		// one. After the last phase nothing can use it.
		if (hasGrownUp(child))
			child.exp = 0;
	}
	// So many restoring things take a child to its next level.
	int64_t priceOfLevel(const Child &child) const
	{
		// Divides and rounds up, as a part of a lesson or of a thing costs a whole one. If 380
		// experience are lacking and a lesson brings 50, that is 8 lessons; with a vitality of 5
		// they cost 2 things.
		auto times = [](int64_t whole, int64_t part) { return (whole + part - 1) / part; };
		int64_t lessons = times(rules["expNeed"].at(child.level).toWhole() - child.exp, rules["trainExp"].toWhole());
		// Levels up to freeLevels cost nothing. At least one lesson is counted, so that a later
		// level can't come out at 0, which childTrain takes for free.
		return child.level <= rules["freeLevels"].toInt() ? 0 : times(std::max<int64_t>(lessons, 1), rules["vitality"].toWhole());
	}
	battle::NRand luck() const // another one each time
	{
		// The counter is stored with the player and goes up at each call, so the same player gets
		// another seed each time. The factor keeps the seeds of neighbouring uids apart for the
		// first million lessons.
		Value birth = player.state("birth");
		int64_t lessons = birth["lessons"].toWhole() + 1;
		birth.set("lessons", lessons);
		return battle::NRand(uint64_t(player.uid() * 1000003 + lessons));
	}

	void complete(Child &child) const // what a newborn, or one of earlier times, lacks
	{
		// Each sex has its own run of images, and the id picks one of them, so it stays the same
		// at each opening. With 4 images, sex 2 and id 6 give 4 + 1 + 2 = 7.
		if (!child.imageID)
			child.imageID = (child.sex - 1) * rules["images"].toInt() + 1 + int(child.uniqueID % rules["images"].toWhole());
		// Children of low rarity have their troop fixed by rarity and faction. The others stay
		// without one until childLeadTroops rolls for it.
		if (!child.troopsID && child.rarity <= rules["lowStar"].toInt())
			child.troopsID = troopOf(player, rules["lowTroops"].at(child.rarity).toInt(), child.faction);
		if (!child.vitality)
			child.vitality = rules["vitality"].toInt();
	}

	Player &player;
	const Value &rules;

private:
	// Gives a point for each recoverTime that has passed and stops the clock when the child is
	// full. With most = 5, vitality 3, a step of 100, the next point due at 1000 and now 1150, the
	// points of 1000 and 1100 are given and the time becomes 0.
	void recover(Child &child) const
	{
		int most = rules["vitality"].toInt();
		// This runs before the loop's own step raises the vitality, hence the + 1 here too. The
		// next time is counted from the last one, not from now, so that a part of a step already
		// waited isn't lost.
		for (; child.vitalityTime && child.vitalityTime <= player.now(); child.vitality = *child.vitality + 1)
			child.vitalityTime = *child.vitality + 1 < most ? child.vitalityTime + rules["recoverTime"].toWhole() : 0;
	}
};

// What each talent has gained between two states of a child, with types counted from 1. Talents
// without a change are left out.
Value gains(const Child &before, const Child &now)
{
	Value list = Value::list();
	for (size_t i = 0; i < talents; i++)
		if (int gain = now.talent[i] - before.talent[i])
			list.push(Value::table({{"type", i + 1}, {"value", gain}}));
	return list;
}

// --- lessons

Answer childTrain(Player &player, const Value &asked)
{
	Nursery nursery(player);
	Child *child = nursery.find(asked["uniqueID"]);
	if (!child || !nursery.isLearning(*child))
		return Answer::refused("WRONG_PARAMETER");
	Child before = *child;
	battle::NRand luck = nursery.luck();
	int miracle = 0, miracles = 0;
	auto teach = [&] {
		if (int seen = nursery.teach(*child, luck)) {
			miracle = std::max(miracle, seen);
			miracles++;
		}
	};
	// A quick level takes no vitality; it is paid with restoring things or with the free one of
	// the day.
	if (asked["isQuick"].toBool()) { // a whole level
		// A price of 0 goes past both branches, so the free early levels don't use up the day's
		// free one, which comes back at the next midnight.
		int64_t price = nursery.priceOfLevel(*child);
		if (price && player.now() >= nursery.quickFreeTime) // once a day
			nursery.quickFreeTime = (player.world().today() + 1) * secondsOfDay;
		else if (price && !player.pay({{ResourceTypeEnum::ITEM, nursery.rules["restoreItem"].toWhole(), price}}))
			return Answer::refused("NOT_ENOUGH");
		// The number of lessons isn't bounded by the price: they go on until the level changes,
		// and a miracle makes them fewer. The last one may bring more than one level.
		while (child->level == before.level)
			teach();
	} else {
		if (*child->vitality < 1)
			return Answer::refused("CHILD_TIRED");
		nursery.spendVitality(*child, 1);
		teach();
	}
	Value answer = Value::table({{"child", engine::toRecord(*child)},
								 {"styleData", gains(before, *child)},
								 {"oldLevel", before.level},
								 {"quickFreeTime", nursery.quickFreeTime}});
	// Of several miracles in one request the highest type is told, and how many there were.
	if (miracles) {
		answer.set("miracleType", miracle);
		answer.set("miracleCount", miracles);
	}
	nursery.keep();
	tellPower(player);
	return answer;
}

// All children learn until they are tired.
Answer childQuickTrain(Player &player, const Value &)
{
	if (attributeOf(player, AttributeTypeEnum::QUICK_TRAIN) <= 0)
		return Answer::refused("CHILD_QUICK_LOCKED");
	Nursery nursery(player);
	battle::NRand luck = nursery.luck();
	Value changed = Value::list(), miracles = Value::list();
	// One random sequence serves all children in turn. A child stops when it has no vitality or
	// has reached the last level of its phase, whichever comes first.
	for (Child &child : nursery.childs) {
		int best = 0, count = 0, lessons = 0;
		while (nursery.isLearning(child) && *child.vitality > 0) {
			nursery.spendVitality(child, 1);
			int miracle = nursery.teach(child, luck);
			best = std::max(best, miracle);
			count += miracle > 0;
			lessons++;
		}
		if (lessons)
			changed.push(engine::toRecord(child));
		if (count)
			miracles.push(Value::table({{"uniqueID", child.uniqueID}, {"miracleType", best}, {"miracleCount", count}}));
	}
	// Also reached when there are no children, or when those with vitality all wait for a gift or
	// have grown up.
	if (changed.empty())
		return Answer::refused("CHILD_TIRED");
	nursery.keep();
	tellPower(player);
	return Value::table({{"childs", changed}, {"miracles", miracles}});
}

Answer childRecoverVitality(Player &player, const Value &asked)
{
	Nursery nursery(player);
	Child *child = nursery.find(asked["uniqueID"]);
	// No running clock means full vitality, so nothing is paid for a child that needs nothing.
	if (!child || !child->vitalityTime)
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{ResourceTypeEnum::ITEM, nursery.rules["restoreItem"].toWhole(), 1}}))
		return Answer::refused("NOT_ENOUGH");
	nursery.refresh(*child);
	nursery.keep();
	return Value::table({{"child", engine::toRecord(*child)}});
}

Answer childPhaseGift(Player &player, const Value &asked)
{
	Nursery nursery(player);
	Child *child = nursery.find(asked["uniqueID"]);
	int gift = asked["giftRow"].toInt();
	const Value &row = player.world().table("child_gift")[gift];
	// The thousands of the row's number are its phase: 2003 is a gift for the end of phase 2. A
	// child that is still learning, or in its last phase, gets none.
	if (!child || !row || gift / 1000 != child->phase || child->phase == phases || nursery.isLearning(*child))
		return Answer::refused("WRONG_PARAMETER");
	Child before = *child;
	for (size_t i = 0; i < talents; i++)
		child->talent[i] += row["talentAttribute"].at(int64_t(i) + 1).toInt();
	// Taken before grow(), so that it tells the gift's own gain and not what new levels add.
	Value style = gains(before, *child);
	child->phase++;
	nursery.grow(*child); // by what was left over
	nursery.keep();
	tellPower(player);
	return Value::table({{"child", engine::toRecord(*child)}, {"styleData", style}, {"oldLevel", before.level}});
}

// --- names and places

Answer childName(Player &player, const Value &asked)
{
	constexpr size_t longest = 60; // bytes
	Nursery nursery(player);
	Child *child = nursery.find(asked["uniqueID"]);
	auto name = typedText(asked["name"], 1, longest);
	// size() counts bytes, so this bounds what is stored, whatever the number of letters.
	if (!child || !name || name->size() > longest)
		return Answer::refused("WRONG_PARAMETER");
	child->name = *name;
	nursery.keep();
	return Value::table({{"child", engine::toRecord(*child)}});
}

Answer childUnlockBag(Player &player, const Value &asked)
{
	Nursery nursery(player);
	// The client sends the number it knew when the player tapped. If it says 2 and there are 3
	// already, the answer is 3 and nothing is paid again. Without a number this check is skipped.
	if (asked["bagUnlockNum"] && asked["bagUnlockNum"].toInt() < nursery.bagUnlockNum) // paid already: a second tap
		return Value::table({{"bagUnlockNum", nursery.bagUnlockNum}});
	int place = nursery.bagUnlockNum + 1;
	if (place > nursery.rules["places"].toInt())
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, nursery.rules["placePrice"].at(place).toWhole()}}))
		return Answer::refused("NOT_ENOUGH");
	nursery.bagUnlockNum = place;
	nursery.keep();
	return Value::table({{"bagUnlockNum", place}});
}

// --- captains

int rollTroop(Player &player, const Child &child, battle::NRand luck)
{
	std::vector<Value> rows;
	std::vector<int> weights;
	for (const Value &row : player.world().table("child_guard_random").items()) {
		bool fits = row["rarity"] == child.rarity;
		for (size_t i = 0; i < talents; i++)
			fits = fits && child.talent[i] >= row["talentAttributeLimitClient"].at(int64_t(i) + 1).toInt();
		if (fits) {
			rows.push_back(row);
			weights.push_back(row["weight"].toInt());
		}
	}
	return rows.empty() ? 0 : troopOf(player, rows[drawByWeight(luck, weights)]["troopsType"].toInt(), child.faction);
}

// The child leaves the nursery with the troop.
Answer childLeadTroops(Player &player, const Value &asked)
{
	Nursery nursery(player);
	const Child *found = nursery.find(asked["uniqueID"]);
	if (!found || !nursery.hasGrownUp(*found))
		return Answer::refused("WRONG_PARAMETER");
	// A copy, since erasing the child below would leave the pointer dangling, and its name, image
	// and rarity are needed afterwards.
	Child child = *found;
	int troopsID = child.troopsID ? *child.troopsID : rollTroop(player, child, nursery.luck());
	int talent = child.talent[0] + child.talent[1] + child.talent[2];
	std::erase_if(nursery.childs, [&](auto &one) { return one.uniqueID == child.uniqueID; });
	nursery.keep();
	// childPower adds this sum to that of the nursery, so the power doesn't fall when a child
	// leaves.
	Value grown = player.state("grownChildren"); // the kingdom keeps what they have learnt
	grown.set("talent", grown["talent"].toWhole() + talent);
	// The troop begins higher the more the child has learnt: with 45 points of talent and a
	// talentLevel of 10 it starts at level 1 + 4 = 5.
	addTroop(player, {.troopsID = troopsID,
					  .level = 1 + talent / nursery.rules["talentLevel"].toInt(),
					  .sirName = child.name,
					  .imageID = child.imageID});
	player.push("childChange", Value::table({{"delIDs", Value::list({child.uniqueID})}, {"bagUnlockNum", nursery.bagUnlockNum}}));
	return Value::table({{"troopsID", troopsID}, {"rarity", child.rarity}});
}

// --- births

Child newborn(Player &player, const Value &partner, int64_t uniqueID)
{
	const Value &parent = player.world().table("partner")[partner["partnerID"]];
	battle::NRand luck(uint64_t(player.now() + player.uid()));
	Child child{.uniqueID = uniqueID, .partnerID = partner["partnerID"].toWhole(), .partnerSex = partner["sex"].toInt()};
	child.sex = luck.RandomInt(SexEnum::MALE, SexEnum::FEMALE);
	child.rarity = luck.RandomInt(1, parent["rarity"].toInt(1));
	const Value &names = player.world().table("child_birth")[1]["names"].at(child.sex);
	child.name = names.at(luck.RandomInt(1, int(names.size()))).toText();
	for (int i = 0; i < talents; i++)
		child.talent.push_back(luck.RandomInt(1, 5));
	// If the chance fails, the faction is drawn from all five, so it may still be the parent's.
	child.faction = luck.chance(5000) ? parent["faction"].toInt() : luck.RandomInt(1, elements);
	child.character = luck.RandomInt(1, characters);
	return child;
}

bool isNurseryOpen(Player &player)
{
	constexpr int nursery = 16; // a system
	return isUnlocked(player, nursery);
}

// One at a time, as long as there is room.
void giveBirth(Player &player)
{
	Nursery nursery(player);
	Value birth = player.state("birth");
	int64_t pause = player.world().table("child_birth")[1]["days"].toWhole() * secondsOfDay;
	// The first call only sets the date, so a new player waits a whole pause for the first child.
	if (!birth["next"])
		birth.set("next", player.now() + pause);
	std::vector<Value> parents;
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["isGet"].toBool())
			parents.push_back(partner);
	auto expect = [&] { // births are told with the new day
		// Rounds up to midnight, as newDay looks then: a moment one second into day 10 is told as
		// the start of day 11, while the very start of day 10 stays. It also keeps the nursery,
		// and so the newborn at the second call.
		int64_t days = (birth["next"].toWhole() + secondsOfDay - 1) / secondsOfDay;
		nursery.nextBirth = parents.empty() ? 0 : days * secondsOfDay;
		nursery.keep();
	};
	expect();
	// Without room the date stays in the past, so the child comes at the first call after a place
	// is free. The next date counts from now, so a long absence brings one child and not several.
	if (!isNurseryOpen(player) || player.now() < birth["next"].toWhole() || parents.empty() ||
		int(nursery.childs.size()) >= nursery.bagUnlockNum)
		return;
	int64_t count = birth["count"].toWhole() + 1;
	birth.set("count", count);
	birth.set("next", player.now() + pause);
	// The growing count is the child's id, so no id comes back after a child has left, and it lets
	// the parents take turns: with 3 of them, birth 4 goes to the one at index 1.
	Child child = newborn(player, parents[size_t(count) % parents.size()], count);
	nursery.complete(child);
	nursery.childs.push_back(child);
	expect();
	tellPower(player);
	player.happened({.what = DeedEnum::CHILD_BORN});
	Value record = engine::toRecord(child);
	player.push("childChange", Value::table({{"childs", Value::list({record})},
											 {"bagUnlockNum", nursery.bagUnlockNum},
											 {"nextBirth", nursery.nextBirth}}));
	player.state("untold").set("child " + std::to_string(child.uniqueID), true);
}

void tellBirths(Player &player) // until he has seen them
{
	// The loop is bound to a member of the temporary Nursery, which keeps the whole of it alive
	// until the loop ends.
	for (const Child &child : Nursery(player).childs)
		if (std::as_const(player).state("untold")["child " + std::to_string(child.uniqueID)])
			player.push("childBorn", Value::table({{"child", engine::toRecord(child)}}));
}

void load(Player &player)
{
	Nursery(player).keep(); // those who have rested meanwhile
	giveBirth(player);
	tellBirths(player);
}

void newDay(Player &player)
{
	if (!player.isOnline()) // he hears of it when he comes
		return;
	giveBirth(player);
	tellBirths(player);
}

// --- for developers

// One more, whatever the calendar says, as long as there is room.
Answer bornChild(Player &player, const Value &)
{
	size_t before = Nursery(player).childs.size();
	// Moves the date to now, so that giveBirth passes its check of time while its other conditions
	// still hold. The number of children before and after tells whether it worked.
	player.state("birth").set("next", player.now());
	giveBirth(player);
	tellBirths(player);
	return Nursery(player).childs.size() > before ? Answer() : Answer::refused("a partner is needed, and a free place");
}
// To that level, or the last one of the phase; without an id all children.
Answer trainWithoutVitality(Player &player, const Value &args)
{
	Nursery nursery(player);
	const Value &wanted = argument(args, 1, "uniqueID"), &level = argument(args, 2, "level");
	Value changed = Value::list();
	for (Child &child : nursery.childs) {
		if (wanted && wanted != child.uniqueID)
			continue;
		// Never lowers a level and never passes the phase's last one: at level 4 with a last level
		// of 10, asking for 20 gives 10 and asking for 2 leaves 4. Without a level it goes to the
		// last.
		child.level = std::max(child.level, std::min(level.toInt(nursery.lastLevel(child)), nursery.lastLevel(child)));
		changed.push(engine::toRecord(child));
	}
	nursery.keep();
	player.push("childChange", Value::table({{"childs", changed}, {"bagUnlockNum", nursery.bagUnlockNum}}));
	return {};
}
const Command childCommands[] = {{"bornChild", "", bornChild},
								 {"trainWithoutVitality", "{uniqueID = N, level = N}", trainWithoutVitality}};

const Register child{{.name = "child",
					  .requests = {{"childTrain", childTrain},
								   {"childQuickTrain", childQuickTrain},
								   {"childRecoverVitality", childRecoverVitality},
								   {"childPhaseGift", childPhaseGift},
								   {"childName", childName},
								   {"childUnlockBag", childUnlockBag},
								   {"childLeadTroops", childLeadTroops}},
					  .load = load,
					  .playerNewDay = newDay}};

} // namespace

// All talent points, of the children here and of those who have left, times talentPower. It opens
// the record anew, so changes have to be kept before the power is asked for.
int64_t childPower(Player &player)
{
	Nursery nursery(player);
	int64_t learnt = player.state("grownChildren")["talent"].toWhole();
	for (const Child &child : nursery.childs)
		learnt += std::accumulate(child.talent.begin(), child.talent.end(), int64_t(0));
	return learnt * nursery.rules["talentPower"].toWhole();
}

bool hasPupils(Player &player)
{
	// False for an empty nursery. A child who waits for a gift between two phases still counts as
	// a pupil.
	Nursery nursery(player);
	return !std::ranges::all_of(nursery.childs, [&](const Child &child) { return nursery.hasGrownUp(child); });
}

} // namespace server
