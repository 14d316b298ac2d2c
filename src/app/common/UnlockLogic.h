#pragma once

#include "engine/base/Claim.h"
#include "engine/base/Value.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

// What the player must have reached before something opens: a list of conditions, each [ConditionTypeEnum,
// parameters...], as systems, areas, characters and chapters have in their rows. All must be met.
//
// Who knows a kind of condition enters it, in its controller's .cpp:
//
//	const UnlockCondition level{ConditionTypeEnum::PLAYER_LEVEL,
//								[](const Value &condition) { return getLevel() >= condition.at(2).toInt(); },
//								[](const Value &condition) { return i18nt(332001, {{"lv", condition.at(2)}}); },
//								{"MESSAGE_PLAYER_INFO_SYNC"}}; // after which it may be another
struct UnlockCondition {
	using Test = std::function<bool(const Value &condition)>;
	using Text = std::function<Value(const Value &condition)>; // a deferred text: what is to be done
	UnlockCondition(int type, Test isMet, Text text, std::vector<const char *> messages,
					engine::Place place = engine::Place::current());
};

namespace UnlockLogic {

bool isUnlock(const Value &conditions);       // an empty list is met; a kind that nobody knows isn't
Value getMissing(const Value &conditions);    // the first that isn't met; nothing when all are
Value getUnlockDesc(const Value &conditions); // what that one wants
Value describe(const Value &condition);       // what a single one wants, met or not
std::vector<const char *> getMessages();      // after which any of them may be another

} // namespace UnlockLogic

// The same for the rows of a server table, in their column "unlock"; what has no row is open.
class UnlockSystem {
public:
	explicit UnlockSystem(std::string table) : table_(std::move(table)) {}
	bool isUnlock(int id) const { return UnlockLogic::isUnlock(conditions(id, "unlock")); }
	bool isShow(int id) const { return UnlockLogic::isUnlock(conditions(id, "show")); } // may be seen, locked or not
	Value getUnlockDesc(int id) const { return UnlockLogic::getUnlockDesc(conditions(id, "unlock")); }
	Value getMissing(int id) const { return UnlockLogic::getMissing(conditions(id, "unlock")); }
	std::vector<int> ids() const;

private:
	Value conditions(int id, const char *column) const;
	std::string table_;
};

} // namespace game
