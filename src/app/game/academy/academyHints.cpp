/*
 * Defines two hints with the messages that concern them: the library's counts the finished seats,
 * the coach's is 1 when its hero is back and otherwise 0.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

// What waits in the academy.
const Hint library{gHintType::ACADEMY_LIBRARY,
				   [](const Value &) { return ctrl<AcademyCtrl>().getCompleteCount(); },
				   {"MESSAGE_ACADEMY_SHOW", "MESSAGE_ACADEMY_SEAT_STATE_CHANGE"}};
const Hint tour{gHintType::ACADEMY_TOUR,
				[](const Value &) { return int(ctrl<AcademyCtrl>().getTourSeatState() == AcademyCtrl::seatState::complete); },
				{"MESSAGE_ACADEMY_SHOW", "MESSAGE_ACADEMY_SEAT_STATE_CHANGE"}};

} // namespace game
