/*
 * Keeps the guard troops by their unique ID. guardSync empties the map first and guardChange
 * doesn't; both then go through take(), which sends the message.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/GuardCtrl.h"

namespace game {

const Controller<GuardCtrl> entry{"GuardCtrl", Stage::EARLY};

void GuardCtrl::onMessageRegister()
{
	push("guardSync", [this](const Value &content) {
		troops_.clear();
		take(content);
	});
	push("guardChange", [this](const Value &content) { take(content); });
}

void GuardCtrl::take(const Value &content)
{
	for (const Value &record : content["troops"].items()) {
		auto troop = std::make_shared<const GuardTroop>(fromRecord<GuardTroop>(record));
		// A changed troop becomes a new const object, so whoever still holds the old pointer keeps
		// the old state and has to fetch it again.
		troops_[troop->uniqueID] = troop;
	}
	// Deletions come last: an ID that stands in both lists is gone.
	for (const Value &id : content["delIDs"].items())
		troops_.erase(id.toWhole());
	// A push without maxNum leaves the limit as it is.
	maxNum_ = content["maxNum"].toInt(maxNum_);
	send("MESSAGE_GUARD_TROOPS_SYNC");
}

std::vector<GuardTroopPtr> GuardCtrl::getTroopsList() const
{
	std::vector<GuardTroopPtr> all;
	for (auto &[id, troop] : troops_)
		all.push_back(troop);
	return all;
}

GuardTroopPtr GuardCtrl::getTroopsItemByID(int64_t uniqueID) const
{
	auto found = troops_.find(uniqueID);
	return found == troops_.end() ? nullptr : found->second;
}

// Never negative: 7 troops with a limit of 5 give 0.
int GuardCtrl::getTroopsSpareNum() const { return std::max(0, maxNum_ - int(troops_.size())); }

void GuardCtrl::resetData(bool)
{
	troops_.clear();
	maxNum_ = 0;
}

} // namespace game
