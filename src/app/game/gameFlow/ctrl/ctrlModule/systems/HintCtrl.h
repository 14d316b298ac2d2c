#pragma once

#include "app/constdef/HintDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Claim.h"

namespace game {

// What a red dot stands for. The feature that knows enters it, in its controller's .cpp. A number that is not in gHintType is the
// feature's own constant: 10000 + its family x 100 + a place in it. Two dots can't have the same one.
//
//	const Hint library{gHintType::ACADEMY_LIBRARY, [](const Value &) { return ctrl<AcademyCtrl>().getCompleteCount(); },
//					   {"MESSAGE_ACADEMY_SHOW", "MESSAGE_ACADEMY_SEAT_STATE_CHANGE"}}; // after which it may be another
struct Hint {
	using Count = std::function<int(const Value &param)>; // how many things wait; the param is a chapter, a hero, a box...
	Hint(int type, Count count, std::vector<const char *> messages, Place place = Place::current());
};

// A dot that others make: of a house over the dots of its rooms.
struct HintSum {
	HintSum(int type, std::function<std::vector<int>()> others, Place place = Place::current());
};

// Tells whether something waits for the player. HintButton shows it.
class HintCtrl : public CtrlBase {
public:
	bool hasHint(int type, const Value &param = {}) const { return getCount(type, param) > 0; }
	int getCount(int type, const Value &param = {}) const; // 0 for hints that nobody has entered
	std::vector<const char *> getMessages(int type) const;

	// For developers: what of it there is, and by which of its parts.
	struct Test {
		bool isOn = false;
		int count = 0;
		std::vector<std::pair<int, bool>> triggers; // hint types; its own first, if it has a rule
	};
	Test testHasHint(int type) const;
};

} // namespace game
