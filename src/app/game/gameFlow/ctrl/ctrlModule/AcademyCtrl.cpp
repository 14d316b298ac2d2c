/*
 * Keeps the count of the player's seats as the server last told it, by push or in answer to a
 * purchase, and sends a message after each change so that screens read it anew.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/AcademyCtrl.h"

#include "app/common/ConfigManager.h"

namespace game {

const Controller<AcademyCtrl> entry{"AcademyCtrl", Stage::EARLY};

void AcademyCtrl::resetData(bool) { data_ = {}; }

bool AcademyCtrl::getIsPosLimit() const
{
	// Without posLimit in the config maxSeat counts: 10 <= 10 is true at ten seats, 10 <= 9 false
	// at nine.
	return gConfig->getServerConfig("academy_variable", 1, true)["posLimit"].toInt(maxSeat) <= data_.posNum;
}

void AcademyCtrl::onMessageRegister()
{
	push("academyDataAllNtc", [this](const Value &content) {
		data_.posNum = content["posNum"].toInt();
		send("MESSAGE_ACADEMY_SHOW");
	});
}

void AcademyCtrl::reqAcademyBuyPos()
{
	request("academyBuyPos", Value::table(), [this](const Value &content) {
		data_.posNum = content["posNum"].toInt();
		send("MESSAGE_ACADEMY_NEW_SEAT");
	});
}

} // namespace game
