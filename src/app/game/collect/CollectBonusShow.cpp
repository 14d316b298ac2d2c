#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/collectRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/CollectConfig.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

#include <array>

namespace game {

namespace {

struct Bonus {
	int64_t amount = 0, times = 0;
};
using Bonuses = std::array<Bonus, 3>; // by the kind of income

Bonuses bonusesOf(const Value &row)
{
	return {Bonus{row["taxNum"].toWhole(), row["taxTime"].toWhole()}, Bonus{row["foodNum"].toWhole(), row["foodTime"].toWhole()},
			Bonus{row["conscriptionNum"].toWhole(), row["conscriptionTime"].toWhole()}};
}

// {icon, labNum, nodeTimes {labTimes, labTimesNum}}
void showBonus(const Node &line, int kind, const Bonus &bonus)
{
	Value resource = collectRead::getCollectResource(kind);
	View::childOf<Sprite>(line, "icon")
		->setSpriteFrame(ResourceHelper::GetResourceImg({{resource.at(1).toInt(), resource.at(2).toWhole()}}), false);
	View::childOf<Label>(line, "labNum")->setString("+" + ZadaDConvertNumberWithIndentation(double(bonus.amount)));
	View::childOf<Node>(line, "nodeTimes")->setVisible(bonus.times > 0);
	setLocalString(View::childOf<Label>(line, "labTimes"), i18nt(220036));
	View::childOf<Label>(line, "labTimesNum")->setString("+" + std::to_string(bonus.times));
}

} // namespace

// One strength of the kingdom and what it adds, a line for each kind of income.
class collectBonusPowerListItem : public View {
public:
	struct Record {
		Value cfg;
		bool isFinish = false;
		int totalNum = 0;
	};
	explicit collectBonusPowerListItem(Node &row) : View(row) {}

	void init(const Record &entry, int index)
	{
		Size size = measureSize(entry);
		node.setContentSize(size);
		child("line")->setVisible(index != entry.totalNum);
		child("nodeNow")->setVisible(entry.isFinish);
		child("bgNow")->setContentSize(573, size.height);
		child<Label>("labProject")->setString(groupThousands(entry.cfg["needPower"].toText()));
		Ref<Node> lines = child("nodeDesc");
		Ref<Node> first = lines->getChildren().front();
		size_t shown = 0;
		Bonuses all = bonusesOf(entry.cfg);
		for (int kind : CollectConfig::UiType)
			if (const Bonus &bonus = all[size_t(kind) - 1]; bonus.amount) {
				if (shown == lines->getChildren().size())
					lines->addChild(first->clone());
				Ref<Node> line = lines->getChildren()[shown++];
				line->setVisible(true);
				showBonus(*line, kind, bonus);
			}
		for (size_t i = shown; i < lines->getChildren().size(); i++)
			lines->getChildren()[i]->setVisible(false);
	}
	static Size measureSize(const Record &entry)
	{
		constexpr double line = 30, gap = 5, around = 12;
		Bonuses all = bonusesOf(entry.cfg);
		auto lines = double(std::ranges::count_if(all, [](const Bonus &bonus) { return bonus.amount != 0; }));
		return {580, line * lines + gap * (lines - 1) + around};
	}
};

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
		Bonuses totals;
		for (const Value &row : rows) {
			bool isFinish = row["needPower"].toWhole() <= highest;
			entries.push_back({row, isFinish, int(rows.size())});
			Bonuses all = bonusesOf(row);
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
		for (int kind : CollectConfig::UiType)
			showBonus(*sums->getChildren()[size_t(kind) - 1], kind, totals[size_t(kind) - 1]);
		bool hasTimes = std::ranges::any_of(totals, [](const Bonus &bonus) { return bonus.times > 0; });
		sums->setPositionY(place_.y - (hasTimes ? 0 : 12)); // a single line stands in the middle
	}

	Point place_ = child("nodePowerResources")->getPosition();
};

const Screen<CollectBonusShow> collectBonusShowScreen{"CollectBonusShow"};

} // namespace game
