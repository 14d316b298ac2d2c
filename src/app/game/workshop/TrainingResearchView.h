#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/countChooser.h"

namespace game {

// One recipe of the workshop or of the training camp: what it makes and what it takes. Here it is learned, or pieces of it are
// ordered.
class TrainingResearchView : public touchPanel {
public:
	struct Args {
		int synthesisCfgID = 0; // its row of "synthesis"
		static Args from(const Value &data) { return {data["synthesisCfgID"].toInt()}; }
	};
	explicit TrainingResearchView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void refresh();
	void showExtra(bool isOffered);
	void showNeeds();
	void onConfirm();

	countChooser *chooser_ = child("chooser")->as<countChooser>();
	Ref<Button> btnConfirm = child<Button>("btnConfirm");
	Ref<Node> markExtra = child("markExtra");
	int recipeID_ = 0, house_ = 0, extraID_ = 0; // the material that would make it faster; 0: none is to be had
	Value recipe_;
};

} // namespace game
