#include "server/Feature.h"

#include "engine/base/Log.h"
#include "engine/files/Table.h"
#include "server/bag.h"
#include "server/recovery.h"

#include <algorithm>
#include <charconv>

namespace server {

namespace {

// Kinds of Item; below them all are resources, whose id is 10000 more.
enum Kind { heroKind = 98, itemKind = 99, heroInstanceKind = 200 };
constexpr int64_t firstResource = 10000;

void tellAmount(Player &player, const Item &item, DeedEnum::Number ofItem, DeedEnum::Number ofResource)
{
	bool isItem = item.type == itemKind;
	int64_t id = item.id || isItem ? item.id : firstResource + item.type;
	if (item.count > 0)
		player.happened({.what = isItem ? ofItem : ofResource, .count = item.count, .which = id});
}

std::vector<Feature> &registered()
{
	static std::vector<Feature> all;
	return all;
}

} // namespace

Register::Register(Feature feature)
{
	auto &all = registered();
	auto at = std::upper_bound(all.begin(), all.end(), feature, [](auto &a, auto &b) { return a.name < b.name; });
	all.insert(at, std::move(feature));
}

const std::vector<Feature> &features()
{
	return registered();
}

Answer Answer::refused(std::string error)
{
	Answer answer;
	answer.error = std::move(error);
	return answer;
}

int errorCode(const std::string &error)
{
	int code = 0;
	if (std::from_chars(error.data(), error.data() + error.size(), code).ptr == error.data() + error.size())
		return code;
	try {
		if (Value row = engine::readTable("tables/client/error_code")[error])
			return row["code"].toInt();
		engine::reportOnce(error, "server: no error is called " + error);
	} catch (const engine::UnreadableTable &problem) { // he is refused all the same
		engine::reportOnce(problem.what(), std::string("server: ") + problem.what());
	}
	return 2; // INTERNAL_ERROR
}

std::vector<Item> costs(const Value &column)
{
	std::vector<Item> items;
	for (const Value &one : column.items())
		items.push_back({one.at(1).toInt(), one.at(2).toWhole(), one.at(3).toWhole()});
	return items;
}

void addTo(std::vector<Item> &all, const std::vector<Item> &more)
{
	for (const Item &thing : more) {
		auto same = std::ranges::find_if(all, [&](const Item &one) { return one.type == thing.type && one.id == thing.id; });
		if (same == all.end())
			all.push_back(thing);
		else
			same->count += thing.count;
	}
}

Player::Player(World &world, int64_t uid, const std::string &account, const Value &start, const std::map<RecordName, Value> &kept)
	: Records(world.changes(), uid, start), world_(world), account_(account)
{
	engine::readRecord(start["account"]["lord"], *lord_);
	engine::readRecord(start["account"]["kept"], things_);
	for (auto &[name, content] : kept)
		if (name.state == "lord")
			engine::readRecord(content, *lord_);
		else if (name.state == "things")
			engine::readRecord(content, things_);
		else
			take(name, content);
	lord_->uid = uid;
	lord_->isRobot = false;
}

Lord &Player::lord()
{
	return *world_.lord(lord_->uid);
}

Value Player::recordOf(const RecordName &name) const
{
	return name.state == "account"  ? Value(account_)
		   : name.state == "lord"   ? engine::toRecord(*lord_)
		   : name.state == "things" ? engine::toRecord(things_)
									: stored(name);
}

void Player::touch()
{
	changes_.lend({uid(), "things"}, [this] {
		return Changes::Step{
			[this, things = things_, changed = changed_] { things_ = things, changed_ = changed; },
			[this, things = things_] { return things_.resources != things.resources || things_.items != things.items; }};
	});
}

int64_t &Player::amount(const Item &kind)
{
	touch();
	if (kind.type == itemKind) {
		changed_.items[kind.id] = true;
		return things_.items[kind.id];
	}
	int64_t id = kind.id ? kind.id : firstResource + kind.type;
	changed_.resources[id] = true;
	return things_.resources[id];
}

int64_t Player::count(const Item &kind) const
{
	if (kind.type == heroKind)
		return std::count_if(lord_->heroInfos.begin(), lord_->heroInfos.end(),
							 [&](const Hero &hero) { return hero.heroID == kind.id; });
	auto &amounts = kind.type == itemKind ? things_.items : things_.resources;
	auto found = amounts.find(kind.type == itemKind || kind.id ? kind.id : firstResource + kind.type);
	return found == amounts.end() ? 0 : found->second;
}

bool Player::pay(const std::vector<Item> &cost)
{
	std::map<std::pair<int, int64_t>, Item> sums; // one kind may stand there twice
	for (const Item &item : cost) {
		if (item.type >= heroKind && item.type != itemKind)
			return false;
		auto &sum = sums.try_emplace({item.type, item.id}, Item{item.type, item.id}).first->second;
		if (item.count < 0 || __builtin_add_overflow(sum.count, item.count, &sum.count))
			return false;
	}
	if (std::any_of(sums.begin(), sums.end(), [&](auto &sum) { return count(sum.second) < sum.second.count; }))
		return false;
	for (auto &[kind, sum] : sums) {
		amount(sum) -= sum.count;
		tellAmount(*this, sum, DeedEnum::ITEM_SPENT, DeedEnum::RESOURCE_SPENT);
	}
	return true;
}

void Player::give(const std::vector<Item> &goods)
{
	for (const Item &item : goods) {
		auto feature =
			std::find_if(features().begin(), features().end(), [&](auto &one) { return one.gives.contains(item.type); });
		if (feature != features().end()) {
			feature->gives.at(item.type)(*this, item);
		} else if (item.type < heroKind || item.type == itemKind) {
			restoreBeforeGift(*this, item);
			amount(item) += std::max<int64_t>(item.count, 0);
			tellAmount(*this, item, DeedEnum::ITEM_GOT, DeedEnum::RESOURCE_GOT);
		} else {
			engine::reportTrouble("server: nobody gives things of kind " + std::to_string(item.type));
		}
	}
}

void Player::heroChanged(const Hero &hero)
{
	touch();
	changed_.heroes[hero.id] = true;
	tellHero(hero);
}

void Player::tellHero(const Hero &hero)
{
	for (auto [what, count] : {std::pair(DeedEnum::HERO_LEVEL, hero.level),
							   {DeedEnum::HERO_QUALITY, hero.quality},
							   {DeedEnum::HERO_SKILL, hero.skillLv},
							   {DeedEnum::HERO_BREAK, hero.breakLv}})
		if (count > hasDone(what, hero.heroID))
			happened({.what = what, .count = count, .which = hero.heroID, .isLevel = true});
}

void Player::push(std::string_view name, Value content)
{
	if (!isOnline_)
		return;
	if (changes_.isOpen())
		changes_.lend({uid(), "pushes"}, [this] {
			return Changes::Step{[this, count = pushes_.size()] { pushes_.resize(std::min(count, pushes_.size())); },
								 [] { return false; }};
		});
	pushes_.emplace_back(name, std::move(content));
}

void Player::happened(const Happening &deed)
{
	Value deeds = state("deeds");
	std::string name(engine::membersOf<DeedEnum>().name(deed.what));
	if (!deeds.has(name))
		deeds.set(name, Value::table());
	Value counts = deeds[name];
	auto count = [&](int64_t which) {
		int64_t before = counts[Value(which)].toWhole();
		counts.set(Value(which), deed.isLevel ? std::max(before, deed.count) : before + deed.count);
	};
	count(0);
	if (deed.which)
		count(deed.which);
	for (const Feature &feature : features())
		if (feature.heard)
			feature.heard(*this, deed);
}

int64_t Player::hasDone(DeedEnum::Number what, int64_t which) const
{
	const Value &deeds = state("deeds");
	return deeds[engine::membersOf<DeedEnum>().name(what)][Value(which)].toWhole();
}

// Changed amounts go out before anything that speaks of them.
void Player::pushChanges()
{
	std::vector<std::pair<std::string, Value>> first;
	auto list = [&](const char *push, const char *field, const std::map<int64_t, bool> &changed, auto record) {
		if (changed.empty())
			return;
		Value all = Value::list();
		for (auto &[id, is] : changed)
			if (Value one = record(id)) // else the hero has gone
				all.push(one);
		first.emplace_back(push, Value::table({{field, all}}));
	};
	list("resourceChange", "resources", changed_.resources,
		 [&](int64_t id) { return Value::table({{"id", id}, {"count", things_.resources[id]}}); });
	list("itemChange", "itemChanges", changed_.items, [&](int64_t id) {
		return Value::table({{"itemCfgID", id}, {"num", things_.items[id]}, {"expiredTime", expiryOf(*this, id)}});
	});
	list("heroChange", "heroInfos", changed_.heroes, [&](int64_t id) {
		auto hero = std::find_if(lord_->heroInfos.begin(), lord_->heroInfos.end(), [&](const Hero &one) { return one.id == id; });
		return hero == lord_->heroInfos.end() ? Value() : engine::toRecord(*hero);
	});
	if (!std::exchange(changed_, {}).heroes.empty())
		for (const Feature &feature : features())
			if (feature.heroesChanged)
				feature.heroesChanged(*this);
	pushes_.insert(pushes_.begin(), first.begin(), first.end());
}

} // namespace server
