/*
 * Lists the exercises of the table novice_train with a button for each, and the reward for having
 * done them. The constructor sets the texts and callbacks once; show repaints the marks and the
 * reward when the panel opens, when it is restored and when the exercise data has been synced.
 */
#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/stages/NoviceTrainConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/NoviceTrainCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// For who has forgotten what the first battles teach: a minute's exercise each, and a reward for all of them.
class NoviceTrainMainView : public touchPanel {
public:
	explicit NoviceTrainMainView(Node &layout) : touchPanel(layout)
	{
		for (auto [id, row] : gConfig->getServerTable("novice_train").entries()) {
			// The layout needs a node for each ID of the table, "row3" for 3; show looks them up
			// by the same names.
			auto line = child("row" + id.toText());
			setLocalString(line->find<Label>("labText"), i18nt(row["text"]));
			line->find<Button>("btnPractise")->setClickCallback([trainID = id.toInt()] {
				NoviceTrainConfig::startNoviceTrainGuide(trainID);
			});
		}
		child<Button>("btnReward")->setClickCallback([] { ctrl<NoviceTrainCtrl>().reqReward(); });
	}
	void onInit() { show(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_NOVICE_TRAIN_DATA_SYNC", [this] { show(); });
	}
	// An exercise may have been finished while the panel was away.
	void onRestore() override { show(); }
	void show()
	{
		auto &own = ctrl<NoviceTrainCtrl>();
		for (auto [id, row] : gConfig->getServerTable("novice_train").entries())
			child("row" + id.toText())->find("imgDone")->setVisible(own.isDone(id.toInt()));
		using resItemFactory::Mark;
		// The items have to be there before markItems can mark them.
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(gConfig->getServerTable("novice_train_variable")[1]["reward"]),
			 .parent = child("rowReward"),
			 .scale = 0.8});
		// Taken is asked first, so a reward already received doesn't glow.
		resItemFactory::markItems(*child("rowReward"), own.isRewarded()  ? Mark::taken
													   : own.hasReward() ? Mark::glows
																		 : Mark::none);
		child<Button>("btnReward")->setEnabled(own.hasReward());
	}
};

const Screen<NoviceTrainMainView> noviceTrainMainViewScreen{"NoviceTrainMainView"};

} // namespace game
