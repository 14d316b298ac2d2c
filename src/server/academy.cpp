/*
 * Runs the timed reading seats and hero tours of a player's academy and pays out their knowledge.
 * A handler that touches seats or tours opens an Academy, which copies the saved record, checks
 * the request against it, changes the copy and writes it back with keep(); without keep() the
 * change is lost. A seat goes from startReading to collect(), through academyEndReadBook or, when
 * the reading ended while the player was away, through load. A tour holds the single tourData from
 * academyAbroad until academyOverAbroad. The Register at the end ties request names to the
 * handlers.
 */
#include "server/academy.h"

#include "server/DiplomacyEnum.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/council.h"

#include <algorithm>
#include <cmath>

// The academy: heroes read on its seats and travel abroad, and come back with knowledge for the council.
namespace server {

namespace {

constexpr int64_t guideTime = 5, secondsOfDay = 86400;
constexpr int64_t knowledgeAnHour = 10, knowledgeOfItem = 100;
constexpr int64_t knowledgeItem = 226080001;

// One reading. Its end is worked out, not stored: a completed seat ends at 0, so it passes every
// check for being over but stays taken until it is collected.
struct Seat {
	int posID = 0, heroID = 0;
	int64_t startTime = 0, durationTime = 0;
	bool isComplete = false; // at once, for crystals
	// Empty while the hero reads; collect() fills it in the copy that it returns.
	std::optional<int64_t> knowledge;
	FIELDS(posID, heroID, startTime, durationTime, isComplete, knowledge)
	int64_t end() const { return isComplete ? 0 : startTime + durationTime; }
};

struct Tour {
	int heroID = 0;
	int64_t beginTime = 0, tourTime = 0;
	FIELDS(heroID, beginTime, tourTime)
};

// What "academyDataAllNtc" tells, opened for one answer. keep() writes it back.
struct Academy {
	std::vector<Seat> academyData;
	int academyLv = 1, lastAcademyLv = 1, curTourCount = 0, tourCountMax = 3, posNum = 0;
	std::optional<Tour> tourData;
	std::vector<Seat> overList; // finished while the player was away
	// Seconds away, summed over the absences whose finished books are still untold.
	int64_t offTime = 0;
	FIELDS(academyData, academyLv, lastAcademyLv, curTourCount, tourCountMax, posNum, tourData, overList, offTime)

	explicit Academy(Player &of) : player(&of)
	{
		engine::readRecord(std::as_const(of).state("academyDataAllNtc"), *this);
		// Whole days since the epoch, so the count of tours starts again at midnight UTC, at the
		// first opening after it.
		if (int64_t today = of.now() / secondsOfDay; today != of.state("academy")["day"].toWhole()) {
			of.state("academy").set("day", today);
			curTourCount = 0;
			keep(); // the day counts as begun, whoever has opened this and for what
		}
	}
	void keep() const { engine::writeRecord(player->state("academyDataAllNtc"), *this); }

	const Value &variable(const char *name) const { return player->world().table("academy_variable")[1][name]; }
	const Value &level(int of) const { return player->world().table("academy_lv")[of]; }
	Seat *seat(int posID)
	{
		auto found = std::find_if(academyData.begin(), academyData.end(), [&](const Seat &one) { return one.posID == posID; });
		return found == academyData.end() ? nullptr : &*found;
	}
	// The lord must have the hero, and he must neither sit here nor be on tour. A finished reading
	// or tour still binds him until it is collected.
	bool isFree(int heroID) const
	{
		bool isReading =
			std::any_of(academyData.begin(), academyData.end(), [&](const Seat &one) { return one.heroID == heroID; });
		return player->lord().hero(heroID) && !isReading && !(tourData && tourData->heroID == heroID);
	}
	// Whole knowledge for a time at the present level; knowledgeAdd is in ten-thousandths. 7200
	// seconds with 500 give 7200 * 10 * 10500 / 10000 / 3600 = 21, without it 20. The guide's 5
	// seconds would round down to 0, so 1 is the least.
	int64_t knowledgeFor(int64_t seconds) const
	{
		return std::max<int64_t>(1,
								 seconds * knowledgeAnHour * (10000 + level(academyLv)["knowledgeAdd"].toWhole()) / 10000 / 3600);
	}
	// Frees the seat; its hero takes the knowledge along.
	Seat collect(int posID)
	{
		// The seat must exist, as it is read unchecked. It is copied first because the erase below
		// invalidates pointers into academyData. The caller still has to keep().
		Seat over = *seat(posID);
		// The full duration counts, also when crystals have cut the reading short.
		over.knowledge = knowledgeFor(over.durationTime);
		std::erase_if(academyData, [&](const Seat &one) { return one.posID == posID; });
		addKnowledge(*player, over.heroID, *over.knowledge);
		player->happened({.what = DeedEnum::BOOK_READ, .which = over.heroID});
		return over;
	}

	Player *player;
};

void load(Player &player)
{
	Academy academy(player);
	Value untold = player.state("untold");
	academy.overList = engine::fromRecord<std::vector<Seat>>(untold["books"]);
	// While older books are still untold, their time away is added to the new one, so that offTime
	// covers the whole list.
	academy.offTime = player.awayTime() + (academy.overList.empty() ? 0 : academy.offTime);
	// The moment the player left. What ended earlier, or was completed for crystals and so ends at
	// 0, stays on its seat to be collected by hand.
	int64_t left = player.now() - player.awayTime();
	// Goes through a copy, since collect() erases from academyData.
	for (const Seat &seat : std::vector(academy.academyData))
		if (seat.end() > left && seat.end() <= player.now())
			academy.overList.push_back(academy.collect(seat.posID));
	// Keeps the newest, at most one for each seat owned: with 2 seats and 3 books the first one
	// drops out. Its knowledge was added when it was collected.
	if (size_t most = size_t(academy.posNum); academy.overList.size() > most) // he has been at the seats since
		academy.overList.erase(academy.overList.begin(), academy.overList.end() - int64_t(most));
	untold.set("books", academy.overList.empty() ? Value() : engine::toRecord(academy.overList));
	academy.keep();
}

// Seats all the wishes or none: a refusal returns before keep().
Answer startReading(Player &player, const Value &asked, int64_t duration)
{
	Academy academy(player);
	Value started = Value::list();
	for (const Value &wish : asked["dispatchData"].items()) {
		Seat seat{.posID = wish["posID"].toInt(),
				  .heroID = wish["heroID"].toInt(),
				  .startTime = player.now(),
				  .durationTime = duration};
		if (seat.posID < 1 || seat.posID > academy.posNum)
			return Answer::refused("WRONG_PARAMETER");
		if (academy.seat(seat.posID))
			return Answer::refused("ACADEMY_SEAT_TAKEN");
		if (!academy.isFree(seat.heroID))
			return Answer::refused("ACADEMY_HERO_BUSY");
		// Added at once, so that the next wish is checked against it: two wishes for seat 1, or
		// for the same hero, refuse the whole request.
		academy.academyData.push_back(seat);
		started.push(engine::toRecord(seat));
	}
	academy.keep();
	return Value::table({{"academyData", started}});
}

Answer academyStartReadBook(Player &player, const Value &asked)
{
	return startReading(player, asked, Academy(player).variable("academyTime").toWhole());
}

// The guide's first reading is over at once, whatever a lord has read by himself before.
Answer academyGuideStartReadBook(Player &player, const Value &asked)
{
	if (player.state("academy")["hasReadGuided"] || asked["dispatchData"].size() != 1)
		return academyStartReadBook(player, asked);
	// Set before the reading is accepted; a refusal undoes it with the rest of the answer, so the
	// short reading isn't used up.
	player.state("academy").set("hasReadGuided", true);
	return startReading(player, asked, guideTime);
}

Answer academyEndReadBook(Player &player, const Value &asked)
{
	Academy academy(player);
	Value over = Value::list();
	for (const Value &posID : asked["posIDs"].items()) {
		const Seat *seat = academy.seat(posID.toInt());
		if (!seat || seat->end() > player.now())
			return Answer::refused("WRONG_PARAMETER");
		// The seat is gone after this, so a posID named twice finds none and refuses the whole
		// answer, which takes back the knowledge added so far.
		over.push(engine::toRecord(academy.collect(seat->posID)));
	}
	academy.keep();
	return Value::table({{"academyOverData", over}});
}

Answer academyPromptlyOver(Player &player, const Value &asked)
{
	Academy academy(player);
	Seat *seat = academy.seat(asked["posID"].toInt());
	if (!seat || seat->end() <= player.now())
		return Answer::refused(seat ? "ACADEMY_BOOK_READ" : "WRONG_PARAMETER");
	// Priced by the time left, rounded up to whole crystals: at 10 an hour, 5400 seconds cost 15
	// and 5401 cost 16. Time is left here, as a finished seat was refused above.
	double hours = static_cast<double>(seat->end() - player.now()) / 3600;
	auto price = static_cast<int64_t>(std::ceil(hours * academy.variable("studyHourNeed").toReal()));
	if (!player.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}}))
		return Answer::refused("NOT_ENOUGH");
	// Changes the element inside academyData, so keep() saves it. The knowledge comes later, with
	// academyEndReadBook.
	seat->isComplete = true;
	Value record = engine::toRecord(*seat);
	academy.keep();
	return Value::table({{"academyData", record}});
}

Answer academyCancelRead(Player &player, const Value &asked)
{
	Academy academy(player);
	int posID = asked["posID"].toInt();
	const Seat *seat = academy.seat(posID);
	if (!seat || seat->end() <= player.now()) // what has been read waits to be collected
		return Answer::refused(seat ? "ACADEMY_BOOK_READ" : "WRONG_PARAMETER");
	// The seat is freed without collect(), so the hero gets nothing for the time he has read.
	std::erase_if(academy.academyData, [&](const Seat &one) { return one.posID == posID; });
	academy.keep();
	return Value::table({{"posID", posID}});
}

Answer academyBuyPos(Player &player, const Value &asked)
{
	Academy academy(player);
	// With 3 seats owned, a request that says 2 is answered with 3 and costs nothing, while one
	// that says 3 buys the fourth.
	if (asked["posNum"] && asked["posNum"].toInt() < academy.posNum) // paid already: a second tap
		return Value::table({{"posNum", academy.posNum}});
	int seat = academy.posNum + 1;
	// Seats are bought in order, and the row's id is the number of the new seat. Past the last
	// row, or above the level's posLimit, there is none to buy.
	const Value &row = player.world().table("academy_pos_value")[seat];
	if (!row || seat > academy.level(academy.academyLv)["posLimit"].toInt())
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay(costs(row["unlockNeed"])))
		return Answer::refused("NOT_ENOUGH");
	academy.posNum = seat;
	academy.keep();
	return Value::table({{"posNum", seat}});
}

// A few lords who were met on the way.
Value friends(Player &player, int64_t seed)
{
	Value list = Value::list();
	auto lords = player.world().lords();
	std::erase_if(lords, [&](const Lord *lord) { return lord->uid == player.uid(); });
	for (size_t i = 0; i < 3 && !lords.empty(); i++) {
		// The same seed picks the same lords from the same list. Among 100 others, seed 3 gives
		// the indices 21, 52 and 83; the remainder keeps them in range.
		const Lord &lord = *lords[(static_cast<size_t>(seed) * 7 + i * 31) % lords.size()];
		Value record = engine::toRecord(static_cast<const Dress &>(lord));
		record.set("nickname", lord.nickname);
		record.set("playerLev", lord.playerLev);
		list.push(record);
	}
	return list;
}

Answer academyAbroad(Player &player, const Value &asked)
{
	Academy academy(player);
	int heroID = asked["heroID"].toInt();
	// A tour that is over but not yet brought home still blocks the next one.
	if (academy.tourData || academy.curTourCount >= academy.tourCountMax || !academy.isFree(heroID))
		return Answer::refused("WRONG_PARAMETER");
	if (placeOf(player, heroID) >= DiplomacyPostEnum::DIPLOMACY_ONE)
		return Answer::refused("HERO_ABROAD");
	academy.tourData = Tour{heroID, player.now(), academy.variable("configTourTime").toWhole()};
	// Counted at departure, so a tour that runs past midnight belongs to the day it began.
	academy.curTourCount++;
	academy.keep();
	player.happened({.what = DeedEnum::TOUR_MADE, .which = heroID}); // nobody calls the coach back
	return Value::table({{"tourData", engine::toRecord(*academy.tourData)}, {"tourCount", academy.curTourCount}});
}

Answer academyOverAbroad(Player &player, const Value &asked)
{
	Academy academy(player);
	if (!academy.tourData || academy.tourData->heroID != asked["heroID"].toInt() ||
		academy.tourData->beginTime + academy.tourData->tourTime > player.now())
		return Answer::refused("WRONG_PARAMETER");
	Tour tour = *academy.tourData;
	// Twice what reading for the same time gives, at the level the academy has on return: an hour
	// without a bonus brings 20.
	int64_t knowledge = 2 * academy.knowledgeFor(tour.tourTime);
	academy.tourData.reset();
	academy.keep();
	addKnowledge(player, tour.heroID, knowledge);
	return Value::table({{"tourOverData", Value::table({{"heroID", tour.heroID}, {"knowledge", knowledge}})},
						 {"friendList", friends(player, tour.beginTime)}});
}

// Once a day friends' heroes on tour have left something. It is told until he has seen it, that of several days together.
Answer academyGetShow(Player &player, const Value &)
{
	constexpr int received = 3;
	int64_t today = player.now() / secondsOfDay;
	Value kept = player.state("academy"), untold = player.state("untold");
	if (kept["giftDay"] != today) {
		kept.set("giftDay", today);
		std::vector<Item> gifts{{ResourceTypeEnum::FOOD, ResourceIDEnum::FOOD, 500 * received}};
		// Given before the untold gifts are added to the list: those were handed over on their own
		// day and are only told again.
		player.give(gifts);
		addTo(gifts, engine::fromRecord<std::vector<Item>>(untold["tourGifts"]["resources"]));
		untold.set("tourGifts", Value::table({{"resources", engine::toRecord(gifts)},
											  {"friendList", friends(player, today)},
											  {"receiveCount", received},
											  {"limitCount", received}}));
	}
	return untold["tourGifts"].clone();
}

Answer academyLevelUp(Player &player, const Value &)
{
	Academy academy(player);
	const Value &next = academy.level(academy.academyLv + 1);
	auto council = ministers(player);
	// lvNeed holds at 1 the class level asked for and at 2 how many ministers must have it: with 3
	// and 2, two ministers of class 3 or higher are enough.
	auto ready = std::count_if(council.begin(), council.end(),
							   [&](const Minister &one) { return one.classLv >= next["lvNeed"].at(1).toInt(); });
	if (!next || ready < next["lvNeed"].at(2).toInt())
		return Answer::refused("ACADEMY_NOT_READY");
	// Takes the old level before raising it: from 1 to 2, lastAcademyLv becomes 1.
	academy.lastAcademyLv = academy.academyLv++;
	// Despite its name, tourTime in this row is the number of tours allowed a day; their length
	// comes from configTourTime.
	academy.tourCountMax = next["tourTime"].toInt();
	player.happened({.what = DeedEnum::ACADEMY_LEVEL, .count = academy.academyLv, .isLevel = true});
	academy.keep();
	return Value::table(
		{{"academyLv", academy.academyLv}, {"lastAcademyLv", academy.lastAcademyLv}, {"tourCountMax", academy.tourCountMax}});
}

Answer academyUseKnowledgeItem(Player &player, const Value &asked)
{
	int heroID = asked["heroID"].toInt();
	int64_t num = asked["num"].toWhole();
	// Checked before paying, so that no item is spent on a hero the lord doesn't have and num
	// can't be zero or negative.
	if (num < 1 || !player.lord().hero(heroID))
		return Answer::refused("WRONG_PARAMETER");
	if (!player.pay({{ResourceTypeEnum::ITEM, knowledgeItem, num}}))
		return Answer::refused("NOT_ENOUGH");
	addKnowledge(player, heroID, num * knowledgeOfItem);
	return {};
}

const Register academy{{.name = "academy",
						.requests = {{"academyStartReadBook", academyStartReadBook},
									 {"academyGuideStartReadBook", academyGuideStartReadBook},
									 {"academyEndReadBook", academyEndReadBook},
									 {"academyPromptlyOver", academyPromptlyOver},
									 {"academyCancelRead", academyCancelRead},
									 {"academyBuyPos", academyBuyPos},
									 {"academyAbroad", academyAbroad},
									 {"academyOverAbroad", academyOverAbroad},
									 {"academyGetShow", academyGetShow},
									 {"academyLevelUp", academyLevelUp},
									 {"academyUseKnowledgeItem", academyUseKnowledgeItem}},
						.load = load}};

} // namespace

// Reads the saved state without opening an Academy, so it works on a const player and begins no
// new day. It stays true after the tour's time is up, until academyOverAbroad clears tourData.
// Hero 0 is never on tour.
bool isOnTour(const Player &player, int heroID)
{
	return heroID && player.state("academyDataAllNtc")["tourData"]["heroID"] == heroID;
}

// Needs a player who may be changed, since opening the Academy can begin a new day. A tour whose
// time is up doesn't count against him here, though it has to be brought home before academyAbroad
// accepts another.
bool canTour(Player &player)
{
	const Academy academy(player);
	const auto &tour = academy.tourData;
	return academy.curTourCount < academy.tourCountMax && (!tour || tour->beginTime + tour->tourTime <= player.now());
}

} // namespace server
