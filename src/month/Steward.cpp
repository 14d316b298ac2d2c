/*
 * Plays one lord's sittings as a person would, by requests to the server. They go through ask(),
 * which books what came in by its source and spends the time that it takes; hasTime() bounds many
 * of the loops. play() sets the order: what collecting, claiming and fighting bring goes into
 * heroes by train(), and their growth lets winNext() try further stages. Lists of the player's
 * state are cloned before a loop sends requests over them, since an answer may change them.
 */
#include "month/Steward.h"

#include "battle/BattleUnitUtils.h"
#include "month/Errand.h"
#include "month/HonestReport.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/Server.h"
#include "server/TaskEnum.h"
#include "server/campaign.h"
#include "server/council.h"
#include "server/heroGrowth.h"
#include "server/team.h"
#include "server/versus.h"

#include <algorithm>

namespace month {

using namespace server;

namespace {

// Seconds that things take a person.
constexpr double battleSeconds = 30, repeatSeconds = 1, visitSeconds = 5;
constexpr int mostRepeats = 100; // of stages in one sitting: whoever has more has no end, and stops for the day

constexpr int complete = 2; // the status of a chapter that is won
constexpr int64_t visitOrder = 226010010, knowledgeBook = 226080001;

bool isState(const Value &quest, int state)
{
	return quest["state"] == state;
}

} // namespace

Steward::Steward(Server &server, std::shared_ptr<Player> player, std::function<void(double)> pass)
	: server_(server), player_(std::move(player)), pass_(std::move(pass))
{
}

// --- asking

void Steward::spend(double seconds)
{
	// What is left of the sitting and the world's clock move together. left_ may fall below 0,
	// since a request that was granted is paid in full.
	left_ -= seconds;
	pass_(seconds);
}

// A refusal gives an empty value, takes no time and isn't booked. A granted request without
// content gives an empty table instead, so that callers can test the answer for success; the loops
// that ask until they are refused rest on this.
Value Steward::ask(const char *request, const Value &asked, double seconds)
{
	Answer answer = server_.ask(*player_, request, asked);
	if (!answer.error.empty())
		return {};
	// What comes out of an opened thing is booked under that thing and not under the request. Of
	// several items the first gives the name.
	const Value &thing = asked["items"].at(1)["itemCfgID"];
	book(thing ? "thing " + thing.toText() : request);
	spend(seconds);
	return answer.content ? answer.content : Value::table();
}

// Compares what he holds with known_, the state at the last booking, and credits gains alone: from
// 300 to 450 adds 150, from 450 down to 200 adds nothing but is remembered. If a request both
// costs and brings one kind, the net counts. At the first call known_ is empty, so what he starts
// with is taken as a gain.
void Steward::book(const std::string &source)
{
	for (const auto *now : {&player_->resources(), &player_->items()})
		for (auto [id, count] : *now) {
			if (int64_t more = count - known_[id]; more > 0)
				sources_[source][id] += more;
			known_[id] = count;
		}
}

bool Steward::isOpen(int systemID) const
{
	return isUnlocked(*player_, systemID);
}

int64_t Steward::count(int resource) const
{
	return player_->count({.type = resource});
}

// --- his day

void Steward::play(double seconds)
{
	// Booked before anything is asked, or what came between two sittings would be credited to the
	// first request.
	book("while he was away");
	left_ = seconds * 6 / 10; // the rest is for all that isn't a stage
	collect();
	claim();
	Errand::runAll(*this);
	train();
	campaign();
	// Of 600 seconds the first part had 360. These 240 are added to what is left of it, or make
	// good what it overdrew.
	left_ += seconds * 4 / 10;
	// Without battles at first: a sweep takes 1 second and a battle 30, so fighting for repeats
	// waits until the rest has had its turn.
	repeatStages(false);
	study();
	council();
	useThings();
	callHeroes();
	train();
	trainGuards();
	hurryStudies();
	visit();
	carriages();
	nursery();
	if (isOpen(22))
		ask("duelSkip", Value::table({{"duelID", player_->state("duel")["dailyDuelID"]}}), 15);
	alliance();
	claim();
	train();
	ladder();
	events();
	challenge();
	titan();
	// Rewards and training since the first round may have brought stages within reach that were
	// too hard then.
	campaign();
	repeatStages(true);
	claim();
	useThings();
	train();
	trainGuards();
	campaign();
	hurryStudies();
}

// --- heroes

std::vector<int> Steward::party() const
{
	// One hero for each element, the one with the greatest combat(); of equals the earlier stays.
	// The map yields them by the element's number, which fixes their places in the party.
	std::map<int, const Hero *> best; // by element
	for (const Hero &hero : player_->lord().heroInfos) {
		const Hero *&known = best[table("hero_template")[hero.heroID]["faction"].toInt()];
		if (!known || hero.combat() > known->combat())
			known = &hero;
	}
	std::vector<int> heroes;
	for (auto [element, hero] : best)
		heroes.push_back(hero->heroID);
	return heroes;
}

std::vector<int> Steward::rising() const
{
	constexpr int64_t better = 106; // percent: for less nobody begins anew
	// Heroes are measured as if they stood at level 50 with nothing else learnt, so that one who
	// has just come can beat one long trained.
	auto promise = [](int heroID) { return Hero{.heroID = heroID, .level = 50}.combat(); };
	std::map<int, int> best; // by element
	for (int heroID : party())
		best[table("hero_template")[heroID]["faction"].toInt()] = heroID;
	// Kept apart because best changes below; whoever differs from it is a newcomer. Against a
	// promise of 1,000, 1,061 makes a change and 1,060 doesn't. A third hero has to beat the
	// second by the same margin.
	const std::map<int, int> now = best;
	for (const Hero &hero : player_->lord().heroInfos)
		if (int &known = best[table("hero_template")[hero.heroID]["faction"].toInt()];
			promise(hero.heroID) * 100 > promise(known) * better)
			known = hero.heroID;
	std::vector<int> heroes;
	for (auto [element, heroID] : best)
		if (now.at(element) != heroID)
			heroes.push_back(heroID);
	return heroes;
}

Value Steward::partyRecord(const std::vector<int> &members) const
{
	Value heroes = Value::list(), troops = Value::list();
	std::map<int, Value> own = guards();
	for (int heroID : members) {
		// The place is counted before the hero is pushed and the guard's after it, so both get the
		// same number, from 1 on. An element without a guard gives an empty value and no entry.
		heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", heroID}}));
		if (Value troop = own[table("hero_template")[heroID]["faction"].toInt()])
			troops.push(Value::table({{"posID", heroes.size()}, {"troopUID", troop["uniqueID"]}}));
	}
	return Value::table({{"index", 1}, {"heroInfos", heroes}, {"troopInfos", troops}});
}

int64_t Steward::partyPower() const
{
	// Pairs heroes and guards as partyRecord() does, so that the power is that of the team which
	// it sends.
	Team team;
	std::map<int, Value> own = guards();
	for (int heroID : party()) {
		team.heroInfos.push_back({*player_->lord().hero(heroID), int(team.heroInfos.size()) + 1});
		if (Value troop = own[table("hero_template")[heroID]["faction"].toInt()])
			team.troopInfos.push_back({int(team.heroInfos.size()), troop["troopsID"].toInt(), troop["level"].toInt()});
	}
	return powerOf(team);
}

int Steward::lowestLevel() const
{
	// An empty party gives INT32_MAX, here and in lowestPost().
	int lowest = INT32_MAX;
	for (int heroID : party())
		lowest = std::min(lowest, player_->lord().hero(heroID)->level);
	return lowest;
}

int Steward::lowestPost() const
{
	int lowest = INT32_MAX;
	for (int heroID : party())
		lowest = std::min(lowest, player_->lord().hero(heroID)->positionLv);
	return lowest;
}

std::optional<Steward::Lesson> Steward::nextLesson(const Hero &hero) const
{
	TableOf tables = tablesOf(player_->world());
	// At the limit that his quality sets, only a higher quality helps; a step.level of 0 means
	// that there is none left, and he has no lesson. Below the limit the lesson is the next level,
	// as kind 0, and its price stands in the row of the level that he has: row 30 pays for 31.
	if (hero.level >= limitsOf(hero, tables).levelAt(hero.quality)) {
		HeroStep step = server::nextStep(hero, HeroGrowthEnum::QUALITY, tables);
		return step.level ? std::optional(Lesson{HeroGrowthEnum::QUALITY, step.level, costs(step.needRes)}) : std::nullopt;
	}
	return Lesson{0, hero.level + 1, costs(table("hero_level")[hero.level]["needRes"])};
}

std::vector<Steward::Lesson> Steward::refinements(const Hero &hero) const
{
	std::vector<Lesson> all;
	// Left out are kinds without a further step, steps whose first isn't empty, and breakthroughs
	// while they are closed. Whether he can pay isn't looked at, so a lesson from here may still
	// be refused.
	for (int kind : {HeroGrowthEnum::SKILL, HeroGrowthEnum::BREAK, HeroGrowthEnum::TALENT})
		if (HeroStep step = server::nextStep(hero, kind, tablesOf(player_->world()));
			step.level && step.first.empty() && (kind != HeroGrowthEnum::BREAK || isOpen(breakthroughs)))
			all.push_back({kind, step.level, costs(step.needRes)});
	return all;
}

int Steward::weakest(const std::vector<int> &heroes, const std::set<int> &but) const
{
	// Level 0 stands for nobody found yet, and hero 0 is returned if it stays so. Of equal levels
	// the first is kept; heroes in but and those without a further lesson are passed over.
	std::pair<int, int> found; // level, hero
	for (int heroID : heroes) {
		const Hero &hero = *player_->lord().hero(heroID);
		if ((!found.first || hero.level < found.first) && !but.contains(heroID) && nextLesson(hero))
			found = {hero.level, heroID};
	}
	return found.second;
}

// The first lesson is the one that he saves for: that of the party's weakest, or of the weakest of
// all if nobody in the party can learn. The party's refinements follow. nextStep() and useThings()
// look at the front alone, so the order matters.
std::vector<Steward::Lesson> Steward::wishes() const
{
	std::vector<int> all;
	for (const Hero &hero : player_->lord().heroInfos)
		all.push_back(hero.heroID);
	std::vector<Lesson> lessons;
	int next = weakest(party());
	if (next || (next = weakest(all)))
		lessons.push_back(*nextLesson(*player_->lord().hero(next)));
	for (int heroID : party())
		std::ranges::copy(refinements(*player_->lord().hero(heroID)), std::back_inserter(lessons));
	return lessons;
}

// Kind 0 is a level. For the other kinds the request names the level below the lesson's: for a
// lesson to level 5 it sends 4.
bool Steward::teach(int heroID, const Lesson &lesson)
{
	if (!lesson.kind)
		return bool(ask("heroLevelUp", Value::table({{"heroID", heroID}, {"count", 1}}), 0.5));
	return bool(ask("heroGrow", Value::table({{"heroID", heroID}, {"kind", lesson.kind}, {"level", lesson.level - 1}}), 0.5));
}

// The weakest of the party, and of those who are to join it, next; all others learn when nobody there can learn more. Whoever
// lacks badges for his quality lets the others pass, but what he lacks of gold is saved.
void Steward::train()
{
	std::vector<int> all, first = party();
	for (int heroID : rising())
		first.push_back(heroID);
	for (const Hero &hero : player_->lord().heroInfos)
		all.push_back(hero.heroID);
	auto lacksBadges = [this](const Lesson &lesson) {
		return std::ranges::any_of(lesson.price, [this](const Item &need) {
			return need.type == ResourceTypeEnum::HERO_POINT && player_->count(need) < need.count;
		});
	};
	std::set<int> waiting;
	// A round teaches a step, sets one hero waiting or ends the loop, so it can't turn on the
	// spot. The others get their turn only while waiting is empty: if somebody in first lacks
	// badges, nothing is spent on them. A refused lesson breaks off instead of passing to a
	// stronger hero, who would use up what is being saved.
	for (int next; (next = weakest(first, waiting)) || (waiting.empty() && (next = weakest(all)));) {
		Lesson lesson = *nextLesson(*player_->lord().hero(next));
		if (lacksBadges(lesson))
			waiting.insert(next);
		else if (!teach(next, lesson))
			break;
	}
	// A refused refinement doesn't end this loop; the next one may cost something that he has.
	for (int heroID : party())
		for (const Lesson &lesson : refinements(*player_->lord().hero(heroID)))
			teach(heroID, lesson);
}

// The best guards of each element, who stand beside the heroes of that element.
std::map<int, Value> Steward::guards() const
{
	std::map<int, Value> best; // by element
	for (const Value &troop : player_->state("guardSync")["troops"].clone().items()) {
		const Value &kind = table("guard_base")[troop["troopsID"]];
		Value &known = best[kind["camp"].toInt()];
		// Rarity outweighs a level below 100: rarity 4 at level 1 gives 401, rarity 3 at level 80
		// only 380.
		auto worth = [&](const Value &one) {
			return table("guard_base")[one["troopsID"]]["rarity"].toInt() * 100 + one["level"].toInt();
		};
		if (!known || worth(troop) > worth(known))
			known = troop;
	}
	return best;
}

void Steward::trainGuards()
{
	int64_t reserve = 0; // heroes come first, and ask for feats now and then
	constexpr int soon = 10;
	// Holds back the feats of ten levels, from the party's lowest on, for as many heroes as it
	// has: 20 a level for 5 heroes make 1,000. The first price of the skill lessons below comes on
	// top.
	for (int level = lowestLevel(); level < lowestLevel() + soon; level++)
		for (const server::Item &need : costs(table("hero_level")[level]["needRes"]))
			reserve += need.type == ResourceTypeEnum::FEAT ? need.count * int64_t(party().size()) : 0;
	for (int heroID : party())
		for (const Lesson &lesson : refinements(*player_->lord().hero(heroID)))
			reserve += lesson.kind == HeroGrowthEnum::SKILL ? lesson.price.front().count : 0;
	// The price of one point of experience, by which the points are multiplied below.
	const int64_t each = costs(table("guard_variable")[1]["needResource"]).front().count;
	std::vector<Value> order; // the best of each element, then those who will stand beside other teams
	for (auto [element, troop] : guards())
		order.push_back(troop);
	// Behind this index stand the guards who aren't the best of their element. The sort begins
	// here, so the best keep their lead and the others follow from the highest level down.
	size_t first = order.size();
	for (const Value &troop : player_->state("guardSync")["troops"].clone().items())
		if (std::ranges::none_of(order, [&](const Value &known) { return known["uniqueID"] == troop["uniqueID"]; }))
			order.push_back(troop);
	std::ranges::stable_sort(order.begin() + int64_t(first), order.end(), std::greater(),
							 [](const Value &troop) { return troop["level"].toInt(); });
	for (const Value &troop : order)
		for (int level = troop["level"].toInt(); hasTime(); level++) {
			// Growth 3 at level 12 reads row 312. The experience that a guard has already is taken
			// off on his first level alone, as he enters the following ones with none. A need of
			// 0, too few feats above the reserve or a refusal ends his training, and the next
			// guard is tried.
			const Value &row = table("guard_level")[table("guard_base")[troop["troopsID"]]["growth"].toInt() * 100 + level];
			int64_t need = row["expNeed"].toWhole() - (level == troop["level"].toInt() ? troop["levelExp"].toWhole() : 0);
			if (need <= 0 || count(ResourceTypeEnum::FEAT) < reserve + need * each ||
				!ask("guardTrain", Value::table({{"uniqueID", troop["uniqueID"]}, {"exp", need}}), 1))
				break;
		}
}

// --- battles

bool Steward::fight(Value begin)
{
	if (!begin["party"])
		begin.set("party", partyRecord());
	if (!ask("battleBegin", begin, battleSeconds))
		return false;
	// battleBegin leaves the opened fight in the player's state, and the report has to be made
	// from that one, with its seed.
	auto fight = engine::fromRecord<battle::Fight>(player_->state("battle")["open"]["fight"]);
	Value end = Value::table({{"sectionID", begin["sectionID"].toInt()}, {"btResult", honestReport(player_->world(), fight)}});
	Value answer = ask("battleEnd", end, 0);
	// Counted once a fight has begun, won or lost. winNext() and repeatStages() tell by it whether
	// a battle took place or was refused.
	day_.fights++;
	return answer["isWin"].toBool();
}

bool Steward::fightVersus(int battleType, const char *begin, const char *end, const Value &asked)
{
	if (!ask(begin, asked, battleSeconds))
		return false;
	// The opened fight comes from openVersus() here and not from the battle state, and it isn't
	// counted in day_.fights.
	Value open = server::openVersus(*player_, battleType, asked["sectionID"].toWhole());
	auto fight = engine::fromRecord<battle::Fight>(open["fight"]);
	Value answer = ask(end, Value::table({{"btResult", honestReport(player_->world(), fight)}}), 0);
	return answer["isWin"].toBool();
}

void Steward::openChapters()
{
	// A refusal costs no time, so no chapter is tested before he asks for it.
	for (auto [id, row] : table("main_chapter").entries())
		ask("pveUnlockChapter", Value::table({{"chapterID", id}}), 1);
}

// Outposts fall by a duel or to his team.
void Steward::outpost(int sectionID)
{
	// With a duelID the duel decides. With 0 there it is a battle, for which the opponent is asked
	// and the party set beforehand.
	if (int duelID = table("section_post")[sectionID]["duelID"].toInt()) {
		ask("duelSkip", Value::table({{"duelID", duelID}}), 15);
	} else if (ask("outpostOpponent", Value::table({{"sectionID", sectionID}}))) {
		ask("heroPartyReset", Value::table({{"partyType", 2}, {"index", 1}, {"party", partyRecord()}}), 1);
		fightVersus(BattleTypeEnum::OUTPOST, "outpostFight", "outpostFightEnd",
					Value::table({{"sectionID", sectionID}, {"index", 1}}));
	}
}

// Tries a stage for which he is strong enough by what the game tells; after a defeat only when he has grown.
bool Steward::winNext(int sectionID)
{
	constexpr int64_t enough = 90, grown = 104; // percent
	// A suggestion of 10,000 asks for 9,000. A stage lost with 9,500 is tried again from 9,880 on.
	// For one not yet lost lostWith_ gives 0, and the second test lets him pass.
	int64_t power = partyPower();
	if (power * 100 < table("main_section")[sectionID]["powerSug"].toWhole() * enough ||
		power * 100 < lostWith_[sectionID] * grown)
		return false;
	// Success is read from the number of stages won, because outposts go by other requests than
	// fight().
	int before = stagesWon();
	int fights = day_.fights;
	if (table("section_post")[sectionID])
		outpost(sectionID);
	else
		fight(Value::table({{"battleType", int(BattleTypeEnum::PVE_CHAPTER)}, {"sectionID", sectionID}}));
	// The power is noted only if a counted fight took place, so a refused stage and an outpost
	// leave no mark.
	if (stagesWon() == before && day_.fights > fights)
		lostWith_[sectionID] = power;
	return stagesWon() > before;
}

void Steward::campaign()
{
	// Goes over the chapters until a whole round wins nothing or the time is out. After a round
	// with a win he trains, so that the next one meets the following stages with greater strength.
	for (bool goesOn = true; goesOn && hasTime();) {
		goesOn = false;
		openChapters();
		const Value chapters = player_->state("pveSync")["chapters"].clone();
		for (const Value &chapter : chapters.items()) {
			if (hasTime() && chapter["status"] != complete)
				goesOn |= winNext(chapter["sectionID"].toInt());
			// Advanced stages are tried only beyond the last one passed, and only if they are open
			// to him.
			for (auto [normal, advanced] : table("main_chapter")[chapter["chapterID"]]["advanced"].entries())
				if (hasTime() && advanced.toInt() > chapter["advSectionID"].toInt() && isSectionOpen(*player_, advanced.toInt()))
					goesOn |= winNext(advanced.toInt());
			ask("pveProgressReward", Value::table({{"chapterID", chapter["chapterID"]}}));
		}
		if (goesOn)
			train();
	}
}

int Steward::stagesWon() const
{
	int won = 0;
	for (const Value &chapter : player_->state("pveSync")["chapters"].items()) {
		const Value &row = table("main_chapter")[chapter["chapterID"]];
		int place = 0;
		// The chapter names the stage at which he stands. Those before it are won, and it counts
		// itself only when the chapter is complete: at the third of five he has 2, after the fifth
		// 4 + 1.
		for (const Value &section : row["sectionPrg"].items()) {
			if (section == chapter["sectionID"])
				won += place + (chapter["status"] == complete);
			place++;
		}
		// Rests on ascending numbers: an advanced stage up to the last one passed is taken as won.
		for (auto [normal, advanced] : row["advanced"].entries())
			won += advanced.toInt() <= chapter["advSectionID"].toInt();
	}
	return won;
}

bool Steward::hasStageLeft() const
{
	size_t all = 0;
	for (const Value &row : table("main_chapter").items())
		all += row["sectionPrg"].size() + row["advanced"].size();
	return stagesWon() < int(all);
}

std::string Steward::nextStep()
{
	std::vector<Lesson> lessons = wishes();
	// An empty text means that neither a lesson nor a stage is left, which complaints() takes as
	// nothing to strive for.
	if (lessons.empty())
		return hasStageLeft() ? "a stage" : "";
	const Lesson &lesson = lessons.front();
	static constexpr const char *names[] = {"level", "quality", "skill", "limit", "talent"};
	std::string what = std::string("a hero's ") + names[lesson.kind] + " " + std::to_string(lesson.level), next;
	// Tells what he lacks: with a price of 500 and 380 at hand, 120 more. If he can pay for
	// everything, the step is told alone.
	for (const Item &need : lesson.price)
		if (player_->count(need) < need.count)
			next += (next.empty() ? "" : ", ") + std::to_string(need.count - player_->count(need)) + " " +
					std::string(engine::membersOf<ResourceTypeEnum>().name(need.type)) + " more for " + what;
	return next.empty() ? what : next;
}

// Stages that he has won bring more of everything, as long as there is stamina: the best one, without a battle if he has scrolls.
void Steward::repeatStages(bool withBattles)
{
	int best = 0;
	int64_t most = 0;
	// The best stage is the one with the greatest count in the third entry of rewardShow, among
	// those that he has passed and that aren't outposts. If there is none, best stays 0 and
	// nothing is repeated.
	for (auto [id, row] : table("main_section").entries())
		if (int64_t exp = costs(row["rewardShow"]).size() > 2 ? costs(row["rewardShow"])[2].count : 0;
			exp > most && !table("section_post")[id] && player_->hasDone(DeedEnum::STAGE_PASSED, id.toWhole()))
			best = id.toInt(), most = exp;
	// Adds up the stamina in the rewards of the levels up to his own. The difference before and
	// after a repeat tells what a new level has put back, which the store alone can't show.
	auto levelStamina = [this] {
		int64_t sum = 0;
		for (int level = 2; level <= player_->lord().playerLev; level++)
			for (const server::Item &thing : costs(table("player_level")[level]["reward"]))
				sum += thing.type == ResourceTypeEnum::PVE_STA ? thing.count : 0;
		return sum;
	};
	// A day already found endless starts at the limit, so the loop is skipped.
	int times = day_.isEndless ? mostRepeats : 0;
	for (; best && hasTime() && times < mostRepeats; times++) {
		int64_t stamina = count(ResourceTypeEnum::PVE_STA), given = levelStamina();
		Value sweep = Value::table({{"sectionID", best}, {"count", 1}});
		// A refused sweep falls back on a battle where that is allowed. If no fight was begun
		// either, he has to stop here: going on would count refusals as repeats and run up to the
		// limit.
		if (!ask("battleSweep", sweep, repeatSeconds)) {
			int before = day_.fights;
			if (withBattles)
				fight(Value::table({{"battleType", int(BattleTypeEnum::PVE_CHAPTER)}, {"sectionID", best}}));
			if (day_.fights == before)
				break;
		}
		given = levelStamina() - given;
		day_.repeats++;
		day_.staminaOfLevels += given;
		// The cost is what the store lost plus what a new level added: from 100 to 180 with 90
		// given, the stage cost 10.
		day_.staminaOfRepeats += stamina + given - count(ResourceTypeEnum::PVE_STA);
	}
	day_.isEndless |= times == mostRepeats;
}

// The events' own stages, one after another; each is tried once a sitting.
void Steward::events()
{
	if (!isOpen(18))
		return;
	const Value chapters = player_->state("activityChapterSync")["chapters"].clone();
	for (const Value &chapter : chapters.items()) {
		const Value &sections = table("activity_chapter")[chapter["chapterID"]]["sections"];
		// passed is the number of sections done, so he begins with the one behind it. One that
		// asks for more power or is lost ends this chapter, and the next chapter is tried.
		for (int place = chapter["passed"].toInt() + 1; hasTime() && place <= int(sections.size()); place++) {
			int sectionID = sections.at(place).toInt();
			if (partyPower() < table("activity_section")[sectionID]["powerSug"].toWhole() ||
				!fight(Value::table({{"battleType", int(BattleTypeEnum::ACTIVITY_CHAPTER)}, {"sectionID", sectionID}})))
				break;
		}
	}
	const Value adventure = player_->state("adventureDataSyn").clone();
	// With nothing passed yet he begins at the first section. Otherwise the flag turns true at the
	// section passed last, but only behind the fight, so that the one after it is the first to be
	// fought.
	bool isPassed = !adventure["passSectionID"];
	if (isOpen(73))
		for (const Value &section : table("adventure_chapter")[adventure["chapterID"]]["sections"].items()) {
			if (isPassed && hasTime() && count(ResourceTypeEnum::ADVENTURE_STA) > 0 &&
				!fight(Value::table({{"battleType", int(BattleTypeEnum::ADVENTURE_CHAPTER)}, {"sectionID", section}})))
				break;
			isPassed |= section == adventure["passSectionID"];
		}
}

void Steward::ladder()
{
	if (!isOpen(74) && !isOpen(22))
		return;
	// Both party types are set anew, as his best heroes may have changed since he was last here.
	ask("heroPartyReset", Value::table({{"partyType", 2}, {"index", 1}, {"party", partyRecord()}}), 1);
	ask("heroPartyReset", Value::table({{"partyType", 3}, {"index", 1}, {"party", partyRecord()}}), 1);
	while (hasTime() && count(ResourceTypeEnum::PVP_STA) > 0) {
		int64_t before = count(ResourceTypeEnum::PVP_STA);
		if (!ask("competitionMatch", Value::table({{"matchTimes", 3}}))["matchInfo"])
			break;
		fightVersus(BattleTypeEnum::COMPETITION, "competitionFight", "competitionFightEnd", Value::table({{"index", 1}}));
		// Stamina that hasn't fallen means that the fight took none, perhaps because it was
		// refused. Refusals take no time, so without this the loop could go round for ever; raid()
		// guards itself in the same way.
		if (count(ResourceTypeEnum::PVP_STA) == before)
			break;
	}
	for (auto [id, box] : table("competition_progress").entries())
		ask("competitionGetBox", Value::table({{"boxID", box["boxID"]}}));
}

void Steward::raid()
{
	while (hasTime() && count(ResourceTypeEnum::BOSS_STA) > 0) {
		int64_t before = count(ResourceTypeEnum::BOSS_STA);
		Value boss = ask("allianceBossInfoReq", Value::table(), 0);
		fight(Value::table({{"battleType", int(BattleTypeEnum::ALLIANCE_BOSS)}, {"bossID", boss["bossID"].toInt()}}));
		if (count(ResourceTypeEnum::BOSS_STA) == before)
			break;
	}
	ask("allianceBossRewardReq");
}

// The levels of the ranked challenge that are meant for his power, as far as he comes.
void Steward::challenge()
{
	if (!isOpen(18))
		return;
	for (auto [chapterID, row] : table("activity_challenge").entries()) {
		// Read once before the battles, so what he wins from here on is known by goesOn alone. A
		// refusal leaves info empty, and no level of this chapter is tried.
		const Value info = ask("challengeSectionInfo", Value::table({{"chapterID", chapterID}}), 0);
		auto isWon = [&](const Value &sectionID) {
			for (const Value &one : info["sections"].items())
				if (one["sectionID"] == sectionID && one["passCount"].toInt() > 0)
					return true;
			return false;
		};
		int number = 0;
		for (const Value &level : row["levels"].items()) {
			number++;
			bool goesOn = info && partyPower() >= level["powerRec"].at(1).toWhole();
			// Sections that he won before count at once and take no time. The first one that is
			// lost, or for which no time is left, stops the rest of the level. The next level
			// starts afresh and is judged by its own power.
			for (const Value &sectionID : level["sections"].items())
				goesOn =
					goesOn && (isWon(sectionID) ||
							   (hasTime() && fight(Value::table({{"battleType", int(BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER)},
																 {"sectionID", sectionID}}))));
			if (goesOn)
				ask("challengePassReward", Value::table({{"chapterID", chapterID}, {"level", number}}));
		}
	}
}

// Once a day, with his party, and with all others in as many teams as he may lead.
void Steward::titan()
{
	Value info = isOpen(75) && titanDay_ != player_->world().today() ? ask("mythBossMainInfo") : Value();
	if (!info)
		return;
	// Noted only after the info has come, so a refusal leaves the day's later sittings free to try
	// again.
	titanDay_ = player_->world().today();
	constexpr size_t places = 5;
	std::vector<int> members = party();
	std::vector<Hero> others;
	for (const Hero &hero : player_->lord().heroInfos)
		if (std::ranges::find(members, hero.heroID) == members.end())
			others.push_back(hero);
	std::ranges::stable_sort(others, std::greater(), &Hero::combat);
	auto lead = [&](int team, const Value &party) {
		return bool(ask("heroPartyReset", Value::table({{"partyType", 6}, {"index", team}, {"party", party}})));
	};
	for (int team = 1; !members.empty(); team++) {
		Value party = partyRecord(members);
		if (team > 1)
			party.set("troopInfos", Value::list()); // the guards stand beside the first ones
		if (!lead(team, party)) {                   // one of them is in another team still
			// Empties the teams behind this one until a request is refused, which frees heroes who
			// still stand there from an earlier day. If he can't lead this team even then, it is
			// taken as one more than he may have, and he is done.
			for (int other = team + 1; lead(other, Value::table({{"heroInfos", Value::list()}})); other++)
				;
			if (!lead(team, party))
				return;
		}
		fight(Value::table({{"battleType", int(BattleTypeEnum::MYTH_BOSS)},
							{"titanID", info["titanID"]},
							{"hard", 2},
							{"teamIdx", team},
							{"party", party}}));
		members.clear();
		// The later teams take the five strongest who are left: 12 others make teams of 5, 5 and
		// 2. When nobody is left, members stays empty and the outer loop ends.
		for (; !others.empty() && members.size() < places; others.erase(others.begin()))
			members.push_back(others.front().heroID);
	}
}

// --- the city

void Steward::collect()
{
	constexpr int kinds = 3, most = 50;
	Value uses = Value::list();
	// One request asks for three kinds, with a count of 50 each, and carries the number after that
	// of the last batch.
	for (int type = 1; type <= kinds; type++)
		uses.push(Value::table({{"collectType", type}, {"count", most}, {"miracleTimes", 1}}));
	Value batch = player_->state("collectSync")["batch"].toWhole() + 1;
	ask("collectContinual", Value::table({{"batch", batch}, {"uses", uses}}), 10);
	if (isOpen(53))
		ask("sentryTowerCollect");
	ask("checkIn");
	while (player_->count({.type = ResourceTypeEnum::ITEM, .id = 226100001}) > 0 &&
		   ask("checkIn", Value::table({{"isSenior", true}})))
		if (player_->state("checkInSync")["seniorCount"].toInt() > 0)
			break; // a reward comes with the day's first one
}

// All that waits somewhere.
void Steward::claim()
{
	Player &player = *player_;
	ask("cycleQuestReward");
	ask("cycleActiveReward");
	// A reward can complete another mission or open the next chapter, so the round is repeated
	// until it brings nothing more.
	for (bool goesOn = true; goesOn;) {
		goesOn = false;
		const Value chapter = player.state("missionChapterSync").clone();
		Value index = Value::table({{"chapterIndex", chapter["chapterIndex"]}});
		for (const Value &quest : chapter["missions"].items())
			if (isState(quest, QuestStateEnum::COMPLETE))
				goesOn |= bool(ask("missionReward", Value::table({{"questID", quest["questID"]}})));
		// The single | sends both requests. With || a granted chapter reward would keep the next
		// chapter from being asked for in this round.
		goesOn |= bool(ask("missionChapterReward", index)) | bool(ask("missionNextChapter", index));
		const Value achievements = player.state("achievementDataSync")["achievementData"].clone();
		for (const Value &one : achievements.items())
			if (isState(one, QuestStateEnum::COMPLETE))
				goesOn |= bool(ask("reqGetAchievementReward", Value::table({{"achievementID", one["curAchievementID"]}})));
	}
	// What isn't due is refused and takes no time, so the rows aren't tested first.
	for (auto [id, row] : table("growth_fund_class").entries())
		ask("growthFundReward", Value::table({{"mainId", id}}));
	for (const Value &pass : player.state("syncBattlePassData")["battlePass"].clone().items())
		ask("reqGetBattlePassAllReward", Value::table({{"activityID", pass["activityID"]}}));
	const Value chests = player.state("bountyChestSync")["chests"].clone();
	for (const Value &chest : chests.items())
		ask("bountyChestReward", Value::table({{"index", chest["index"]}}));
	const Value path = player.state("prosperSync").clone();
	for (const char *list : {"dailyList", "seasonList"})
		for (const Value &quest : path[list].items())
			if (isState(quest, QuestStateEnum::COMPLETE))
				ask("prosperFinishQuest", Value::table({{"questID", quest["questID"]}}));
	ask("prosperLvReward");
	ask("prosperLastReward", Value::table(), 0);
	const Value weekly = player.state("limitedTimeSync")["activitys"].clone();
	for (const Value &event : weekly.items())
		for (const Value &quest : event["tasks"].items())
			if (isState(quest, QuestStateEnum::COMPLETE))
				ask("limitedTimeReward", Value::table({{"activityID", event["activityID"]}, {"questID", quest["questID"]}}));
	const Value monthly = player.state("activityTaskDataSync")["activityData"].clone();
	for (const Value &event : monthly.items())
		for (const Value &quest : event["questData"].items())
			if (isState(quest, QuestStateEnum::COMPLETE))
				ask("reqGetActivityTaskReward",
					Value::table({{"activityID", event["activityID"]}, {"questID", quest["questID"]}}));
	const Value boards = player.state("activityBoardDataSync")["boardData"].clone();
	for (const Value &board : boards.items())
		for (const Value &square : board["squareDataList"].items())
			ask("reqGetSquareReward",
				Value::table({{"activityID", board["activityID"]}, {"boardID", board["boardID"]}, {"index", square["index"]}}));
	for (auto [type, month] : table("activity_monthly").entries()) {
		bool isCovered = false; // the keys that are left open the box
		// Read from the state as it stands now and not from the clone above, because the squares
		// just claimed have changed it.
		for (const Value &board : player.state("activityBoardDataSync")["boardData"].items())
			for (const Value &square : board["squareDataList"].items())
				isCovered |= board["activityID"] == month["activityID"] && square["state"] == int(BoardStateEnum::DEFAULT);
		while (!isCovered && ask("reqOpenMonthBox", Value::table({{"activityID", month["activityID"]}, {"monthType", type}})))
			;
	}
	const Value groups = player.state("cycleTimeSync")["groups"].clone();
	for (const Value &group : groups.items()) {
		while (ask("cycleTimeOpen", Value::table({{"groupID", group["groupID"]}, {"times", 1}})))
			;
		while (ask("cycleTimeOpen", Value::table({{"groupID", group["groupID"]}, {"times", 0}})))
			;
	}
}

// Packs are opened; potions are drunk when nothing else is left to do.
void Steward::useThings()
{
	constexpr int levels = 3; // that the store should last for
	std::map<int, int64_t> enough{
		{ResourceTypeEnum::GOLD, 100'000}, {ResourceTypeEnum::FOOD, 100'000}, {ResourceTypeEnum::PVE_STA, 500}};
	// The store should cover the next lesson three times on top of the base: if it costs 40,000
	// gold, 220,000 are enough. Prices of kinds without an entry are ignored.
	if (std::vector<Lesson> lessons = wishes(); !lessons.empty())
		for (const Item &need : lessons.front().price)
			if (enough.contains(need.type))
				enough[need.type] += need.count * levels;
	// Goes over a copy, since using one thing may change the store while he walks through it.
	for (auto [id, count] : std::map(player_->items())) {
		const Value &row = table("item_base")[Value(id)], &contents = row["parameter"];
		if (count < 1 || !(row["activeUse"] == 1 || row["activeUse"] == 2 || row["activeUse"] == 7) || row["days"])
			continue;
		// Only a thing with a single content gets a type; that content holds its type at 1 and its
		// amount at 3. Others keep 0, which has no entry in enough, and are opened without regard
		// to the store.
		int type = contents.size() == 1 ? contents.at(1).at(1).toInt() : 0;
		if (enough.contains(type)) { // of sacks and cakes he opens as many as he needs
			// With 45,000 missing, sacks of 10,000 are opened 4 + 1 times. Exactly 40,000 give 5
			// as well, and a store that is just full still takes one. An amount of 0 is raised to
			// 1 for the division.
			int64_t each = std::max<int64_t>(contents.at(1).at(3).toWhole(), 1), missing = enough[type] - this->count(type);
			if (missing < 0)
				continue;
			count = std::min(count, missing / each + 1);
		}
		// A maxUse of 0 sets no limit; another value cuts what goes into this one request.
		int64_t most = row["maxUse"].toWhole();
		ask("itemUse",
			Value::table(
				{{"items", Value::list({Value::table({{"itemCfgID", id}, {"num", most ? std::min(most, count) : count}})})},
				 {"indexes", Value::list({1})}}));
	}
}

// Shards call a hero, whom he calls once.
void Steward::callHeroes()
{
	for (auto [id, count] : std::map(player_->items())) {
		// A thing whose parameter leads to no row can't be put together and is passed over. The
		// product holds the hero's number at 2.
		const Value &whole = table("item_synthesis")[table("item_base")[Value(id)]["parameter"]];
		if (whole && !player_->lord().hero(whole["product"].at(2).toInt()))
			ask("itemSynthesis", Value::table({{"itemCfgID", id}, {"num", 1}}));
	}
}

// The library: whoever knows least reads, on as many seats as there are.
void Steward::study()
{
	if (!isOpen(39))
		return;
	Player &player = *player_;
	const Value before = player.state("academyDataAllNtc").clone();
	// Seats are emptied and the traveller is called back first, so that these heroes are free for
	// the new round. The level and further seats come before posNum is read below, or new seats
	// would stay empty.
	for (const Value &seat : before["academyData"].items())
		ask("academyEndReadBook", Value::table({{"posIDs", Value::list({seat["posID"]})}}), 1);
	if (before["tourData"])
		ask("academyOverAbroad", Value::table({{"heroID", before["tourData"]["heroID"]}}));
	ask("academyLevelUp");
	while (ask("academyBuyPos"))
		;
	std::vector<std::pair<int64_t, int>> readers;
	for (int heroID : party()) {
		// Whoever isn't among the ministers has knowledge 0 and comes to the front. Heroes outside
		// the party get INT64_MAX and so read last, by their number.
		int64_t knowledge = 0;
		for (const Minister &one : ministers(player))
			knowledge = one.heroID == heroID ? one.heroLv : knowledge;
		readers.emplace_back(knowledge, heroID);
	}
	for (const Hero &hero : player.lord().heroInfos)
		if (std::ranges::find(readers, hero.heroID, &std::pair<int64_t, int>::second) == readers.end())
			readers.emplace_back(INT64_MAX, hero.heroID);
	std::ranges::sort(readers);
	if (!readers.empty()) {
		ask("academyAbroad", Value::table({{"heroID", readers.front().second}}));
		if (int64_t books = player.count({.type = ResourceTypeEnum::ITEM, .id = knowledgeBook}))
			ask("academyUseKnowledgeItem", Value::table({{"heroID", readers.front().second}, {"num", books}}));
	}
	// The seat moves on only when its reader was accepted; a refused hero leaves it to the next
	// one. Seats count from 1.
	int seats = player.state("academyDataAllNtc")["posNum"].toInt(), seat = 1;
	for (auto [knowledge, heroID] : readers)
		if (seat <= seats)
			seat += bool(ask("academyStartReadBook",
							 Value::table({{"dispatchData", Value::list({Value::table({{"posID", seat}, {"heroID", heroID}})})}}),
							 1));
	ask("academyGetShow");
}

// Crystals buy knowledge: books are read at once, and the next ones begun.
void Steward::hurryStudies()
{
	// Compared before each book and not after it, so the last one may take the store below 400.
	constexpr int64_t reserve = 400;
	while (isOpen(39) && hasTime() && count(ResourceTypeEnum::CRYSTAL) > reserve) {
		const Value seats = player_->state("academyDataAllNtc")["academyData"].clone();
		bool isRead = false;
		for (const Value &seat : seats.items())
			isRead |= count(ResourceTypeEnum::CRYSTAL) > reserve &&
					  ask("academyPromptlyOver", Value::table({{"posID", seat["posID"]}}));
		if (!isRead)
			return;
		// study() clears the finished seats and begins new books, so that the next round finds
		// something to hurry; council() then tries for higher posts. A round in which no book was
		// finished ends the loop.
		study();
		council();
	}
}

void Steward::council()
{
	if (!isOpen(23))
		return;
	for (const Minister &one : ministers(*player_))
		while (ask("councilPositionLvUp", Value::table({{"heroID", one.heroID}})))
			;
	for (auto [post, row] : table("council_position").entries())
		ask("councilPositionReward", Value::table({{"rewardID", post}}));
	std::vector<int> heroes; // who has a place keeps it
	for (const Hero &hero : player_->lord().heroInfos)
		if (!placeOf(*player_, hero.heroID))
			heroes.push_back(hero.heroID);
	// A hero leaves the list only when his place is granted; after a refusal the same one is
	// offered for the next place. They are taken from the end of the list, and a place for which
	// placeShare() gives something is passed over.
	for (int place : {31, 32, 33, 71, 72, 74, 80, 98})
		if (!placeShare(*player_, place) && !heroes.empty() &&
			ask("dispatchHero", Value::table({{"dispatchType", place}, {"heroID", heroes.back()}})))
			heroes.pop_back();
}

void Steward::visit()
{
	if (!isOpen(36))
		return;
	// Up to 10 orders are used in one request, before the visits, which then go on until one is
	// refused or the time is out.
	if (int64_t orders = player_->count({.type = ResourceTypeEnum::ITEM, .id = visitOrder}))
		ask("visitRecoverSta", Value::table({{"count", std::min<int64_t>(orders, 10)}}));
	while (hasTime() && ask("visitBuilding", Value::table({{"areaID", 0}}), visitSeconds))
		;
	for (auto [id, box] : table("visit_activity").entries())
		ask("visitActiveBox", Value::table({{"boxID", id}}));
	const Value wanted = ask("visitWanted");
	for (const Value &one : wanted["list"].items())
		ask("visitCapture", Value::table({{"id", one["id"]}}));
}

void Steward::nursery()
{
	if (!isOpen(16))
		return;
	const Value places = player_->state("childSync")["bagUnlockNum"];
	if (places.toInt() < 3)
		ask("childUnlockBag");
	const Value children = player_->state("childSync")["childs"].clone();
	for (const Value &child : children.items()) {
		Value one = Value::table({{"uniqueID", child["uniqueID"]}});
		// The quick training is asked for first; single ones follow in either case, until one is
		// refused or the time is out.
		ask("childTrain", Value::table({{"uniqueID", child["uniqueID"]}, {"isQuick", true}}));
		while (hasTime() && ask("childTrain", one, 1))
			;
		// The thousands of a gift's number tell its phase: row 2003 belongs to phase 2. The first
		// gift that is accepted ends the search.
		for (auto [gift, row] : table("child_gift").entries())
			if (gift.toInt() / 1000 == child["phase"].toInt() &&
				ask("childPhaseGift", Value::table({{"uniqueID", child["uniqueID"]}, {"giftRow", gift}})))
				break;
		ask("childLeadTroops", one);
	}
}

void Steward::carriages()
{
	if (!isOpen(30001)) // carriages have a number of their own
		return;
	const Value queues = player_->state("diplomacySync")["queues"].clone();
	for (const Value &carriage : queues.items()) {
		Value asked = Value::table({{"queueIndex", carriage["index"]}});
		ask("diplomacyOpen", asked);
		// Heroes are offered in the order of the list until one is accepted. The record is used
		// again with another heroID, while the queue stays the same.
		for (const Hero &hero : std::vector(player_->lord().heroInfos)) {
			asked.set("heroID", hero.heroID);
			if (ask("diplomacyDispatch", asked))
				break;
		}
	}
}

// He joins the largest one that lets him in, and does his part.
void Steward::alliance()
{
	if (!isOpen(25))
		return;
	if (!player_->lord().allianceID) {
		Value found = ask("allianceFastJoin");
		ask("allianceJoin", Value::table({{"aid", found["allianceInfo"]["aid"]}}));
		ask("allianceFirstReward");
	}
	raid();
	ask("alliancePresentRecv");
	// The skip and the reward below both need the duelID of this answer, so the info is asked for
	// first.
	Value duel = ask("allianceDuelInfo", Value::table(), 1)["info"];
	ask("allianceDuelInspire", Value::table({{"isFree", true}}));
	ask("duelSkip", Value::table({{"duelID", duel["duelID"]}}), 15);
	ask("duelReward", Value::table({{"duelID", duel["duelID"]}}));
	ask("allianceDuelActiveReward");
}

} // namespace month
