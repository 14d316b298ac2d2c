/*
 * Treasury opens "collectSync" with one Collect for each kind of income, brings the collections up
 * to date with the clock, and writes them back by save() or keep(). A handler first takes
 * collections with count(), which says how many there really were, and passes that number to
 * collect(), which pays the sum and announces the next miracle. Batches from the client carry
 * growing numbers, so one sent twice is paid once. Deeds are told after the state has been kept.
 */
#include "server/CityEnum.h"
#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/attributes.h"
#include "server/campaign.h"
#include "server/council.h"
#include "server/income.h"
#include "server/luck.h"
#include "server/vip.h"

#include <algorithm>

// The kingdom's income: taxes, the harvest and training, collected as often as they have come in.
//
// The client shows each collection at once and sends them by the batch. A miracle, which brings more, is announced before it
// happens, so that the client can show that too; who doesn't use it yet keeps it.
namespace server {

namespace {

// The state of one kind of income. remainTime carries the next time that CollectTimes works with,
// from one opening to the following one.
struct Collect {
	int collectType = 0;
	int64_t times = 0, maxTimes = 0, remainTime = 0;
	int miracleType = 0; // of the next collection
	FIELDS(collectType, times, maxTimes, remainTime, miracleType)
};

// One post for each type, in the order of the types, as sources() reads it at type - 1.
constexpr int posts[] = {31, 32, 33}; // whose heroes add to it

class Treasury {
public:
	explicit Treasury(Player &of) : player(of)
	{
		auto kept = engine::fromRecord<std::vector<Collect>>(state_["collects"]);
		// Goes through the types in order, so that of() can find each at type - 1. A type not kept
		// yet starts with all its collections; the maximum is worked out anew each time, and a
		// count of 0 uses nothing but lets the clock catch up.
		for (int type = CollectionTypeEnum::TAX; type <= CollectionTypeEnum::TRAIN; type++) {
			auto known = std::ranges::find(kept, type, &Collect::collectType);
			int64_t most = sources(type).maxTimes();
			all_.push_back(known != kept.end() ? *known : Collect{.collectType = type, .times = most});
			all_.back().maxTimes = most;
			count(all_.back(), 0);
		}
	}

	// Every condition of the row has to be met. A type without a row is closed, and one without
	// conditions is open.
	bool isOpen(int type) const
	{
		const Value &row = rowOf(type);
		bool isOpen = bool(row);
		for (const Value &condition : row["unlock"].items())
			isOpen = isOpen && isMet(player, condition);
		return isOpen;
	}
	const Value &rowOf(int type) const { return player.world().table("collect")[type]; }
	Collect &of(int type) { return all_[size_t(type) - 1]; }

	IncomeSources sources(int type) const
	{
		constexpr int shares[] = {AttributeTypeEnum::TAX_COLLECT_EX_PRECENT, AttributeTypeEnum::HARVEST_COLLECT_EX_PRECENT,
								  AttributeTypeEnum::TRAIN_COLLECT_EX_PRECENT};
		World &world = player.world();
		return {.type = type,
				.base = rowOf(type),
				.stage = world.table("main_section")[player.lord().battleGress],
				.milestones = world.table("kingdom_power"),
				.highestPower = player.state("kingdomPowerSync")["highest"].toWhole(),
				.percent = placeShare(player, posts[type - 1]) * 100 + attributeOf(player, shares[type - 1]),
				.value = attributeOf(player, shares[type - 1] + 1)};
	}

	// Tells how many there were.
	int64_t count(Collect &one, int64_t uses)
	{
		// Works on a copy of the three numbers and writes back the two that change. The interval
		// is at least a second, also when the row names none.
		CollectTimes times{one.times, one.maxTimes, one.remainTime,
						   std::max<int64_t>(1, rowOf(one.collectType)["seconds"].toWhole())};
		int64_t used = times.use(uses, player.now());
		one.times = times.times;
		one.remainTime = times.next;
		return used;
	}

	// What so many collections bring, the first ones with the announced miracle; the next miracle may be announced then.
	struct Once {
		int miracle;
		int64_t value;
	};
	std::vector<Once> collect(int type, int64_t uses, bool withMiracles, bool drawsEach)
	{
		Collect &one = of(type);
		int64_t total = sources(type).total(), sum = 0;
		std::vector<Once> brought;
		for (int64_t i = 0; i < uses; i++) {
			// The announced miracle is taken and cleared in one step. Without drawsEach only the
			// first collection may use one, and a miracle drawn after it waits for the next
			// request; without withMiracles the announced one stays as it is.
			int miracle = withMiracles && (i == 0 || drawsEach) ? std::exchange(one.miracleType, 0) : 0;
			int64_t value = miracle ? withMiracle(total, player.world().table("miracle")[miracle]["addIncome"].toWhole()) : total;
			brought.push_back({miracle, value});
			sum += value;
			// Draws after each collection as long as none is announced. With drawsEach the
			// following collection can use it at once.
			if (!one.miracleType)
				one.miracleType = draw(type);
		}
		if (uses == 0)
			return {};
		const Value &resource = rowOf(type)["resource"];
		player.give({{.type = resource.at(1).toInt(), .id = resource.at(2).toWhole(), .count = sum}});
		return brought;
	}

	void save() { state_.set("collects", engine::toRecord(all_)); }
	void keep(const std::vector<int> &failTypes = {}) // and tells the client
	{
		save();
		// A clone, so that failTypes goes to the client without being stored in the state.
		Value change = state_.clone();
		if (!failTypes.empty())
			change.set("failTypes", failTypes);
		player.push("collectChange", change);
	}

	// Has to stand before state_, whose initializer uses it: members are initialized in the order
	// of their declaration.
	Player &player;

private:
	int draw(int type)
	{
		// The counter is stored with the player, so each draw gets its own random numbers. The
		// miracles are tried in the order of the row, and the first to succeed ends the draw.
		Value luck = player.state("collectLuck");
		int64_t times = luck["times"].toWhole() + 1;
		luck.set("times", times);
		battle::NRand random = luckOf(player, "taxes", times);
		for (const Value &one : rowOf(type)["miracles"].items())
			if (random.chance(vipChance(one.at(2).toInt(), player.lord().vipLv)))
				return one.at(1).toInt();
		return 0;
	}

	Value state_ = player.state("collectSync");
	std::vector<Collect> all_;
};

void tellDeeds(Player &player, const std::map<int, int64_t> &collected)
{
	for (auto [type, count] : collected)
		if (count)
			player.happened({.what = DeedEnum::COLLECTED, .count = count, .which = type});
}

Answer collectContinual(Player &player, const Value &asked)
{
	Treasury treasury(player);
	Value state = player.state("collectSync");
	int64_t batch = asked["batch"].toWhole(), known = state["batch"].toWhole();
	constexpr int64_t mostRefused = 100000; // between two that are counted
	std::vector<int> failTypes;
	std::map<int, int64_t> collected;
	// Numbers may skip, as a refused batch isn't counted, but not by more than this. With 5 known,
	// 7 is taken, and 5 again only brings the state.
	if (batch > known + mostRefused)
		return Answer::refused("WRONG_PARAMETER");
	if (batch > known) { // else it has been counted, and the client hasn't heard of it
		for (const Value &use : asked["uses"].items()) {
			int type = use["collectType"].toInt();
			int64_t count = use["count"].toWhole();
			if (type < CollectionTypeEnum::TAX || type > CollectionTypeEnum::TRAIN || count < 1)
				return Answer::refused("WRONG_PARAMETER");
			// A closed type yields 0, which gives nothing and puts it among the failed ones, as
			// does a count that is more than there were.
			int64_t used = treasury.isOpen(type) ? treasury.count(treasury.of(type), count) : 0;
			treasury.collect(type, used, use["miracleTimes"].toWhole() > 0, false);
			collected[type] += used;
			if (used < count)
				failTypes.push_back(type);
		}
		// Set before keep(), so that the client gets the number together with the new state.
		state.set("batch", batch);
	}
	treasury.keep(failTypes);
	tellDeeds(player, collected);
	return {};
}

Answer collectQuick(Player &player, const Value &)
{
	if (attributeOf(player, AttributeTypeEnum::QUICK_COLLECT) <= 0)
		return Answer::refused("COLLECT_QUICK_LOCKED");
	Treasury treasury(player);
	Value pages = Value::list();
	std::map<int, int64_t> collected;
	for (int type = CollectionTypeEnum::TAX; type <= CollectionTypeEnum::TRAIN; type++) {
		Collect &one = treasury.of(type);
		// Takes all there are. Each of them may use a miracle, also one drawn just before, and
		// gets its own entry in the answer.
		int64_t used = treasury.isOpen(type) && one.times > 0 ? treasury.count(one, one.times) : 0;
		if (!used)
			continue;
		Value results = Value::list();
		for (auto &once : treasury.collect(type, used, true, true))
			results.push(Value::table(
				{{"triggerMiracle", once.miracle > 0}, {"collectValue", once.value}, {"miracleType", once.miracle}}));
		pages.push(Value::table({{"collectionType", type}, {"result", results}}));
		collected[type] = used;
	}
	treasury.keep();
	tellDeeds(player, collected);
	return Value::table({{"resultData", pages}});
}

Answer collectRecover(Player &player, const Value &asked)
{
	int64_t count = asked["count"].toWhole();
	constexpr int64_t most = 999;
	Treasury treasury(player);
	// The way is looked for in all open types, and the first that fits is paid and answers. Its
	// cost is multiplied by the count: 3 times a way of 2 things costs 6.
	for (int type = CollectionTypeEnum::TAX; type <= CollectionTypeEnum::TRAIN; type++)
		for (const Value &way : treasury.rowOf(type)["recoverItems"].items()) {
			if (way["recoverID"] != asked["recoverID"] || count < 1 || count > most || !treasury.isOpen(type))
				continue;
			std::vector<Item> cost = costs(Value::list({way["item"]}));
			for (Item &item : cost)
				item.count *= count;
			if (!player.pay(cost))
				return Answer::refused("NOT_ENOUGH");
			treasury.of(type).times += count;
			// Lets the clock take in the new number before it is kept.
			treasury.count(treasury.of(type), 0);
			treasury.keep();
			return {};
		}
	return Answer::refused("WRONG_PARAMETER");
}

// Only brings the state up to date: the login sends it.
void load(Player &player)
{
	Treasury(player).save();
}

// A stronger kingdom collects more often.
void heard(Player &player, const Happening &deed)
{
	// Opening the Treasury works out the new maximum from the power. For a player who is away,
	// load() does that at the next login.
	if (deed.what == DeedEnum::KINGDOM_POWER && player.isOnline())
		Treasury(player).keep();
}

const Register collect{
	{.name = "collect",
	 .requests = {{"collectContinual", collectContinual}, {"collectQuick", collectQuick}, {"collectRecover", collectRecover}},
	 .load = load,
	 .heard = heard}};

} // namespace

} // namespace server
