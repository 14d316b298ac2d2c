/*
 * Keeps one rule for each hint type, entered by the constructors of Hint objects, and answers from
 * it how much waits and which messages may change that.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/HintCtrl.h"

namespace game {

const Controller<HintCtrl> entry{"HintCtrl", Stage::EARLY};

namespace {

struct Rule {
	Hint::Count count;
	std::vector<const char *> messages;
};
std::map<int, Rule> &rules() // filled before main(), never changed after
{
	// Made at the first call, so Hint objects in other files can enter themselves whatever the
	// order of static initialisation.
	static std::map<int, Rule> all;
	return all;
}

} // namespace

Hint::Hint(int type, Count count, std::vector<const char *> messages)
{
	// A second Hint of the same type replaces the first.
	rules()[type] = {std::move(count), std::move(messages)};
}

int HintCtrl::getCount(int type, const Value &param) const
{
	auto rule = rules().find(type);
	return rule == rules().end() ? 0 : rule->second.count(param);
}

const std::vector<const char *> &HintCtrl::getMessages(int type) const
{
	// Static, since a reference to it is returned.
	static const std::vector<const char *> none;
	auto rule = rules().find(type);
	return rule == rules().end() ? none : rule->second.messages;
}

} // namespace game
