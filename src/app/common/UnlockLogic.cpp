/*
 * Holds one rule for each kind of condition and judges lists of conditions by them.
 * UnlockCondition objects enter the rules while globals are built; later calls look them up by a
 * condition's first element, its kind, and pass the whole condition to the rule. UnlockSystem only
 * fetches such lists from a server table.
 */
#include "app/common/UnlockLogic.h"

#include "app/common/ConfigManager.h"
#include "engine/base/Log.h"

#include <map>
#include <set>

namespace game {

namespace {

struct Rule {
	UnlockCondition::Test isMet;
	UnlockCondition::Text text;
	std::vector<const char *> messages;
};
std::map<int, Rule> &rules() // filled before main(), never changed after
{
	// Made at the first call, so a global UnlockCondition in another source file can enter its
	// rule whichever file is initialised first.
	static std::map<int, Rule> all;
	return all;
}

const Rule *ruleOf(const Value &condition)
{
	auto rule = rules().find(condition.at(1).toInt());
	if (rule != rules().end())
		return &rule->second;
	reportOnce("unlock " + condition.at(1).toText(), "unlock: nobody knows the condition " + condition.dump());
	return nullptr;
}

bool isMet(const Value &condition)
{
	const Rule *rule = ruleOf(condition);
	return rule && rule->isMet(condition);
}

} // namespace

UnlockCondition::UnlockCondition(int type, Test isMet, Text text, std::vector<const char *> messages, engine::Place place)
{
	engine::claim("unlock condition", type, place);
	rules()[type] = {std::move(isMet), std::move(text), std::move(messages)};
}

bool UnlockLogic::isUnlock(const Value &conditions)
{
	for (const Value &condition : conditions.items())
		if (!isMet(condition))
			return false;
	return true;
}

Value UnlockLogic::getMissing(const Value &conditions)
{
	for (const Value &condition : conditions.items())
		if (!isMet(condition))
			return condition;
	return {};
}

// Nothing comes back when all are met, but also when the first unmet one is of an unknown kind.
// Ask isUnlock whether something is open, not this text.
Value UnlockLogic::getUnlockDesc(const Value &conditions)
{
	Value missing = getMissing(conditions);
	return missing ? describe(missing) : Value();
}

Value UnlockLogic::describe(const Value &condition)
{
	const Rule *rule = ruleOf(condition);
	return rule ? rule->text(condition) : Value();
}

std::vector<const char *> UnlockLogic::getMessages()
{
	std::vector<const char *> all;
	// Compares the text, not the pointer: two rules that name the same message in different files
	// give it once. The order follows the kinds' numbers.
	std::set<std::string_view> seen;
	for (auto &[type, rule] : rules())
		for (const char *message : rule.messages)
			if (seen.insert(message).second)
				all.push_back(message);
	return all;
}

Value UnlockSystem::conditions(int id, const char *column) const
{
	return gConfig->getServerTable(table_)[Value(id)][column];
}

std::vector<int> UnlockSystem::ids() const
{
	std::vector<int> all;
	for (auto [id, row] : gConfig->getServerTable(table_).entries())
		all.push_back(id.toInt());
	return all;
}

} // namespace game
