/*
 * Keeps one table of rules by hint type, which Hint, HintSum and HintDoor objects fill as they are
 * constructed, and works out counts from it on demand. A count is the rule's own number plus the
 * counts of its parts, found by recursion, so the parts of a type must not lead back to it. Each
 * entry writes just its own fields, so a type can have both a count and parts.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintDoor.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/litHints.h"

#include <algorithm>

namespace game {

const Controller<HintCtrl> hintCtrlEntry{"HintCtrl", Stage::EARLY};

namespace {

struct Rule {
	Hint::Count count;
	std::vector<const char *> messages;
	std::function<std::vector<int>()> others;
	HintDoor::IsOpen isOpen;
	std::vector<int> parts() const { return others ? others() : std::vector<int>(); }
	bool counts(int other) const { return !isOpen || isOpen(other); }
};
std::map<int, Rule> &rules() // filled before main(), never changed after
{
	// Made at the first call, so entries in other .cpp files can register during static
	// initialisation in whatever order it runs.
	static std::map<int, Rule> all;
	return all;
}
const Rule *ruleOf(int type)
{
	auto rule = rules().find(type);
	return rule == rules().end() ? nullptr : &rule->second;
}

} // namespace

Hint::Hint(int type, Count count, std::vector<const char *> messages, Place place)
{
	claim("red dot", type, place);
	Rule &rule = rules()[type];
	rule.count = std::move(count);
	rule.messages = std::move(messages);
}

HintSum::HintSum(int type, std::function<std::vector<int>()> others, Place place)
{
	claim("sum of red dots", type, place);
	rules()[type].others = std::move(others);
}

HintDoor::HintDoor(int sum, IsOpen isOpen)
{
	// The door may come before or after its sum: operator[] makes the rule if it isn't there yet.
	rules()[sum].isOpen = std::move(isOpen);
}

int HintCtrl::getCount(int type, const Value &param) const
{
	const Rule *rule = ruleOf(type);
	if (!rule)
		return 0;
	constexpr int64_t most = 1'000'000; // whatever the server counts
	// The param goes to the type's own count alone; parts are asked without one. Summing in 64
	// bits keeps several parts at the cap from overflowing before the clamp.
	int64_t count = rule->count ? rule->count(param) : 0;
	for (int other : rule->parts())
		count += rule->counts(other) ? getCount(other) : 0;
	return static_cast<int>(std::clamp<int64_t>(count, 0, most));
}

std::vector<const char *> HintCtrl::getMessages(int type) const
{
	const Rule *rule = ruleOf(type);
	if (!rule)
		return {};
	std::vector<const char *> all = rule->messages;
	all.push_back("MESSAGE_MAINSCEN_LOGINSUCCESS"); // after a lost link, what the dot was lit by may have changed or come late
	// Doors aren't asked here, so parts behind closed ones are listed too. Messages are compared
	// by text, not by pointer.
	for (int other : rule->parts())
		for (const char *message : getMessages(other))
			if (std::none_of(all.begin(), all.end(), [&](std::string_view known) { return known == message; }))
				all.push_back(message);
	return all;
}

std::map<int, int> litHints()
{
	std::map<int, int> lit;
	for (auto &[type, rule] : rules())
		if (int count = rule.count ? rule.count({}) : 0)
			lit[type] = count;
	return lit;
}

HintCtrl::Test HintCtrl::testHasHint(int type) const
{
	Test test{hasHint(type), getCount(type), {}};
	if (const Rule *rule = ruleOf(type)) {
		if (rule->count)
			test.triggers.emplace_back(type, rule->count({}) > 0);
		for (int other : rule->parts())
			test.triggers.emplace_back(other, rule->counts(other) && hasHint(other));
	}
	return test;
}

} // namespace game
