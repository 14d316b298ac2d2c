/*
 * Lists the power milestones of the kingdom and sums up what the reached ones bring. Opening and
 * restoring the screen both go through updateView, which rebuilds the list and the sums from the
 * configuration and the highest power. One pass over the rows serves both, so the list and the
 * sums agree on what is reached.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/collectRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/CollectConfig.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/commonView/lists/powerMilestones.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "engine/text/Label.h"

namespace game {

// Which strengths of the kingdom have added to its income, and which will.
class CollectBonusShow : public touchPanel {
public:
	struct Args {
		static Args from(const Value &) { return {}; }
	};
	explicit CollectBonusShow(Node &layout) : touchPanel(layout)
	{
		for (auto [label, text] :
			 {std::pair("txtTitle", 220031), {"labName", 220032}, {"labNum", 220034}, {"labRanks", 220035}, {"txtQuit", 440008}})
			setLocalString(child<Label>(label), i18nt(text));
		child<Label>("labRankNums")->setString(groupThousands(ctrl<KingdomPowerCtrl>().getHighestPower()));
	}
	void onInit(const Args &) { updateView(); }

private:
	void onRestore() override { updateView(); }
	void updateView()
	{
		std::vector<Value> rows = kingdomPowerRead::getShowCfgAll();
		int64_t highest = ctrl<KingdomPowerCtrl>().getHighestPower();
		std::vector<collectBonusPowerListItem::Record> entries;
		std::array<MilestoneBonus, 3> totals;
		for (const Value &row : rows) {
			// Measured against the highest power, and equality is enough: a milestone of 5000 is
			// finished at exactly 5000.
			bool isFinish = row["needPower"].toWhole() <= highest;
			entries.push_back({row, isFinish, int(rows.size())});
			auto all = milestoneBonuses(row);
			// Rows not yet reached stay in the list but skip this loop, so they add nothing to the
			// sums.
			for (size_t i = 0; isFinish && i < all.size(); i++)
				if (all[i].amount) {
					totals[i].amount += all[i].amount;
					totals[i].times += all[i].times;
				}
		}
		child<ScrollView>("powerScrollView")
			->as<commonScrollView>()
			->init(cellsOf<collectBonusPowerListItem>(child("itemPowerDetail"), std::move(entries)), {});
		Ref<Node> sums = child("nodePowerResources");
		// Kinds count from 1, totals and child nodes from 0: kind 2 uses totals[1] and the second
		// child. The children must therefore stand in the order of the kinds.
		for (int kind : CollectConfig::UiType)
			showMilestoneBonus(*sums->getChildren()[size_t(kind) - 1], kind, totals[size_t(kind) - 1]);
	}
};

const Screen<CollectBonusShow> collectBonusShowScreen{"CollectBonusShow"};

} // namespace game
