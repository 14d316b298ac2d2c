/*
 * Turns a row of the kingdom_power table into up to three lines of income bonus and puts them on a
 * list item. Both the drawing and the measuring start from milestoneBonuses(), so the height
 * reserved for an item agrees with the number of lines it shows. init() can run again on the same
 * node with another record: it clones lines when it needs more and hides those left over.
 */
#include "app/game/commonView/lists/powerMilestones.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/collectRead.h"
#include "app/constdef/CollectConfig.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace game {

std::array<MilestoneBonus, 3> milestoneBonuses(const Value &row)
{
	return {MilestoneBonus{row["taxNum"].toWhole(), row["taxTime"].toWhole()},
			MilestoneBonus{row["foodNum"].toWhole(), row["foodTime"].toWhole()},
			MilestoneBonus{row["conscriptionNum"].toWhole(), row["conscriptionTime"].toWhole()}};
}

void showMilestoneBonus(const Node &line, int kind, const MilestoneBonus &bonus)
{
	Value resource = collectRead::getCollectResource(kind);
	View::childOf<Sprite>(line, "icon")
		->setSpriteFrame(ResourceHelper::GetResourceImg({{resource.at(1).toInt(), resource.at(2).toWhole()}}), false);
	View::childOf<Label>(line, "labNum")->setString("+" + ZadaDConvertNumberWithIndentation(double(bonus.amount)));
	View::childOf<Node>(line, "nodeTimes")->setVisible(bonus.times > 0);
	setLocalString(View::childOf<Label>(line, "labTimes"), i18nt(220036));
	View::childOf<Label>(line, "labTimesNum")->setString("+" + std::to_string(bonus.times));
}

void collectBonusPowerListItem::init(const Record &entry, int index)
{
	Size size = measureSize(entry);
	node.setContentSize(size);
	child("line")->setVisible(index != entry.totalNum);
	child("nodeNow")->setVisible(entry.isFinish);
	child("bgNow")->setContentSize(573, size.height);
	child<Label>("labProject")->setString(groupThousands(entry.cfg["needPower"].toText()));
	Ref<Node> lines = child("nodeDesc");
	// The layout must bring at least one line, for it is the pattern for the clones.
	Ref<Node> first = lines->getChildren().front();
	size_t shown = 0;
	auto all = milestoneBonuses(entry.cfg);
	// UiType sets the order on screen, while the kind, counted from 1, picks the bonus: kind 3
	// reads all[2].
	for (int kind : CollectConfig::UiType)
		if (const MilestoneBonus &bonus = all[size_t(kind) - 1]; bonus.amount) {
			if (shown == lines->getChildren().size())
				lines->addChild(first->clone());
			Ref<Node> line = lines->getChildren()[shown++];
			line->setVisible(true);
			showMilestoneBonus(*line, kind, bonus);
		}
	// An item refilled with fewer bonuses still has the lines of its earlier record.
	for (size_t i = shown; i < lines->getChildren().size(); i++)
		lines->getChildren()[i]->setVisible(false);
}

// Needs no node, so a height can be had before the item exists. Two bonuses give 30 * 2 + 5 * 1 +
// 12 = 77, three give 112.
Size collectBonusPowerListItem::measureSize(const Record &entry)
{
	constexpr double line = 30, gap = 5, around = 12;
	auto lines =
		double(std::ranges::count_if(milestoneBonuses(entry.cfg), [](const MilestoneBonus &bonus) { return bonus.amount != 0; }));
	return {580, line * lines + gap * (lines - 1) + around};
}

} // namespace game
