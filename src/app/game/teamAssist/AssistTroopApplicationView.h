#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Takes a suggested team over into one of the player's own parties, as far as he has its heroes, troops and items.
class AssistTroopApplicationView : public touchPanel {
public:
	struct Args {
		Value party;          // as assist::readTeam() gives it
		std::string assistID; // the request; "": it comes from a card
		int64_t helpUID = 0;  // whose team it is
		static Args from(const Value &data);
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { showParties(); }
	void showParties();
	void ask(int number, bool isFree);
	void apply(int number, int done);

	Args args_;
	Value fitted_; // with what the player has
};

} // namespace game
