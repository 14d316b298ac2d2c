#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/countChooser.h"

namespace game {

// Asks how many of a thing shall be made of others.
class BagSynthesisView : public touchPanel {
public:
	struct Args {
		int composeID = 0;
		static Args from(const Value &data) { return {data["composeID"].toInt()}; }
	};
	explicit BagSynthesisView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void show(int64_t first); // with so many chosen
	void onUse();
	countChooser *chooser_ = child("chooser")->as<countChooser>();
	Ref<Button> btnUse = child<Button>("btnUse");
	int composeID_ = 0;
};

} // namespace game
