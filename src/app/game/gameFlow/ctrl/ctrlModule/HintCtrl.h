#pragma once

#include "app/constdef/HintDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What a red dot stands for. The feature that knows enters it, in its controller's .cpp:
//
//	const Hint library{gHintType::ACADEMY_LIBRARY, [](const Value &) { return ctrl<AcademyCtrl>().getCompleteCount(); },
//					   {"MESSAGE_ACADEMY_SHOW", "MESSAGE_ACADEMY_SEAT_STATE_CHANGE"}}; // after which it may be another
struct Hint {
	using Count = std::function<int(const Value &param)>; // how many things wait; the param is a chapter, a hero, a box...
	Hint(int type, Count count, std::vector<const char *> messages);
};

// Tells whether something waits for the player. HintButton shows it.
class HintCtrl : public CtrlBase {
public:
	bool hasHint(int type, const Value &param = {}) const { return getCount(type, param) > 0; }
	int getCount(int type, const Value &param = {}) const; // 0 for hints that nobody has entered
	const std::vector<const char *> &getMessages(int type) const;
};

} // namespace game
