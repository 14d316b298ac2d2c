/*
 * Fights ordered batches one at a time. order() queues a request, and update() both reports a
 * batch that is over and starts the next one through start(). The battles call back into the
 * batch's tales, which are moved to told_ only once all is over. Units, configuration and names
 * come from one set of rules, rebuilt when the game's hero table is replaced.
 */
#include "app/game/developer/workshop/BattleTrials.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "battle/BattleTables.h"
#include "battle/BattleTale.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/Json.h"

namespace game {

namespace {

Value tables()
{
	return battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); });
}

using Names = std::map<int, std::string>;
std::shared_ptr<const Names> namesOf(const char *table)
{
	auto names = std::make_shared<Names>();
	for (auto [id, row] : gConfig->getServerTable(table).entries())
		(*names)[id.toInt()] = i18n(row["name"]);
	return names;
}
std::function<std::string(int)> reader(std::shared_ptr<const Names> names)
{
	// Holds the map itself, so a reader goes on working after the rules have been rebuilt. An id
	// without a name is given as its number.
	return [names = std::move(names)](int id) {
		auto found = names->find(id);
		return found == names->end() ? std::to_string(id) : found->second;
	};
}

// All that trials read, made once for the tables that the game has.
struct Rules {
	Value known; // one of them: when it is another, they have been read again
	battle::BattleUnitUtils units{tables()};
	std::shared_ptr<const battle::BattleConfig> config = std::make_shared<const battle::BattleConfig>(tables());
	std::shared_ptr<const Names> heroes = namesOf("hero_template"), skills = namesOf("skill_active"),
								 buffs = namesOf("skill_buff");
};
const Rules &rules()
{
	// The hero table stands for all tables: if it is another object than at the last reading,
	// everything is made anew. That ends the life of the old Rules, so a reference from here or
	// from units() must not be kept across a change of tables.
	static std::optional<Rules> made;
	if (Value heroes = gConfig->getServerTable("hero_template"); !made || !made->known.is(heroes))
		made.emplace().known = heroes;
	return *made;
}

} // namespace

// The tales stand before the battles, whose threads write them.
struct BattleTrials::Batch {
	struct Tale {
		battle::BattleTale teller;
		std::vector<std::string> lines;
	};
	std::vector<Tale> tales{size_t(toldBattles)};
	// Declared last and therefore destroyed first, while the tales still exist.
	std::unique_ptr<battle::BattleBatch> battles;
};

const battle::BattleUnitUtils &BattleTrials::units()
{
	return rules().units;
}

void BattleTrials::order(const Value &request)
{
	waiting_.push_back(request);
	// Starts the batch at once if nothing is running, instead of with the next frame.
	update();
}

void BattleTrials::start(const Value &request)
{
	auto read = [&](const char *field) { return Json::fromStored(Json::decode(request[field].text()).value); };
	Value attacker = read("attacker"), defender = read("defender");
	Value setting = Value::table({{"weightConfig", read("weightConfig")},
								  {"cdCounterInit", read("cdCounterInit")},
								  {"fieldIDs", request["fieldIDs"]},
								  {"formulaBattleType", request["formulaBattleType"]}});
	// Has to exist before the order is built, since the callback below keeps its address. That is
	// a plain pointer, because a shared one would let the batch own itself.
	running_ = std::make_shared<Batch>();
	for (Batch::Tale &tale : running_->tales) {
		tale.teller.nameOf = reader(rules().heroes);
		tale.teller.skillOf = reader(rules().skills);
		tale.teller.buffOf = reader(rules().buffs);
	}
	constexpr int most = 1'000'000;
	// times is held between 1 and most: 0 becomes 1, and 2,500,000 becomes 1,000,000.
	battle::BattleBatch::Order order{.record = battle::makeTrial(units(), attacker, defender, setting),
									 .times = int(std::clamp(request["times"].toReal(1), 1.0, double(most))),
									 .plan = battle::AssistantPlan::of(attacker["gemBoardAIparam"], attacker["heroAIparam"]),
									 .told = toldBattles,
									 .tell = [batch = running_.get()](int number, const Value &root) {
										 // Battles are numbered from 1, so battle 1 writes
										 // tales[0]. Each has a tale of its own and the vector is
										 // never resized, so the threads do not meet in one entry.
										 Batch::Tale &tale = batch->tales[size_t(number) - 1];
										 tale.lines.push_back(tale.teller.tell(root));
									 }};
	running_->battles = std::make_unique<battle::BattleBatch>(rules().config, std::move(order));
}

void BattleTrials::update()
{
	if (running_ && running_->battles->isOver()) {
		// The figures and the tales are taken before reset() destroys the batch.
		Value battleData = running_->battles->figures().record();
		told_.clear();
		// Battles that told nothing are left out, so a batch of 3 gives at most 3 lists.
		for (Batch::Tale &tale : running_->tales)
			if (!tale.lines.empty())
				told_.push_back(std::move(tale.lines));
		// Comes before send(), because a listener may order another batch. That calls update()
		// again, which would otherwise find the same batch over and report it a second time.
		running_.reset();
		send("MESSAGE_TEST_BATTLE_AI_TEST", {{"battleData", battleData}});
	}
	// Checked anew, since a listener may have started a batch in the meantime.
	if (!running_ && !waiting_.empty()) {
		Value next = waiting_.front();
		waiting_.pop_front();
		start(next);
	}
}

void BattleTrials::clear()
{
	// Waiting requests go as well, and no message tells the end of a batch dropped here.
	waiting_.clear();
	running_.reset();
	told_.clear();
}

BattleTrials::Progress BattleTrials::progress() const
{
	return running_ ? Progress{running_->battles->done(), running_->battles->times()} : Progress{};
}

Value BattleTrials::actionLists() const
{
	Value lists = Value::list();
	for (auto &lines : told_)
		lists.push(Value(lines));
	return lists;
}

} // namespace game
