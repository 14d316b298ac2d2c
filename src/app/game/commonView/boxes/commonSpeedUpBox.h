#pragma once

#include "app/common/helpers/serviceFunctions.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// Asks whether to pay for something to be ready at once: how long it would still take, and the price in crystals, which falls
// with the time. It closes by itself when the time is over.
class commonSpeedUpBox : public touchPanel {
public:
	struct Args {
		int64_t endTime = 0; // in the server's time
		Value msg = {};      // what is being waited for; a text or a deferred one
		serviceFunctions::TimeOf what = serviceFunctions::TimeOf::building;
		OwnedCall<> callBack = {};
		static Args from(const Value &data) // or {seconds} from now
		{
			return {.endTime = data["endTime"].toWhole(serviceFunctions::systemTime() + data["seconds"].toWhole()),
					.msg = data["msg"]};
		}
	};
	explicit commonSpeedUpBox(Node &layout);
	void onInit(const Args &args);

private:
	int64_t price() const;
	void showTime();
	void onConfirm();
	Args args_;
};

// The callback asks the server to end it; it ends with its owner, and comes only when the player can pay.
void ZadaDShowSpeedUpBox(const Owner &owner, int64_t endTime, std::function<void()> callBack, const Value &msg = {},
						 serviceFunctions::TimeOf what = serviceFunctions::TimeOf::building);

} // namespace game
