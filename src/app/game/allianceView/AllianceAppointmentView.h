#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// What the player may do with a member: another position, or none any more. The present one is there, too.
class AllianceAppointmentView : public touchPanel {
public:
	struct Args {
		int64_t uid = 0;
		static Args from(const Value &data) { return {data.toWhole()}; }
	};
	explicit AllianceAppointmentView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void show();
	void choose(int permission);

	int64_t uid_ = 0;
};

} // namespace game
