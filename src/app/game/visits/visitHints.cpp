/*
 * Works out the numbers behind the hints on visits. Each Hint joins a type, a function that gives
 * its count, and the messages that concern that count. visitsLeft adds up the same checks that
 * search and wanted use on their own, so a change to one of them shows in both places.
 */
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/visitRead.h"
#include "app/constdef/VisitDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/visits/VisitConfig.h"

namespace game {

// What waits in the city: strength that would be wasted, boxes to open, people whom the player hasn't seen yet, somebody who is
// wanted.
static int waitingBoxes()
{
	int count = 0, index = 0;
	for (const Value &box : visitRead::getVisitActivityCfgs()) {
		// Boxes are numbered from 1 in the order of the configs, so the index must move on even
		// for a box that can't be opened yet.
		bool isOpened = ctrl<VisitCtrl>().getIsBoxReceive(++index);
		count += ctrl<VisitCtrl>().getVisitPoint() >= box["needPoint"].toWhole() && !isOpened;
	}
	return count;
}
static bool isRested()
{
	// Without the first test a maximum of 0 would pass for full strength.
	return ctrl<VisitCtrl>().getStaminaMaxVal() > 0 && ctrl<VisitCtrl>().getStamina() >= ctrl<VisitCtrl>().getStaminaMaxVal();
}

const std::vector<const char *> afterVisits{"MESSAGE_SERVER_VISIT_DATA_SYNC", "MESSAGE_SERVER_VISIT_UPDATE",
											"MESSAGE_SERVER_VISIT_STAMINA_UPDATE"};
const Hint search{gHintType::SEARCH_BTN, [](const Value &) { return int(isRested()); }, afterVisits};
const Hint area{gHintType::SEARCH_BUILD,
				[](const Value &areaID) { return VisitConfig::newPeople(areaID.toInt()); },
				{"MESSAGE_SERVER_VISIT_DATA_SYNC", "MESSAGE_SERVER_VISIT_UPDATE", "MESSAGE_SERVER_SEARCH_REDNTC"}};
static bool isSomebodyWanted()
{
	// The time alone isn't enough: the stored mark, kept for each user, must be set too.
	return ctrl<VisitCtrl>().getWantedUntil() > serviceFunctions::systemTime() &&
		   ZadaDConfigGet(VisitDef::STORAGE_RECORD_ARRAST_RED, {.byUID = true}).toBool();
}
const Hint wanted{gHintType::SEARCH_ARRAST,
				  [](const Value &) { return int(isSomebodyWanted()); },
				  {"MESSAGE_SERVER_VISIT_DATA_SYNC", "MESSAGE_SERVER_VISIT_UPDATE", "MESSAGE_SERVER_VISIT_ARRAST_RED"}};
const Hint visitsLeft{gHintType::SEARCH,
					  [](const Value &) { return waitingBoxes() + int(isRested()) + int(isSomebodyWanted()); },
					  {"MESSAGE_SERVER_VISIT_DATA_SYNC", "MESSAGE_SERVER_VISIT_UPDATE", "MESSAGE_SERVER_VISIT_STAMINA_UPDATE",
					   "MESSAGE_SERVER_VISIT_ARRAST_RED"}};

} // namespace game
